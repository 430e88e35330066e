/*
 * Checks when a pack that was taken is on offer again, by moving the game's clock and updating its
 * PackQuota. After each move a frame runs and UpdateData() is called before hasSomeLeft() is read,
 * since the answer is refreshed by the update. Further tests turn the clock back a year and finish
 * a pack for good.
 */
#include "core/cars/king_cars.h"
#include "core/shop/shop.h"
#include "shop/rules/quota.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

using enum GameStoreQuotaType;

TEST(PackQuota, ComesBackWhenItsKindSaysSo) {
    constexpr int64_t never = 400 * days;
    // A day quota renews at midnight: taken at 23:00 it is back after an hour, taken at 0:00 after
    // a full day. An hour quota waits one hour when no wait is given, and 2.5 hours are 150
    // minutes. A stillGone of -1 skips the first check, and the permanent kind skips the second.
    const struct {
        GameStoreQuotaType kind;
        float hoursToWait;
        int hourTaken;
        int64_t stillGone, back;  // seconds after it was taken
    } cases[] = {{DayQuota, 0, 23, hours - 1, hours + 1},  {DayQuota, 0, 0, days - 1, days + 1},
                 {HourQuota, 0, 23, hours - 1, hours + 1}, {HourQuota, 2.5f, 8, 150 * minutes - 1, 150 * minutes + 1},
                 {PermanentQuota, 0, 8, never, 0},         {NoneQuota, 0, 8, -1, 0}};
    for (auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        LoadedGame game;
        GameStoreGLD pack{.Id = "pack", .QuotaType = each.kind};
        PackQuota quota(pack, each.hoursToWait);
        auto hasSomeAt = [&](DateTime time) {
            game.now = time;
            game.frames();
            // Asked before the update, isOnOffer() must already foresee what hasSomeLeft() says
            // after it.
            bool promised = quota.isOnOffer();
            quota.UpdateData();
            EXPECT_EQ(promised, quota.hasSomeLeft());
            return quota.hasSomeLeft();
        };
        DateTime taken = DateTime::of(2026, 5, 1, each.hourTaken);
        EXPECT_TRUE(hasSomeAt(taken - 3 * days));
        game.now = taken;  // the shop has stood open since, so a renewal is due unseen
        game.frames();
        quota.countTaking();
        if (each.stillGone >= 0) EXPECT_FALSE(hasSomeAt(taken + each.stillGone));
        if (each.kind != PermanentQuota) EXPECT_TRUE(hasSomeAt(taken + each.back));
    }
}

TEST(PackQuota, WaitsNoLongerThanOnePeriodWhenTheClockWasAYearAhead) {
    for (auto kind : {DayQuota, HourQuota}) {
        LoadedGame game;
        GameStoreGLD pack{.Id = "pack", .QuotaType = kind};
        PackQuota quota(pack);
        const DateTime today = DateTime::of(2026, 5, 1, 12);
        // The pack is taken a year ahead and the clock then set back. At noon and just before one
        // it is still gone; the last moment is a second past midnight, when both kinds have
        // renewed.
        for (DateTime moment : {today + 365 * days, today, today + hours - 1, today + 12 * hours + 1}) {
            game.now = moment;
            game.frames();
            quota.UpdateData();
            EXPECT_EQ(quota.hasSomeLeft(), moment > today + hours) << moment.text();
            if (moment > today + 300 * days) quota.countTaking();
        }
    }
}

TEST(PackQuota, HasNothingOfAOneTimeOrFinishedPack) {
    LoadedGame game;
    PackQuota kings(GameData::AllGameStoreGLDDic.at("giftpack_003_01"));
    PackQuota cars(GameData::AllGameStoreGLDDic.at("giftpack_002_01"));
    for (auto* quota : {&kings, &cars}) {
        quota->UpdateData();
        EXPECT_TRUE(quota->hasSomeLeft());
    }
    // Both packs had some left above, so only these changes can end them: the first by owning the
    // king cars, the second by its stored ConsumableType.
    for (auto car : {"1001000", "1003000"}) KingCars::SetCarKingState(car, 100, 1);
    GameData::StoreDataDic["giftpack_002_01"].ConsumableType = 1;
    for (auto* quota : {&kings, &cars}) {
        quota->UpdateData();
        EXPECT_FALSE(quota->hasSomeLeft());
        EXPECT_EQ(quota->LastTime().get(), GameData::NowTime().plusYears(10));
    }
}
