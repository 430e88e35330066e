/*
 * Checks the slots of the barn and the stands of the showroom, and what happens to them as cars
 * arrive, move and are sold. The fixture's small sheet makes a full barn easy to reach: a single
 * car fills it. Slots are unlocked by their number in the sheet, counted from 1, but are read from
 * lists counted from 0. Cars belong to the stock first and take a place second, so a car can be
 * owned without having one.
 */
#include "core/cars/car_stock.h"
#include "core/garage/barn.h"
#include "core/garage/showroom.h"
#include "core/garage/slot_unlock.h"
#include "core/tasks/tasks.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
/// A barn of three slots, listed out of order and with the first open, and a showroom of two.
struct Garage : testing::Test {
    Garage() {
        game.addSheet("车位配置表", "车库车位,是否解锁,解锁等级,解锁货币,货币条件,解锁货币2,货币条件2,车位类型\n"
                                    "3,,1,钱,30,金币,0,车库\n1,是,1,钱,10,金币,0,车库\n2,,1,钱,20,金币,0,车库\n"
                                    "1,是,1,钱,0,金币,0,展厅\n2,,1,钱,0,金币,0,展厅\n");
        // Reads the configuration again, because the sheet was added after the game had been
        // loaded.
        GameData::InitCarConfigurationGLD();
    }
    LoadedGame game;
};
}

TEST_F(Garage, SlotsOpenOnceByTheirNumberInTheSheet) {
    game.ownCar();
    EXPECT_TRUE(Barn::IsBarnFull());
    // 0 and 4 are not in the sheet, and 1 is open from the start.
    for (int number : {0, 1, 4}) EXPECT_FALSE(unlockSlot(CarSpaceType::Barn, number)) << number;
    EXPECT_TRUE(unlockSlot(CarSpaceType::Barn, 3));
    EXPECT_FALSE(Barn::IsBarnFull());
    // Slot 3 is listed first in the sheet but sits at index 2, with its own price of 30. The saved
    // key uses that index too, and the default of -1 shows that the 0 was really written.
    EXPECT_EQ(Barn::AllCarBarnPortDic()[2].spaceGld.Money, 30);
    EXPECT_EQ(keyStore().getInt("CarBarnPortKey_2", -1), 0);
    EXPECT_EQ(Barn::AllCarBarnPortDic()[1].State, ParkingSlot::locked);
}

TEST_F(Garage, GiftsTakeAFreeSlotButNeverOverfillTheBarn) {
    CarStock::keep(CarStock::makeReward("1001000", 100));
    EXPECT_EQ(Barn::CarBarnCarNum(), 0) << "king cars stand apart";
    CarStock::keep(CarStock::makeReward("1001000"));
    CarStock::keep(CarStock::makeReward("1001000"));
    // The first ordinary gift takes the only open slot. The second is still owned, as the three
    // cars below show, but is not counted in the barn.
    EXPECT_EQ(Barn::CarBarnCarNum(), 1);
    EXPECT_EQ(GameData::SaveData->AllCarDic.size(), 3u);
}

TEST_F(Garage, TheBarnWantsAttentionWhenFullOrHoldingAnUnseenCar) {
    EXPECT_FALSE(Barn::wantsAttention());
    CarPtr car = game.ownCar();
    // Clears the alert, so that the full barn is the only reason left.
    car->IsAlerts = false;
    EXPECT_TRUE(Barn::wantsAttention());
    unlockSlot(CarSpaceType::Barn, 2);
    EXPECT_FALSE(Barn::wantsAttention());
    car->IsAlerts = true;
    EXPECT_TRUE(Barn::wantsAttention());
}

TEST_F(Garage, AStandKeepsItsEarningsWhileCarsComeAndGo) {
    CarPtr first = game.ownCar("1001000", 5), second = game.ownCar("1003000", 5);
    CarRefitPort& stand = Showroom::AllCarRefitPortDic()[0];
    // The second stand is still locked; the refusal two lines below is because the first is
    // occupied.
    EXPECT_FALSE(Showroom::AllCarRefitPortDic()[1].putOn(*first));
    EXPECT_TRUE(stand.putOn(*first));
    EXPECT_FALSE(stand.putOn(*second));
    stand.EarningsPrice = 70;
    stand.AllEarningTimer = 60;
    stand.takeOff();
    EXPECT_FALSE(first->IsShow);

    stand.putOn(*second);
    EXPECT_TRUE(second->IsShow);
    // The timer belongs to the car and starts anew, while the 70 earned stays with the stand until
    // it is collected.
    EXPECT_EQ(stand.AllEarningTimer, 0);
    // Does nothing while the car is still owned; only its removal from stock frees the stand.
    stand.freeIfCarIsGone();
    EXPECT_EQ(stand.Car(), second);
    CarStock::remove(second);
    stand.freeIfCarIsGone();
    EXPECT_EQ(stand.State, ParkingSlot::open);
    EXPECT_EQ(Showroom::takeEarnings(), 70);
    EXPECT_EQ(Showroom::takeEarnings(), 0);
}

TEST_F(Garage, ACarIsSoldOnlyOnce) {
    CarPtr car = GameData::CurCar = game.ownCar();
    // The copy is a different object, so the sale must find the owned car by something other than
    // its pointer, and then refuse the original.
    EXPECT_TRUE(CarStock::Sell(std::make_shared<CarData>(*car))) << "an order holds a copy after a restart";
    EXPECT_FALSE(CarStock::Sell(car));
    EXPECT_FALSE(GameData::CurCar);
    EXPECT_EQ(Tasks::GetAchievementNum(GameAchievementType::SellCarCount), 1);
    EXPECT_EQ(game.savedFile(GameData::CarRecordFile).find(car->Type), std::string::npos);
}

TEST_F(Garage, OnlyUnrepairedCarsAreClearedAway) {
    CarPtr done = game.ownCar(), unfinished = game.ownCar("1003000", 3, true);
    CarStock::removeUnrepaired();
    EXPECT_TRUE(CarStock::owns(*done));
    // The saved file is checked as well, or the car would be back after a restart.
    EXPECT_EQ(game.savedFile(GameData::CarRecordFile).find(unfinished->Type), std::string::npos);
}

TEST_F(Garage, CarsBeyondTheOpenPlacesGetOneWhenItOpens) {
    CarPtr first = game.ownCar(), second = game.ownCar();
    auto& places = Barn::AllCarBarnPortDic();
    Barn::parkCars();
    EXPECT_EQ(places[0].SelfCarData, first);
    // One slot is open, so the second car is owned but has no place yet.
    EXPECT_FALSE(places[1].SelfCarData);
    unlockSlot(CarSpaceType::Barn, 3);
    Barn::parkCars();
    EXPECT_FALSE(places[1].SelfCarData);
    // Slot 2 was skipped because it is still locked, and the first car keeps its place.
    EXPECT_EQ(places[2].SelfCarData, second);
}
