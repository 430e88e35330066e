#pragma once
// What the loaders of this folder share.
#include "config/sheet.h"
#include "core/game_data.h"
#include "core/reward_data.h"
#include "core/zub_keys.h"
#include "engine/data/afresh.h"
#include "engine/data/text.h"

/// Defines a table of GameTables, empty at each launch.
#define TABLE(Name) decltype(GameTables::Name) GameTables::Name = afresh(Name)

constexpr auto currencyWord = ZubKeys::GetCurrencyKeyByStr;

/// Five sheets have a variant, which the A/B switch chooses. It is on during the first launch.
inline std::string withTestVariant(const std::string& sheet) {
    return GameData::Abtest_GP_ABCTest != 0 ? sheet + "_BC" : sheet;
}

/// Which car a reward line gives, from the cells "车辆id" and "王牌id" + `ending` of the cell's row.
inline void readRewardCar(RewardData& reward, const SheetCell& cell, const std::string& ending) {
    SheetCell kingVariant = cell.beside("王牌id" + ending);
    reward.AssetId = cell.beside("车辆id" + ending).text;
    reward.Order = kingVariant.text.empty() ? -1 : kingVariant.asInt();
}

/// The same, unless the cell "配件id" + `ending` names a part.
inline void readRewardPartOrCar(RewardData& reward, const SheetCell& cell, const std::string& ending) {
    reward.AssetId = cell.beside("配件id" + ending).text;
    if (reward.AssetId.empty()) readRewardCar(reward, cell, ending);
}
