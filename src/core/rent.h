#pragma once
#include "core/store/player_prefs.h"
#include "engine/core/class_wide.h"

/// What the game as a whole tells the renting of cars: when the player left.
struct Rent {
    static inline ClassWide<bool> ShouldRefresh;  ///< rents are being counted second by second

    static bool OfflineTimeInited() { return ZubPlayerPrefs::HasKey(offlineTimeKey); }
    static void SetOfflineTime(DateTime time, bool clear = false) {
        if (clear) ZubPlayerPrefs::DeleteKey(offlineTimeKey);
        else ZubPlayerPrefs::SetString(offlineTimeKey, time.text());
    }

private:
    static constexpr const char* offlineTimeKey = "CarRentOfflineTimeKey";
};
