#pragma once
#include "core/game_data.h"

/// What it costs to enter a market from the older level map, and to swap a car on the seat market.
struct MarketStamina {
    static constexpr int CurLevelVITRefrushTimer = 3;  ///< minutes a point
    static constexpr int CurLevelVITRVCount = 5;       ///< points of a refill, which may go beyond the most
    static constexpr int CurLevelVITMaxCount = 10;

    static inline const Saved<int> CurLevelVITCount{"CurLevelVITCountKey", CurLevelVITMaxCount};
    /// When the next point is due.
    static inline const Saved<DateTime> CurLevelVITTimer{"CurLevelVITTimer_RefreshTimerKey", GameData::yesterday};

    static void RefrushVIT();  ///< adds the points that have fallen due
    static bool spendPoint();  ///< false when there is none
};
