/*
 * Decides which market levels are open, new and chosen. A level needs its chapter within the
 * popularity level and, unless popularity alone opens it, an unlock stored under its `LockOrder`.
 * The new marks use that same number, while the chosen level is stored as its `index` less 1.
 * Unlocking a level leaves its new mark alone, so `hasNewLevel` can still find it.
 */
#include "core/market/market_levels.h"
#include "core/analytics.h"
#include "core/messages/messages.h"
#include "core/popularity.h"
#include "core/tables/market_tables.h"
#include "core/tables/order_tables.h"
#include "engine/data/text.h"
#include <algorithm>

namespace {
// Both are stored as their opposites.
Saved<bool> isLocked(int index) { return Saved<bool>(formatText("CurIsUnLockKey_{0}", index), true); }
Saved<bool> wasSeen(int index) { return Saved<bool>(formatText("CurIsNewKey_{0}", index)); }

const Saved<int> highestMarket{"GameUnLockCurLevelKey", 1};
constexpr int lastMarket = 9999;
}

bool MarketLevels::IsUnLock(int index) { return !isLocked(index); }
void MarketLevels::SetUnLock(int index, bool state) { isLocked(index) = !state; }
bool MarketLevels::IsNew(int index) { return !wasSeen(index); }
void MarketLevels::SetNew(int index, bool state) { wasSeen(index) = !state; }

bool MarketLevels::hasNewLevel() {
    int reached = Popularity::CarPopularityLevel();
    if (reached < 2) return false;
    for (auto& [chapter, levels] : GameData::AllCurGLDDic) {
        if (chapter < 1 || chapter > reached) continue;
        for (const CurGLD& level : levels)
            if (IsNew(level.LockOrder) && isOpen(level)) return true;
    }
    return false;
}

bool MarketLevels::isOpen(const CurGLD& level) {
    return level.CurGroupID <= Popularity::CarPopularityLevel() &&
           (level.LockType == CurGLD::ByPopularity || IsUnLock(level.LockOrder));
}

bool MarketLevels::isReached(const std::string& carType) {
    const CurGLD* level = GameData::CurCarTypeGldDic.find(carType);
    return level && level->CurGroupID <= Popularity::CarPopularityLevel();
}

void MarketLevels::SetNowIndexCur() {
    int reached = Popularity::CarPopularityLevel();
    for (auto& [index, level] : GameData::AllCurGLDOder) {
        if (level.CurGroupID > reached || level.CurID < 0 || !IsNew(level.LockOrder)) continue;
        lastSelectLevel = index - 1;
        // A gem level is a provisional choice while `Abtest_GP_ABCTest` is 0: the search goes on,
        // and a later new level replaces it. Any other level ends the search.
        if (level.LockType != CurGLD::ByGems || GameData::Abtest_GP_ABCTest != 0) return;
    }
}

void MarketLevels::showCar(const std::string& carType) {
    const CurGLD* level = GameData::CurCarTypeGldDic.find(carType);
    if (!level) return;
    lastSelectLevel = level->index - 1;
    ScrollAtStart = false;
}

void MarketLevels::unlockByVideo(const CurGLD& level) {
    SetUnLock(level.LockOrder, true);
    Analytics::SendEvent(formatText("Buy_car_UnLock_RV_{0}_{1}", level.CurGroupID, level.CurID));
    Messages::bringStories(Cue::marketCard, level.CarTypeID);
}

void MarketLevels::unlockAsGift(const std::string& carType) {
    SetUnLock(GameData::CurCarTypeGldDic.at(carType).LockOrder, true);
    RedPointAc();
}

int MarketLevels::GameUnLockCurLevel() { return highestMarket; }
// Kept within 1 to 9999: 0 is stored as 1, and 12,000 as 9999.
void MarketLevels::setGameUnLockCurLevel(int value) { highestMarket = std::clamp(value, 1, lastMarket); }

int MarketLevels::selectedMarket() {
    // With 5 markets a stored 7 gives 4; the inner `max` keeps the upper bound at 0 for an empty
    // table, since `clamp` needs its bounds in order.
    return std::clamp(lastSelectLevel.get(), 0, std::max(int(GameData::AllCarMarketGLDDic.size()) - 1, 0));
}
