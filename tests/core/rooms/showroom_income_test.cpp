/*
 * Drives Showroom::earn() in steps of five seconds and checks what the stands pay, when an hour's
 * earnings are full and how often the timers are saved. The car earns 60 a minute, so one step is
 * worth 5.
 */
#include "core/cars/car_stock.h"
#include "core/events.h"
#include "core/garage/showroom.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
struct ShowroomIncome : testing::Test {
    ShowroomIncome() {
        GameData::AllCarConfigurationDic["1001000"].Earnings = 60;
        GameData::AllCarConfigurationDic["1001000"].KingEarnings = 120;
        stand.putOn(*car);
    }
    static void steps(int count) {
        for (int step = 0; step < count; ++step) Showroom::earn(Showroom::stepSeconds);
    }

    LoadedGame game;
    CarPtr car = game.ownCar("1001000", 5);
    CarRefitPort& stand = Showroom::AllCarRefitPortDic()[0];
};
}

TEST_F(ShowroomIncome, AnHourIs720StepsAndACollectionBeginsTheNext) {
    steps(719);
    EXPECT_FALSE(stand.isFull());
    // Only one of these five steps still counts: 720 x 5 = 3600, and the other four are lost.
    steps(5);
    EXPECT_EQ(Showroom::collect(), 3600);
    EXPECT_EQ(Showroom::collect(), 0);
    steps(1);
    EXPECT_EQ(Showroom::Earnings(), 5);
}

TEST_F(ShowroomIncome, AStepPaysByTheCar) {
    EXPECT_TRUE(Showroom::earn(60));
    EXPECT_EQ(Showroom::collect(), 5) << "a long frame is one step";
    stand.boostCar();
    steps(1);
    // The boost adds three tenths: 5 x 1.3 = 6.5. With TrumpIndex at 100 the KingEarnings of 120
    // apply, so the next step pays 10 x 1.3 = 13.
    EXPECT_EQ(Showroom::collect(), 6.5f);
    car->TrumpIndex = 100;
    steps(1);
    EXPECT_EQ(Showroom::collect(), 13);

    CarStock::remove(car);
    // Twelve steps of five seconds are the one minute that AllEarningTimer shows below.
    steps(12);
    EXPECT_EQ(Showroom::collect(), 0);
    EXPECT_NEAR(stand.AllEarningTimer, 1, 0.001) << "its hour runs on, and an empty collection does not end it";
}

TEST_F(ShowroomIncome, AllStandsShareOneWriteAStep) {
    for (CarRefitPort& each : Showroom::AllCarRefitPortDic()) {
        if (each.State == CarRefitPort::locked) each.State = CarRefitPort::open;
        each.putOn(*game.ownCar("1001000", 5));
    }
    int writes = 0;
    Living listener;
    ZubEvents::SaveDataAc.add(&listener, [&](auto&&...) { ++writes; });
    for (int second = 0; second < 7; ++second) Showroom::earn(1);
    EXPECT_EQ(writes, 1);
    EXPECT_EQ(Showroom::Earnings(), 5 * int(Showroom::AllCarRefitPortDic().size()));
    // Of the seven seconds, five made the step; the other two stay out of the saved timer until
    // storeTimers() writes them.
    EXPECT_EQ(stand.EarningTimer, 0);
    Showroom::storeTimers();
    EXPECT_EQ(writes, 2);
    EXPECT_EQ(stand.EarningTimer, 2);
}
