/*
 * Refills points by the clock up to the most, and spends them one at a time.
 */
#include "core/market/stamina.h"
#include "core/refill_grid.h"
#include "engine/core/log.h"

void MarketStamina::RefrushVIT() {
    if (CurLevelVITCount >= CurLevelVITMaxCount) return;
    int due = std::min(takeDueRefills(CurLevelVITTimer, CurLevelVITRefrushTimer), CurLevelVITMaxCount);
    if (due == 0) return;
    CurLevelVITCount = std::min(CurLevelVITCount + due, CurLevelVITMaxCount);
    logs::info(formatText("刷新数量：{0}", due));
}

bool MarketStamina::spendPoint() {
    if (CurLevelVITCount <= 0) return false;
    // The clock starts only on leaving the full mark: with 12 points after a refill, the third
    // spend, 10 to 9, starts it.
    if (CurLevelVITCount == CurLevelVITMaxCount)
        CurLevelVITTimer = GameData::NowTime() + CurLevelVITRefrushTimer * minutes;
    CurLevelVITCount -= 1;
    return true;
}
