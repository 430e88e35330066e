/*
 * Plays sales through the yard's first port on a loaded test game, moving GameData::TimeOffset
 * instead of waiting. Later tests turn to what SellYard queues: popups for a new level, for time
 * away and for the login reward. The fixture sets the tutorial step to 100000, and restart() drops
 * what is in memory and loads again, so what holds after it came from the saved files.
 */
#include "core/cars/car_stock.h"
#include "core/messages/messages.h"
#include "core/rewards/rewards.h"
#include "core/selling/sell_yard.h"
#include "core/tables/order_tables.h"
#include "core/tables/progress_tables.h"
#include "core/tasks/tasks.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
struct Selling : testing::Test {
    Selling() { GameData::CurFtueStep = 100000; }
    static CarSellPort& port() { return SellYard::AllCarSellPortDic().at(0); }
    static int saleSeconds(const CarPtr& car) { return car->configuration().SellTimer * 60; }
    void restart() {
        game.forgetBooks();
        GameData::InitGame();
    }

    LoadedGame game;
};
}

TEST_F(Selling, ASaleSurvivesARestartAndHandsItsCarOverOnce) {
    CarPtr car = game.ownCar();
    savedFiles().write(CarStock::iconFile(*car), "picture");
    ASSERT_TRUE(port().startSale(car));
    EXPECT_FALSE(CarStock::owns(*car));
    EXPECT_EQ(GameData::GetSellCarNum(car->Type), 1);
    EXPECT_EQ(Tasks::GetDailyTaskCount(GameTaskType::SellCarCount), 1);

    restart();
    // A sale is due only once more than its whole time has passed: at exactly saleSeconds() the
    // port still refuses, one second later it finishes.
    GameData::TimeOffset += saleSeconds(car);
    EXPECT_FALSE(port().finishIfDue());
    GameData::TimeOffset += 1;
    EXPECT_TRUE(port().finishIfDue());
    EXPECT_EQ(port().State, CarSellPort::sold);

    CarPtr sold = port().handOver();
    ASSERT_TRUE(sold);
    EXPECT_EQ(sold->BuyCarNum, car->BuyCarNum);
    EXPECT_EQ(game.savedFile(CarStock::iconFile(*car)), "");
    EXPECT_FALSE(port().handOver());
    restart();
    EXPECT_EQ(port().State, CarSellPort::open);
    EXPECT_FALSE(port().Car());
}

TEST_F(Selling, APortTakesOnlyAnOwnedCarAndOnlyWhileItIsFree) {
    CarPtr first = game.ownCar(), second = game.ownCar();
    CarSellPort& locked = SellYard::AllCarSellPortDic().at(1);
    EXPECT_FALSE(locked.startSale(first));
    EXPECT_FALSE(locked.handOver());
    EXPECT_EQ(locked.State, CarSellPort::locked);
    EXPECT_FALSE(port().startSale(game.newCar()));
    EXPECT_TRUE(port().startSale(first));
    EXPECT_FALSE(port().startSale(second));
    EXPECT_EQ(port().Car(), first);
    EXPECT_TRUE(CarStock::owns(*second));
}

TEST_F(Selling, ACarWhosePortWasNotSavedIsStillSold) {
    port().startSale(game.ownCar());
    // Puts the port back as if its own save were lost, while the car still counts as sold. Loading
    // has to set the port to selling again from that.
    port().State = CarSellPort::open;
    restart();
    EXPECT_EQ(port().State, CarSellPort::selling);
}

TEST_F(Selling, TheSaleCountsFromArrivalUnlessItWasSpedUpOrReplaced) {
    CarPtr car = game.ownCar();
    port().startSale(car);
    EXPECT_TRUE(port().isJustStarted());
    DateTime atStart = port().Timer;
    GameData::TimeOffset += 5;
    EXPECT_FALSE(port().isJustStarted());

    port().restartOnArrival(game.newCar(), atStart);
    EXPECT_EQ(port().Timer.get(), atStart);
    // An earlier Timer stands for a sped-up sale. It no longer equals atStart, so the arrival
    // leaves it alone. With the Timer back at atStart, the same call begins the sale anew and
    // gives back the five seconds already gone.
    port().Timer = atStart - 20;
    port().restartOnArrival(car, atStart);
    EXPECT_EQ(port().Timer.get(), atStart - 20);
    port().Timer = atStart;
    port().restartOnArrival(car, atStart);
    EXPECT_EQ(port().secondsLeft(), saleSeconds(car));
}

TEST_F(Selling, TheTutorialsFirstSaleDoesNotEndByItself) {
    GameData::CurFtueStep = 30001;
    CarPtr car = game.ownCar();
    port().startSale(car);
    port().restartOnArrival(car, port().Timer);
    GameData::TimeOffset += int(1000 * days);
    EXPECT_FALSE(port().finishIfDue());
}

TEST_F(Selling, EachRiseInLevelQueuesAPopupThatKnowsItsLevel) {
    GameData::storyCues = {{Cue::level, "3", "a story"}};
    // The second 3 is no rise, so three rounds queue two popups, and the story for level 3 is told
    // once.
    for (int level : {3, 3, 4}) {
        ZubKeys::SetCurrency(ZubKeys::PopKey, float(GameData::AllPopularityLvDic.at(level).CarPopularity));
        SellYard::CurGamePopup();
    }
    ASSERT_EQ(SellYard::m_PopQue.size(), 2u);
    EXPECT_EQ(SellYard::m_PopQue[0].Info, "3");
    EXPECT_EQ(SellYard::m_PopQue[1].Info, "4");
    EXPECT_EQ(Messages::queuedMessages(), std::vector<std::string>{"a story"});
}

TEST_F(Selling, AbsencesFromFiveMinutesAddUpInOnePopup) {
    auto stayAway = [](int64_t seconds) {
        GameData::TimeOffset += int(seconds);
        SellYard::OfflineReward();
    };
    stayAway(hours);
    EXPECT_EQ(GameData::OfflineTime.get(), DateTime{}) << "the player has never left";
    GameData::OfflineTime = GameData::NowTime();
    stayAway(299);
    EXPECT_TRUE(SellYard::m_PopQue.empty());
    stayAway(2 * hours);
    stayAway(300);
    EXPECT_EQ(SellYard::m_PopQue.size(), 1u);
    // The 299 seconds are dropped, not carried over: 7200 + 300 = 7500.
    EXPECT_EQ(Rewards::tSpane, 2 * hours + 300);

    for (int64_t back : {4 * hours, 300 * days}) {
        stayAway(-back);
        // A clock set back and forward again must not pay twice. After 300 days back it goes
        // forward by one day only, and from there the next hour counts again, so the player need
        // not wait out the other 299 days.
        stayAway(std::min(back, 1 * days));
        EXPECT_EQ(Rewards::tSpane, 2 * hours + 300) << "these hours were paid before";
    }
    stayAway(hours);
    EXPECT_EQ(Rewards::tSpane, 3 * hours + 300);
}

TEST_F(Selling, TheLoginRewardIsOfferedOnceALaunchFromLevelTwo) {
    auto isOffered = [] {
        SellYard::m_PopQue.clear();
        SellYard::CheckMixRewardPop();
        return !SellYard::m_PopQue.empty();
    };
    EXPECT_FALSE(isOffered());
    game.reachLevel(2);
    EXPECT_TRUE(isOffered());
    EXPECT_FALSE(isOffered());
    GameData::ComLoginTime = GameData::Today();
    restart();
    // ComLoginTime is today, so there is no offer. This refusal must not use up the launch's one
    // offer, since a day later the same launch makes it.
    EXPECT_FALSE(isOffered());
    GameData::TimeOffset += int(days);
    EXPECT_TRUE(isOffered());
}
