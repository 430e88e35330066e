#pragma once
#include "core/analytics.h"
#include "core/money.h"
#include <map>
#include <set>
#include <vector>

/// The books at one moment.
struct Holdings {
    struct Car {
        std::string type;
        int port;  ///< -1: among the owned cars
        int worth, rushBonus;
        bool isGift;
        bool operator==(const Car&) const = default;
    };
    float gold = 0;
    float owed = 0;           ///< by a chat that runs
    float stake = 0;          ///< the deposit of a running visit to the market
    float onStands = 0;       ///< what the showroom has earned and holds
    int wreck = 0;            ///< the price of one that is not settled
    int orders = 0;           ///< finished so far
    std::map<int, Car> cars;  ///< by number

    static Holdings now();  ///< throws when a car is in two places, or a port belies its state
};

/// Follows one player's books from frame to frame and from launch to launch. Gold may change only by what a room
/// reports, and a report of a trade only with its car. What is wrong is thrown as a `ScriptFailure`.
class Auditor : public Living {
public:
    void checkLaunch();  ///< once the save is loaded: it holds what the last launch ended with
    void checkFrame();

    int bought = 0, sold = 0;
    const Holdings& holdings() const { return last; }
    std::map<std::string, int> reasons;  ///< how often Gold has changed for each

private:
    void hearOfFireworks(const AnalyticsEvent& event);
    void checkGold(const Holdings& now) const;
    void checkShowroom(const Holdings& now) const;
    void checkCarsGone(const Holdings& now);
    void checkCarsCome(const Holdings& now);
    void checkRewards(const Holdings& now) const;
    std::vector<float> reported(const std::string& reason) const;

    Holdings last;
    bool launchedBefore = false;
    std::vector<Money::Entry> entries;  ///< of Gold, in this frame
    std::set<int> numbersUsed;
};
