#pragma once
#include "engine/core/random.h"
#include "engine/script/player.h"

class ZubPopupBase;
class GameCurViewPopup;
class GameDriveCarSelectPopup;
class GameCarKingBlendPopup;
class ComDialogPopup;
struct CurGLD;
struct CarData;

/// A player who knows what the game is about, and wants all of it. He follows Pip's hand, trades, serves customers,
/// collects, shows, tunes, blends, races, claims and shops, with real touches only. Each move depends on what is on the
/// screen, so he finds his way from anywhere.
class Trader {
public:
    struct Pace {
        float thinking;      ///< seconds before each tap
        float reading;       ///< more of them where a speech or a customer waits for it
        std::string hand;    ///< the PACE of `play tool`
        std::string driver;  ///< the skill of `drive`
    };
    static inline const Pace clumsy{1.8f, 3, "slow", "beginner"}, quick{0.5f, 1, "", "average"},
        hasty{0, 0, "fast", "good"};

    Trader(ScriptPlayer& player, Pace pace, int seed) : player(player), pace(std::move(pace)), chance(seed) {
        makePlan();
    }

    void move();  ///< a tap, a tool's whole work, or a moment of waiting

    float skipShare = 0;  ///< of the repairs

private:
    using Move = std::function<void()>;  ///< empty: there is nothing to do but wait
    using Names = std::vector<std::string>;

    /// His whims, drawn anew whenever he sets out from the yard. What he does `once` is then no whim any more.
    struct Plan {
        bool chats, hurriesSale, skipsRepair, rerolls, buysPlace, visitsShowroom, collects;
        int firstOffer, inspections, order;
        std::string errand;  ///< a key or a thing in the yard
        bool runsErrand, visitsBarn, widensBarn, opensPlace, paysPlace, tunes, spends, opensBox, melts, looksAtKing,
            races, racesIfReady, racesForFun;
    };

    bool thinks() const { return pace.thinking > 0; }  ///< before he buys; who doesn't meets every bad deal
    void makePlan();
    Move choose();
    Move inPopup(ZubPopupBase& popup);

    // At home (yard.cpp)
    Move inYard();
    Move atPorts();
    Move inSellList();
    Move inBarn();
    Move inShowroom();

    // The trade (trade.cpp)
    Move onCards(GameCurViewPopup& cards);
    Move onPhone(ComDialogPopup& phone);
    Move inMarket();
    int offerToLookAt() const;
    bool paysForOffer() const;
    bool wantsOtherOffers(const CarData& best) const;
    Move inWorkshop();
    const CurGLD* wantedLevel() const;

    // What the money is for (leisure.cpp)
    Move inTuning();
    Move atPartsBoxes();
    Move amongKings();
    Move atBlend(GameCarKingBlendPopup& blend);
    Move inShop();
    Move inLobby(GameDriveCarSelectPopup& lobby);
    Move inRace();

    Move tap(std::optional<vec2> point);
    Move hold(vec2 point);
    Move tapFirst(const Names& keys, const std::string& holder = "");
    Move reach(const RefList<Node>& things);                  ///< also when a list must be moved first
    Move once(bool& whim, Move move);                         ///< only while he has that whim, which it ends
    Move reachOnce(bool& whim, const RefList<Node>& things);  ///< moving a list does not end it
    Move setOut(Move first);
    Move say(const std::string& line);

    ScriptPlayer& player;
    Pace pace;
    Random chance;
    Plan plan{};
    Ref<Living> lastPopup;
    int movesInPopup = 0;
    Ref<Living> hopelessPhone;  ///< with a customer whom he cannot serve now
    bool reads = false;         ///< the chosen move answers words
};
