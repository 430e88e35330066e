/*
 * Builds each saved value's key from the slot's index and the market level selected at the moment
 * of the call, so the same slot yields other values once another level is chosen.
 */
#include "core/cars/market_item.h"
#include "core/game_data.h"
#include "core/market/market_levels.h"
#include "engine/data/text.h"

std::string CarMarketItem::key(const char* pattern) const {
    return formatText(pattern, index, MarketLevels::selectedMarket());
}

// Both placeholders take the index: slot 3 uses "ReallyAttrition_3_3" whatever the level.
Saved<int> CarMarketItem::ReallyAttrition() const { return Saved<int>(key("ReallyAttrition_{0}_{0}")); }
Saved<std::string> CarMarketItem::carDataKey() const { return Saved<std::string>(key("carDatakey_{0}_{1}"), "-1"); }
Saved<int> CarMarketItem::attritionIndex() const { return Saved<int>(key("attritionIndex_{0}_{1}"), -1); }
Saved<int> CarMarketItem::BuyCarPrice() const { return Saved<int>(key("BuyCarPrice_{0}_{1}"), -1); }
Saved<DateTime> CarMarketItem::Timer() const {
    return Saved<DateTime>(key("CarMarketItem_RefreshTimer_{0}_{1}"), GameData::yesterday);
}
