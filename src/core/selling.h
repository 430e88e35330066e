#pragma once
#include "engine/data/saved.h"

/// What other rooms read, queue and hear of the sell yard, whether it is open or not.
struct SellYard {
    /// The popularity level that has been celebrated. `Popularity::CarPopularityLevel` may be ahead of it.
    static inline const Saved<int> CurLevel{"GamePopCurLevelKey", 1};
};
