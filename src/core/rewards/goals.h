#pragma once
#include "core/tables/reward_tables.h"
#include "engine/data/ordered_map.h"

/// The gifts for coming back each day, and the goals that pay once. A claim only notes itself: who gets a yes grants
/// the lines.
struct Goals {
    enum Kind { login, level, sales, orders, kinds };  ///< values of `MixRewardGld::Type`
    static constexpr int daysAWeek = 7;

    static const OrderedMap<int, MixRewardGld>& table(int kind);  ///< for `login`: of the week that runs
    static bool hasClaimable(int kind);                           ///< for the red points
    static bool hasAnyClaimable();

    // The days. They move on by claims alone.
    static bool inLaterWeek();
    static int currentDay();                ///< from 0; beyond the week on the day of its last claim
    static int daysUntil(int day);          ///< 0: it can be claimed now; negative: it has been
    static const MixRewardGld* claimDay();  ///< null when today's is taken

    // The other goals.
    static int Progress(const MixRewardGld& goal);
    static bool isClaimed(const MixRewardGld& goal) { return goal.GainState() > 0; }
    static bool isClaimable(const MixRewardGld& goal);
    static bool isHidden(const MixRewardGld& goal);  ///< its car came as the gift of an update
    static bool claim(const MixRewardGld& goal);
};
