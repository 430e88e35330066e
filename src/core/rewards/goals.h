#pragma once
#include "core/tables/reward_tables.h"
#include "engine/data/ordered_map.h"

/// The gifts for coming back each day, and the goals that pay once. A claim only notes itself: who gets a yes grants
/// the lines.
struct Goals {
    enum Kind { login, level, sales, orders, kinds };  ///< values of `MixRewardGld::Type`
    static constexpr int daysAWeek = 7;

    static const OrderedMap<int, MixRewardGld>& Table(int kind);  ///< for `login`: of the week that runs
    static bool HasClaimable(int kind);                           ///< for the red points
    static bool HasAnyClaimable();

    // The days. They move on by claims alone.
    static bool InLaterWeek();
    static int CurrentDay();                ///< from 0; beyond the week on the day of its last claim
    static int DaysUntil(int day);          ///< 0: it can be claimed now; negative: it has been
    static const MixRewardGld* ClaimDay();  ///< null when today's is taken

    // The other goals.
    static int Progress(const MixRewardGld& goal);
    static bool IsClaimed(const MixRewardGld& goal) { return goal.GainState() > 0; }
    static bool IsClaimable(const MixRewardGld& goal);
    static bool IsHidden(const MixRewardGld& goal);  ///< its car came as the gift of an update
    static bool Claim(const MixRewardGld& goal);
};
