#pragma once
#include "core/records.h"
#include "core/reward_data.h"
#include "engine/core/event.h"
#include "engine/data/afresh.h"

/// How a list of rewards is granted at one place of the game.
struct GrantOptions {
    std::string label;        ///< the method in the report of coins; empty reports nothing
    std::string gemPosition;  ///< if given, gems are also reported as "Coin_get" from there
    int rate = 1;             ///< factor on every amount
    bool usedCars = false;    ///< cars come with kilometres and years
};

/// What rewards add to the player's stores. Everything is stored at once; popups and flying icons only show it.
struct Rewards {
    using Cars = std::vector<CarPtr>;

    /// Returns the cars it made: the plain ones still need their icons. Lines of other kinds than money, energy,
    /// tickets, cards, parts, wallpapers and cars grant nothing. The currency bars are not told.
    static Cars grant(const RewardData& line, const GrantOptions& options = {});
    static Cars grant(const std::vector<RewardData>& lines, const GrantOptions& options = {});
    static inline Event<const RewardData&, const GrantOptions&> granted;
    static GrantOptions forLoginDay();
    static GrantOptions forGoal(int goalType);  ///< by `MixRewardGld::Type`

    static inline int ForceOpenTab = afresh(ForceOpenTab, -1);  ///< the note for the popup of goals; -1 lets it choose
    static inline Event<> CheckRedPoint;                        ///< a goal may have been reached
    static inline Event<int> askForRating;          ///< a happy moment, at that level: whoever asks for stars may do so
    static inline int64_t tSpane = afresh(tSpane);  ///< seconds away: the note for the popup of offline income
};
