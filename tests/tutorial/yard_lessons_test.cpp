/*
 * Plays the lessons of the yard with a clumsy player and checks where each one leaves the game. A
 * test launches at a stored step, fumbleThroughLesson acts at random until the lesson is over, and
 * then the step, the gold, the port or the messages are compared. The last test follows a fixed
 * script instead.
 */
#include "core/market/market.h"
#include "core/messages/messages.h"
#include "core/scene_id.h"
#include "core/tables/car_tables.h"
#include "core/tables/market_tables.h"
#include "framework/game/game_manager.h"
#include "support/yard_game.h"
#include <gtest/gtest.h>

namespace {
/// A player who taps anywhere and presses the back key, and now and then does what the hand asks.
class Lessons : public testing::TestWithParam<int>, public YardGame {
protected:
    void TearDown() override { EXPECT_EQ(faults(), 0); }

    bool fumbleThroughLesson() {
        Random luck(GetParam());
        // Loading is asked first, so the yard is not looked up while scenes change.
        auto isOver = [] { return GameManager::InLoading || !yard().m_InFtue; };
        // A lesson that has not begun would look like one that is over, hence two frames before
        // the first question.
        frames(2);
        for (int frame = 0; frame < 60 * 120 && !isOver(); ++frame) {
            int deed = luck.whole(0, 40);
            // If neither button can be tapped, a 0 falls through and presses the back key like 1
            // to 7. From 8 to 19 a frame just passes, and from 20 on the tap lands anywhere.
            if (deed == 0 && (tap("HandBtn") || tap("TipBtn"))) continue;
            if (deed < 8) world.keys.tap(KeyCode::back);
            if (deed < 20) frames();
            else tapAt({luck.between(0, 768), luck.between(0, 1366)});
        }
        return isOver();
    }

    static float deposit(const std::string& type) {
        return 0.1f * float(GameData::CurCarTypeGldDic.find(type)->CurPrice);
    }
};
}

TEST_P(Lessons, TheWelcomeEndsInTheFirstMarketWithTheCashLessTheDeposit) {
    launch(SceneId::CarsSell, 0, [] { ZubKeys::SetCurrency("Gold", 45000); });  // left over from a broken-off try
    ASSERT_TRUE(fumbleThroughLesson());
    EXPECT_TRUE(GameManager::inScene(SceneId::BuyScene));
    EXPECT_EQ(GameData::CurFtueStep, 10000);
    EXPECT_EQ(Market::CurLevel, "1001000");
    // The welcome fills the cash up to 50000 rather than adding to the 45000 left over.
    EXPECT_EQ(gold(), 50000 - deposit("1001000"));
    finishLoading();
    EXPECT_EQ(eventsSent("Home_Buy_car_button_tap"), 0);
}

TEST_P(Lessons, TheFirstSaleIsPaidOnceAndLeadsToTheFirstMessage) {
    CarPtr car;
    launch(SceneId::CarsSell, 30000, [&] { car = LoadedGame::ownCar(); });
    float goldBefore = gold(), bonus = float(car->configuration().SellRVAddPrice);
    ASSERT_TRUE(fumbleThroughLesson());
    EXPECT_EQ(GameData::CurFtueStep, 30002);
    // The bonus may stray by a tenth and one coin: for 1000, anything from 899 to 1101 passes, but
    // not a second payment.
    EXPECT_NEAR(gold() - goldBefore - GameData::CarReallyPrice(*car), bonus, 0.1f * bonus + 1);
    EXPECT_EQ(port(0).State, CarSellPort::open);
    EXPECT_TRUE(Messages::isListed("S_Old_Jatta"));
    EXPECT_TRUE(*GameManager::EnableAutoPop);
}

TEST_P(Lessons, ASaleLessonWithoutACarDoesNotBlockTheGame) {
    launch(SceneId::CarsSell, 30000);
    ASSERT_TRUE(fumbleThroughLesson());
    EXPECT_EQ(GameData::CurFtueStep, 30002);
}

TEST_P(Lessons, TheSecondPurchaseTakesTheDepositOfTheSecondCard) {
    launch(SceneId::CarsSell, 40000, [] { ZubKeys::SetCurrency("Gold", 20000); });
    ASSERT_TRUE(fumbleThroughLesson());
    EXPECT_EQ(GameData::CurFtueStep, 50000);
    EXPECT_EQ(gold(), 20000 - deposit("1003000"));
}

TEST_P(Lessons, TheSecondSaleRunsTwoMinutesBesideTheSecondMessage) {
    launch(SceneId::CarsSell, 70000, [] { LoadedGame::ownCar("1021000"); });
    ASSERT_TRUE(fumbleThroughLesson());
    EXPECT_EQ(GameData::CurFtueStep, 70001);
    // Of the 120 seconds up to 40 may have gone by while the player fumbled.
    EXPECT_NEAR(port(0).secondsLeft(), 100, 20);
    EXPECT_TRUE(Messages::isListed("S_Wash_wuling"));
}

TEST_P(Lessons, TheShowroomLessonOpensTheShowroom) {
    addFile("_Popup/GameRefitUiControl.xml", "<node/>");
    launch(SceneId::CarsSell, 88000);
    ASSERT_TRUE(fumbleThroughLesson());
    EXPECT_EQ(GameData::CurFtueStep, 89000);
    EXPECT_TRUE(GameManager::inScene(SceneId::CarsPort));
}

// Each number seeds the player's luck, so a failing run can be repeated with the same deeds.
INSTANTIATE_TEST_SUITE_P(Yard, Lessons, testing::Values(1, 2, 3));

TEST(YardLessons, AfterTheFirstChatAHandShowsTheMarketKeyUntilItIsUsed) {
    YardGame game;
    game.launch(SceneId::CarsSell, 79999);
    // The tap goes 50 beside the hand, since it is the key that has to be used and not the hand.
    ASSERT_EQ(game.script("wait 1 \n expect shown MarketHand \n tap MarketHand by 50 0 \n wait gone MarketHand"), "");
    EXPECT_EQ(GameData::CurFtueStep, 80001);
    EXPECT_TRUE(Messages::isListed("S_Wash_wuling"));
}
