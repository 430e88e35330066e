#pragma once
#include "core/money.h"
#include "core/rewards/rewards.h"
#include <map>
#include <set>
#include <vector>

/// The books at one moment.
struct Holdings {
    struct Car {
        std::string type;
        int port;  ///< -1: among the owned cars
        int worth, rushBonus;
        int repairs;  ///< done so far
        bool isGift;
        bool operator==(const Car&) const = default;
    };
    /// Orders with the same chat.
    struct Customers {
        int orders = 0;
        int work = 0;  ///< repairs done and parts paid on their cars
    };
    double gold = 0, coins = 0;
    double owed = 0;          ///< Gold, by a chat that runs
    float stake = 0;          ///< the deposit of a running visit to the market
    double onStands = 0;      ///< what the showroom has earned and holds
    double step = 0;          ///< what its cars add to that at a time
    int wreck = 0;            ///< the price of one that is not settled
    int orders = 0;           ///< finished so far
    std::map<int, Car> cars;  ///< by number
    std::map<std::string, Customers> customers;

    static Holdings now();  ///< throws when a car is in two places, a port belies its state, or a king has a double
};

/// Follows one player's books from frame to frame and from launch to launch. Gold and coins may change only by what a
/// room reports, parts and cards come only as rewards, and a report of a trade only with its car. What is wrong is
/// thrown as a `ScriptFailure`.
class Auditor : public Living {
public:
    void checkLaunch();  ///< once the save is loaded: it holds what the last launch ended with
    void checkFrame();
    void noteEnd();  ///< of a launch: what is won for good must be there in the next

    int bought = 0, sold = 0, deposits = 0;
    const Holdings& holdings() const { return last; }
    std::map<std::string, int> reasons;  ///< how often Gold has changed for each
    Event<const Money::Entry&> booked;   ///< a change of Gold or coins that is explained

private:
    void checkGold(const Holdings& now);
    void checkGoods();
    void takeStock();
    void checkShowroom(const Holdings& now) const;
    void checkCarsGone(const Holdings& now);
    void checkCarsCome(const Holdings& now);
    void checkWork(const Holdings& now, bool ordersMayGo) const;
    void checkRewards(const Holdings& now) const;
    std::vector<double> reported(const std::string& reason) const;

    Holdings last;
    double secondsOfIdleStake = 0;
    std::set<std::string> wonForGood;
    bool launchedBefore = false;
    std::vector<Money::Entry> entries;  ///< in this frame

    // Tuning parts by id, and cards by kind and car type. They are counted a few times a second.
    std::map<std::string, int> goods, rewards;  ///< at the last count, and granted since
    std::vector<Money::Entry> coinEntries;      ///< since then
    double coins = 0;
    int boxes = 0, frames = 0;
    std::set<int> numbersUsed;
};
