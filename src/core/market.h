#pragma once
#include "engine/data/saved.h"

/// Which of the market's levels are open, new and chosen.
struct MarketLevels {
    /// For the levels that popularity alone does not open; `index` is the level's `LockOrder`.
    static bool IsUnLock(int index) { return lock(index) == 0; }
    static void SetUnLock(int index, bool state) { lock(index) = state ? 0 : 1; }

    static inline const Saved<int> lastSelectLevel{"lastSelectLevelKey"};  ///< the level's `index` less 1

private:
    static Saved<int> lock(int index) { return Saved<int>("CurIsUnLockKey_" + std::to_string(index), 1); }
};
