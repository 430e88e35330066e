/*
 * Works out which models the markets can offer. `CarTypeList` hands the classes of the open
 * markets to `typesOfClasses`, which picks the sheet's models of those classes or, when there are
 * none, falls back on the player's popularity. Both ways leave out the king-only types.
 */
#include "core/cars/car_types.h"
#include "core/cars/special_cars.h"
#include "core/game_data.h"
#include "core/market/market_levels.h"
#include "core/tables/car_tables.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"
#include <algorithm>

bool isKingOnly(const std::string& type) {
    return type == SpecialCar::gift || type == SpecialCar::conceptCar || type == SpecialCar::enduranceRacer;
}

std::vector<std::string> typesOfClasses(const std::vector<std::string>& classes) {
    std::vector<std::string> types;
    for (auto& [type, model] : GameData::AllCarConfigurationDic)
        if (std::ranges::count(classes, model.Level) && !isKingOnly(type)) types.push_back(type);
    if (!types.empty()) return types;

    for (auto& [amount, row] : GameData::AllCarPopularityList)
        if (float(amount) <= ZubKeys::GetCurrency(ZubKeys::PopKey))
            types.insert(types.end(), row.lockType.begin(), row.lockType.end());
    // The rows name types as plain text, so those without a model are dropped here. A type named
    // in two reached rows stays in twice.
    std::erase_if(types, [](auto& type) { return isKingOnly(type) || !GameData::AllCarConfigurationDic.has(type); });
    return types;
}

// A class sold by two open markets appears twice, which does not double its models in
// `typesOfClasses`.
std::vector<std::string> CarLevelList() {
    std::vector<std::string> classes;
    for (auto& [id, market] : GameData::AllCarMarketGLDDic)
        if (id <= MarketLevels::GameUnLockCurLevel())
            classes.insert(classes.end(), market.carLevels.begin(), market.carLevels.end());
    return classes;
}

std::vector<std::string> CarTypeList() { return typesOfClasses(CarLevelList()); }
