/*
 * Checks how rewards are paid out and how fuel and lives refill with time. Rewards::grant sends
 * each line to the store of its kind and returns the cars it made. A refill is not driven by a
 * timer: the energy functions compare a stored clock with GameData::NowTime when called, add one
 * unit per full 300 seconds and keep the rest. The tests therefore move TimeOffset and then ask
 * for a refill.
 */
#include "core/cars/king_cars.h"
#include "core/rewards/energy.h"
#include "core/rewards/rewards.h"
#include "core/tasks/tasks.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

TEST(Rewards, EachLineGoesToItsOwnStore) {
    LoadedGame game;
    // The rate doubles every amount: 50 gold become 100 and 3 keys become 6. Negative amounts are
    // skipped, for the gems as for the car.
    Rewards::grant({{"Gold", 0, "", 50},
                    {"Gem", 0, "", -4},
                    {"CardRepair", 0, "", 1},
                    {"Card5StarCar", 0, "1002000", 2},
                    {"RefitKey", 0, "40014", 3},
                    {"DriveOil", 0, "", 8},
                    {"Popularity", 0, "", 9},
                    {"Car", -1, "1001000", -1}},
                   {.rate = 2});
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 100);
    EXPECT_EQ(ZubKeys::GetCurrency("CardRepair"), 2);
    EXPECT_EQ(ZubKeys::GetCurrency("Card5StarCar", "1002000"), 4);
    EXPECT_EQ(GameData::GetPartAmount("40014"), 6);
    // Eight units doubled would be 16, but fuel stops at 10.
    EXPECT_EQ(ZubKeys::GetPower("DriveOil"), 10);
    // Cards for a car are kept under its id, so the plain Card5StarCar count stays 0, and
    // popularity is not held as a currency.
    for (const char* untouched : {"Gem", "Card5StarCar", "Popularity"}) EXPECT_EQ(ZubKeys::GetCurrency(untouched), 0);
    EXPECT_TRUE(GameData::SaveData->AllCarDic.empty());
}

TEST(Rewards, CarsComeNumberedCountedAndReadyToDrive) {
    LoadedGame game;
    auto& firstKing =
        GameData::AllGameAchievementGLDList = {{.Id = 1, .Type = GameAchievementType::GetCarKing, .NeedCount = 1}};
    // The second field tells the kinds apart: -1 asks for ordinary cars, 100 for a king car. That
    // one comes last, so only the car with made == 2 is refitted.
    Rewards::Cars cars = Rewards::grant({{"Car", -1, "1003000", 2}, {"Car", 100, "1001000", 1}});
    ASSERT_EQ(cars.size(), 3u);
    for (int made = 0; made < 3; ++made) {
        EXPECT_EQ(GameData::SaveData->AllCarDic.valueOr(std::to_string(10001 + made)), cars[made]);
        EXPECT_TRUE(cars[made]->IsClear() && cars[made]->Stars() == 5 && cars[made]->CarStar->Km == 0);
        EXPECT_EQ(cars[made]->IsRefit, made == 2);
    }
    EXPECT_EQ(Tasks::GetDailyTaskCount(GameTaskType::BuyCarCount), 3);
    EXPECT_EQ(KingCars::GetCarKingState("1001000", 100), 1);
    // The single king car meets NeedCount 1 during the grant itself; nothing else updates the
    // achievement here.
    EXPECT_EQ(firstKing[0].State(), Tasks::claimable);
}

namespace {
struct Fuel : testing::Test {
    static void set(int units, DateTime clock) {
        ZubKeys::SetPower("DriveOil", units);
        ZubKeys::SetPowerDateTime("DriveOil", clock);
    }
    // Moves the time on by the given seconds from where the last call left it, so successive calls
    // add up.
    static int after(int seconds) {
        GameData::TimeOffset += seconds;
        Energy::refill("DriveOil");
        return ZubKeys::GetPower("DriveOil");
    }

    LoadedGame game;
    DateTime now = GameData::NowTime();
};
}

TEST_F(Fuel, OnlySpendingFromAFullTankRestartsTheClock) {
    set(10, now - days);
    // The clock is a day old, but the tank was full, so the wait begins now. Had the old clock
    // been kept, the tank would fill again at once.
    Energy::Add("DriveOil", -5);
    EXPECT_EQ(after(299), 5);
    // Spending from a tank that is not full must keep the clock: 299 seconds have passed, and one
    // more brings the unit, 2 + 1 = 3.
    Energy::Add("DriveOil", -3);
    EXPECT_EQ(after(1), 3);
    EXPECT_EQ(after(9000), 10);
}

TEST_F(Fuel, TimeAwayIsMadeUpAndTheRestKept) {
    set(2, now - 1000);
    RefillState state = Energy::refill("DriveOil");
    // 1000 seconds make three units and leave 100, so 200 remain until the next and a third of the
    // wait is done. The rest is kept, as the unit after exactly 200 more seconds shows.
    EXPECT_EQ(state.secondsLeft, 200);
    EXPECT_FLOAT_EQ(state.progress, 1 / 3.0f);
    EXPECT_EQ(after(199), 5);
    EXPECT_EQ(after(1), 6);
}

TEST_F(Fuel, AClockInTheFutureHoldsAndAnUnreadableOneFills) {
    set(0, now + days);
    // A clock ahead of the present gives nothing, so setting the device's date back and forth
    // earns no fuel.
    EXPECT_EQ(Energy::refill("DriveOil").phase, RefillState::held);
    EXPECT_EQ(after(3000), 0);
    keyStore().setString("ComPowerDateKey_DriveOil", "some day");
    // With no usable clock the waiting time is unknown, and the tank is filled so that the player
    // is not stuck.
    EXPECT_EQ(after(0), 10);
}

TEST(Lives, RefillFromTheMomentOfTheFirstLoss) {
    LoadedGame game;
    GameData::LifeDateTime = GameData::yesterday();
    // The loss stops at 0 instead of going negative. It also starts the clock, since yesterday's
    // would refill all lives at once.
    Lives::AddLife(-12);
    EXPECT_EQ(GameData::CurLife, 0);
    GameData::TimeOffset = 650;
    // 650 seconds give two lives and leave 50, so 250 remain.
    EXPECT_EQ(Lives::refill().secondsLeft, 250);
    EXPECT_EQ(GameData::CurLife, 2);
}
