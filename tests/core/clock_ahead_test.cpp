/*
 * Starts a daily claim, a task count, a sale, a video rental and a delayed message with the clock
 * 400 days ahead, then puts the clock right and follows each of them. Only TimeOffset moves,
 * counted in seconds, and every later block relies on what the first one started.
 */
#include "core/garage/rent.h"
#include "core/messages/messages.h"
#include "core/rewards/goals.h"
#include "core/selling/sell_yard.h"
#include "core/tables/order_tables.h"
#include "core/tables/rent_tables.h"
#include "core/tasks/tasks.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

TEST(ClockAhead, HoldsNothingUpForLongerThanUsualOnceItIsRight) {
    LoadedGame game;
    GameData::CurFtueStep = 100000;
    GameData::storyCues = {{.group = "S_86", .seconds = 60}};
    CarSellPort& port = SellYard::AllCarSellPortDic().at(0);
    RentSlotData rented{"7"};
    rented.LockType = Rent::byVideo;

    GameData::TimeOffset = int(400 * days);
    ASSERT_TRUE(Goals::claimDay());
    Tasks::UpdateDailyTaskAc(GameTaskType::BuyCarCount);
    ASSERT_TRUE(port.startSale(game.ownCar()));
    Rent::unlockByVideo(rented);
    Messages::AddDelayMessage("S_86", 60);

    GameData::TimeOffset = 0;
    // Today's claim is still refused although the last one was made 400 days ahead.
    EXPECT_FALSE(Goals::claimDay());
    EXPECT_FALSE(port.finishIfDue());
    EXPECT_FALSE(rented.IsLocked());
    Tasks::UpdateDailyTaskTimeAc();
    EXPECT_EQ(Tasks::GetDailyTaskCount(GameTaskType::BuyCarCount), 1);

    Messages::deliverWaitingMessages();
    // One second beyond the cue's 60, counted from the corrected clock.
    GameData::TimeOffset = 61;
    Messages::deliverWaitingMessages();
    EXPECT_TRUE(Messages::isListed("S_86"));

    // One second past a full day, the longest that the sale and the rental may still take.
    GameData::TimeOffset = int(days) + 1;
    EXPECT_TRUE(Goals::claimDay()) << "the screen has said: tomorrow";
    EXPECT_TRUE(port.finishIfDue());
    EXPECT_TRUE(rented.IsLocked());

    GameData::TimeOffset = int(2 * days) + 1;
    Tasks::UpdateDailyTaskTimeAc();
    EXPECT_EQ(Tasks::GetDailyTaskCount(GameTaskType::BuyCarCount), 0);
}
