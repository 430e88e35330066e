#pragma once
#include "core/activities/activities.h"
#include "engine/core/world.h"

/// The statue that races win. `GameData` counts its progress, and the race's exit hands it over; when the game has
/// ended before that, the yard does.
struct TrophyEvent {
    static inline const Saved<int> progress{"ModelWorker2022Progress"};  ///< 100 wins it; handed over, it is 0 again
    static bool isDue() { return progress >= 100; }
    static inline ClassWide<bool> ShowSelfContent;  ///< the next wave of comments praises the player

    static bool CanActivityEnabled() { return Activities::isRunning(Activities::trophy); }
};
