/*
 * Turns the stored popularity into a level by the table's thresholds, with level 1 when none is
 * reached.
 */
#include "core/popularity.h"
#include "core/game_data.h"
#include "core/zub_keys.h"

int Popularity::CarPopularityLevel() {
    const CarPopularityLevelGLD* row = GetCurPopGld();
    return row ? row->Level : 1;
}

const CarPopularityLevelGLD* Popularity::GetCurPopGld() {
    return GetCurPopGldByValue(ZubKeys::GetCurrency(ZubKeys::PopKey));
}

const CarPopularityLevelGLD* Popularity::GetCurPopGldByValue(double pValue) {
    const CarPopularityLevelGLD* reached = nullptr;
    // The last row that is reached wins, so the list must be in ascending order.
    for (auto& row : GameData::AllCarPopularityLevelGLDList)
        if (pValue >= row.CarPopularity) reached = &row;
    return reached;
}
