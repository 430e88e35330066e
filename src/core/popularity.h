#pragma once
#include "core/tables/progress_tables.h"
#include "engine/core/event.h"

/// The player's level. It is stored nowhere: it follows from the currency "Popularity" at once, and so runs ahead of
/// `SellYard::CurLevel`, the level that has been celebrated.
struct Popularity {
    static int CarPopularityLevel();                                         ///< 1 below the first row
    static const CarPopularityLevelGLD* GetCurPopGld();                      ///< null below the first row
    static const CarPopularityLevelGLD* GetCurPopGldByValue(double pValue);  ///< the same

    /// After any currency has changed: its name and the amount before.
    static inline Event<const std::string&, double> UpdateCurPopularityLevelAc;
};
