/*
 * Derives cash and gem amounts from the per-minute income in the row of the player's level.
 */
#include "core/rewards/prices.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/tables/market_tables.h"
#include "engine/data/text.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr int minutesForAGem = 18;

int cashAMinute() { return GameData::AllCarOfflineGldDic.valueOr(Popularity::CarPopularityLevel()).EarnNum; }
}

int cashForMinutes(int64_t count) { return truncateToInt(double(count * cashAMinute())); }

int offlineIncome(int64_t secondsAway) {
    return cashForMinutes(std::clamp<int64_t>(secondsAway, 0, longestPaidAbsence) / minutes);
}

// Rounds up to whole gems, never below 3. At 100 cash a minute a gem covers 1800, so 9000 cost 5
// gems.
int gemsForCash(int cash) {
    int cashForAGem = cashAMinute() * minutesForAGem;
    if (Popularity::CarPopularityLevel() == 1 || cashForAGem <= 0) return leastGemsForTopUp;
    return std::max(leastGemsForTopUp, int(std::ceil(double(cash) / cashForAGem)));
}
