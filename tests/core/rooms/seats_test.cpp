/*
 * Checks the used-car market: the stamina spent on it, the cars on its seats and how both survive
 * a restart. Seats are filled when they are asked for, and a car is drawn to suit the current
 * level, or read back from the record if its type is still offered there. Handing a car over
 * empties its seat until some minutes have passed. Stamina follows a stored timer that is only
 * brought up to date by RefrushVIT.
 */
#include "core/cars/car_stock.h"
#include "core/cars/car_types.h"
#include "core/market/market_levels.h"
#include "core/market/seats.h"
#include "core/market/stamina.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
/// Those that can be unlocked begin without one.
int seatsWithCars() { return int(std::ranges::count(GameData::AllCarSpaceGldList, false, &CarSpaceGld::UnLock)); }
}

TEST(MarketStamina, ComesBackInItsRhythmUpToTen) {
    const struct {
        // A point comes every three minutes. After seven minutes two have come and one minute is
        // left over, so the next is two away. Above ten nothing is added and the timer is left
        // alone: 3 - 7 = -4.
        int points, minutesLater, pointsThen, minutesToNext;
    } cases[] = {{5, 2, 5, 1}, {5, 7, 7, 2}, {5, 600, 10, 3}, {13, 7, 13, -4}};
    for (auto& each : cases) {
        LoadedGame game;
        // Spending from a full count starts the timer; only then is the count replaced by the one
        // of the case.
        ASSERT_TRUE(MarketStamina::spendPoint());
        MarketStamina::CurLevelVITCount = each.points;
        game.now = game.now + each.minutesLater * minutes;
        MarketStamina::RefrushVIT();
        EXPECT_EQ(MarketStamina::CurLevelVITCount, each.pointsThen);
        EXPECT_EQ(MarketStamina::CurLevelVITTimer.get() - GameData::NowTime(), each.minutesToNext * minutes);
    }
}

TEST(MarketStamina, OnlySpendingFromExactlyFullStartsTheClock) {
    LoadedGame game;
    // One point above the limit leaves ten after spending, still full, so no timer is needed.
    MarketStamina::CurLevelVITCount = 11;
    EXPECT_TRUE(MarketStamina::spendPoint());
    EXPECT_FALSE(MarketStamina::CurLevelVITTimer.isStored());
    MarketStamina::CurLevelVITCount = 0;
    EXPECT_FALSE(MarketStamina::spendPoint());
    // No timer was ever stored, and a refresh without one fills the points up completely.
    MarketStamina::RefrushVIT();
    EXPECT_EQ(MarketStamina::CurLevelVITCount, 10);
}

TEST(MarketSeats, TheLastMarketHoldsOnlyCarsThatSurviveALaunch) {
    LoadedGame game;
    using enum CommonParamType;
    // Sets the bounds of the random price factor, which the check further down allows for with its
    // margin of 0.2.
    GameData::AllCommonParamDic[BuyCarPriceRange] = {BuyCarPriceRange, 0.8f, 1.2f};
    MarketLevels::lastSelectLevel = 35;  // a card of the newer market
    ASSERT_EQ(MarketSeats::CurLevel(), 9);
    EXPECT_EQ(MarketSeats::seats().size(), GameData::AllCarSpaceGldList.size());
    EXPECT_EQ(MarketSeats::CarNum(), seatsWithCars());
    for (const CarMarketItem& seat : MarketSeats::seats()) {
        // Seats that can still be unlocked must be empty, and all the others must hold a car.
        ASSERT_EQ(seat.carData == nullptr, MarketSeats::rowOf(seat.index).UnLock);
        if (!seat.carData) continue;
        const CarData& car = *seat.carData;
        EXPECT_EQ(car.configuration().Level, "SSS");
        EXPECT_FALSE(isKingOnly(car.Type));
        // The real wear lies at most 5 below the stated one and never above it.
        EXPECT_NEAR(car.carAttrition->ReallyAttrition, car.carAttrition->attrition - 2.5, 2.5);
        EXPECT_NEAR(double(car.BuyPrice) / GameData::CarReallyPrice(car), 1, 0.2);
        EXPECT_GT(car.Stars(), 0);
    }
}

TEST(MarketSeats, KeepTheirCarsOverARestartUnlessTheTypeIsNoLongerOffered) {
    LoadedGame game;
    int price = MarketSeats::seats()[1].carData->BuyPrice;
    // A price of 1 serves as a mark: if seat 2 shows more after the restart, its car was drawn
    // anew and not read back.
    MarketSeats::seats()[2].carData->BuyPrice = 1;
    MarketSeats::seats()[2].carDataKey() = "1032000";
    CarPtr bought = MarketSeats::handOver(3);
    // The car changes owner in one step: it joins the stock, goes into repair and becomes the
    // current car. A second call finds the seat empty and returns null.
    EXPECT_TRUE(CarStock::owns(*bought) && bought->InRepair && GameData::CurCar == bought);
    EXPECT_EQ(MarketSeats::handOver(3), nullptr);

    // The seats in memory are cleared first, otherwise they would be compared with themselves and
    // not with the record.
    MarketSeats::GameCardDatas().clear();
    game.forgetBooks();
    GameData::InitGame();
    EXPECT_EQ(MarketSeats::seats()[1].carData->BuyPrice, price);
    EXPECT_GT(MarketSeats::seats()[2].carData->BuyPrice, 1);
    EXPECT_EQ(MarketSeats::seats()[3].carData, nullptr);
    EXPECT_EQ(MarketSeats::CarNum(), seatsWithCars() - 1);
    // After eleven minutes the sold seat counts as filled again, and ExitRefrushCar leaves a car
    // on it.
    game.now = game.now + 11 * minutes;
    EXPECT_EQ(MarketSeats::CarNum(), seatsWithCars());
    MarketSeats::ExitRefrushCar();
    EXPECT_NE(MarketSeats::seats()[3].carData, nullptr);
}

TEST(MarketSeats, EveryFifthSwapBringsACarInGoodShape) {
    LoadedGame game;
    for (int swap = 1; swap <= 50; ++swap) {
        bool lucky = MarketSeats::countSwap(1);
        // The fifth, tenth and every further fifth swap is lucky, which guarantees at least four
        // stars.
        ASSERT_EQ(lucky, swap % 5 == 0);
        MarketSeats::drawCar(1, lucky);
        CarData& car = *MarketSeats::seats()[1].carData;
        EXPECT_GE(car.Stars(), lucky ? 4 : 1);
        // The stated condition follows from the stars alone: four stars give 50 + 40 = 90.
        EXPECT_EQ(car.carAttrition->attrition, 50 + 10 * car.Stars());
    }
}

TEST(MarketSeats, ARecordThatNeverNumberedACarStartsWithThreeKnownOnes) {
    LoadedGame game;
    // A car number of 0 marks a new player, who gets fixed cars at a fixed price instead of random
    // ones.
    GameData::SaveData->CarNum = 0;
    EXPECT_EQ(MarketSeats::seats()[1].carData->Type, "1001000");
    EXPECT_EQ(MarketSeats::seats()[1].carData->BuyPrice, 2000);
    EXPECT_EQ(MarketSeats::seats()[2].carData->Type, "1004000");
    // A type the market does not offer is refused, and the car already on the seat stays.
    EXPECT_FALSE(MarketSeats::drawCarOfType(1, "1032000"));
    EXPECT_EQ(MarketSeats::seats()[1].carData->Type, "1001000");
}
