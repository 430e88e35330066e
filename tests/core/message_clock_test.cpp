/*
 * Drives the message clock by hand, one runSecond at a time, and checks which orders and chats it
 * lists. The tests set the refresh time, the countdowns or the place in the dialog round just
 * short of the point of interest, then run a second and look at the list. The clock and the list
 * are shared static state, so the fixture loads a new game for each test.
 */
#include "core/messages/message_clock.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
class MessageTimers : public testing::Test {
protected:
    MessageTimers() { GameData::CurFtueStep = 100000; }
    LoadedGame game;
};
}

TEST_F(MessageTimers, OverdueOrdersArriveUpToThreeAndTheClockMovesByAsMany) {
    int period = Messages::MessageRefresDuration();
    ASSERT_TRUE(Messages::AddMessage(MessageClock::GetRefreshDialog()));
    // Two and a half periods overdue. One order is listed already and three is the limit, so two
    // arrive and the clock moves by two periods. It is then still half a period late, yet the
    // second run adds nothing because the list is full.
    DateTime due = GameData::NowTime() + -period * 5 / 2;
    Messages::setRefreshTime(due);
    for (int second = 0; second < 2; ++second) {
        MessageClock::runSecond();
        EXPECT_EQ(Messages::loopOrderCount(), 3);
        EXPECT_EQ(Messages::RefreshTime(), due + 2 * period);
    }
}

TEST_F(MessageTimers, ABidThatHasLapsedKeepsNobodyElseOut) {
    CarPtr car = LoadedGame::ownCar();
    for (const char* group : {"R_Modify_car", "R_Fix1", SingleChat::firstSale, SingleChat::dailySale})
        ASSERT_TRUE(Messages::AddMessage(group));
    car->IsShow = true;
    Messages::setRefreshTime(GameData::NowTime() + 1);
    MessageClock::runSecond();
    ASSERT_EQ(GameData::MessageItemList.size(), 4u) << "the car may still come back from the showroom";
    game.now = game.now + 2;
    MessageClock::runSecond();
    // The refresh is now due: both sale chats give way, and one new order joins the two that
    // stayed.
    EXPECT_EQ(Messages::loopOrderCount(), 3);
    EXPECT_FALSE(Messages::isListed(SingleChat::firstSale) || Messages::isListed(SingleChat::dailySale));
    EXPECT_TRUE(Messages::rings());
}

TEST_F(MessageTimers, TheRoundSkipsItsOpeningAndWhatComesTooEarlyAndNeverSpins) {
    GameData::RandomDialogList = {"a", "b", "c", "d", "R_Car_sell2", "e"};
    // Just past the end, so the round starts again, at the fifth entry and not at the first: the
    // first four are its opening.
    GameData::CurRandomDialogIndex = 6;
    EXPECT_EQ(MessageClock::GetRefreshDialog(), "R_Car_sell2");
    GameData::CurFtueStep = 90000;
    EXPECT_EQ(MessageClock::GetRefreshDialog(), "e");
    EXPECT_EQ(MessageClock::GetRefreshDialog(), "e");
    // With five entries the only candidate comes too early at this step, and with three or none
    // nothing follows the opening. The search must end with an empty name and not go round for
    // ever.
    for (size_t length : {5, 3, 0}) {
        GameData::RandomDialogList.resize(length);
        EXPECT_EQ(MessageClock::GetRefreshDialog(), "") << length;
    }
}

TEST_F(MessageTimers, WhoWantsToBuyACarLeavesHisTurnToTheNextWhileThereIsNone) {
    Messages::firstSellOrderSent = true;
    GameData::RandomDialogList = {"a", "b", "c", "d", SingleChat::firstSale, "R_Fix1"};
    GameData::CurRandomDialogIndex = 4;
    // A five-star car does not give this buyer anything to buy, whereas the three-star one below
    // does.
    game.ownCar("1001000", 5);
    EXPECT_EQ(MessageClock::GetRefreshDialog(), "R_Fix1");
    game.ownCar("1001000", 3);
    EXPECT_EQ(MessageClock::GetRefreshDialog(), SingleChat::firstSale);
}

TEST_F(MessageTimers, TheDiscountComesWhenItsCountdownEndsButNotOnTheFirstRun) {
    game.addFile("_Popup/GameCarSalePopup.xml", "<node/>");
    game.reachLevel(4);
    // The first run only draws a countdown, between 900 and 1200 seconds.
    MessageClock::runSecond();
    EXPECT_FALSE(Messages::isListed(SingleChat::discount));
    EXPECT_NEAR(Messages::RefreshPriceOffTime, 1050, 150);
    Messages::RefreshPriceOffTime = 1;
    MessageClock::runSecond();
    EXPECT_TRUE(Messages::isListed(SingleChat::discount));
    EXPECT_NEAR(Messages::RefreshPriceOffTime, 1050, 150);
}

TEST_F(MessageTimers, TheDailySellOrderComesOnceADay) {
    LoadedGame::ownCar();
    Messages::firstSellOrderSent = true;  // which counts for its day
    for (bool comes : {true, false, true}) {
        // One second short of 720, where the counter starts again from 0 and the daily order is
        // considered.
        MessageClock::RefreshOrderTime = 719;
        MessageClock::runSecond();
        EXPECT_EQ(MessageClock::RefreshOrderTime, 0);
        EXPECT_EQ(Messages::isListed(SingleChat::dailySale), comes);
        // Removed each time, so that the next check cannot find the order of an earlier round.
        Messages::RmMessage(SingleChat::dailySale);
        if (!comes) game.now = game.now + days;
    }
}
