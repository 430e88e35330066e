/*
 * Feeds counts into Tasks and checks what follows from them: the states of task rows, the change
 * of day, achievements, the start of a lesson and the discount on one car model. Time is moved
 * through GameData::TimeOffset, and each test builds its own LoadedGame, so none relies on the
 * counts of another.
 */
#include "core/message_item.h"
#include "core/tasks/tasks.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

TEST(Tasks, ACountOpensOneRowAtATime) {
    LoadedGame game;
    constexpr auto repairs = GameTaskType::RepairCarCount;
    // A reference to the list itself, so states() reads what Tasks has changed there.
    auto& rows = GameData::AllGameTaskList = {{.Id = 1, .Type = repairs, .NeedCount = 1},
                                              {.Id = 2, .Type = repairs, .NeedCount = 1},
                                              {.Id = 3, .Type = repairs, .NeedCount = 4}};
    auto states = [&] { return std::tuple(rows[0].State().get(), rows[1].State().get(), rows[2].State().get()); };
    EXPECT_FALSE(Tasks::hasTaskToClaim());
    Tasks::UpdateDailyTaskAc(repairs);
    // The second row also needs just 1, yet one count finishes one row. The next count finishes
    // it, and the third leaves the last row running, as 3 is less than 4.
    EXPECT_EQ(states(), std::tuple(1, 0, 0));
    EXPECT_TRUE(Tasks::isOpenForClaim(rows[1]));
    Tasks::UpdateDailyTaskAc(repairs);
    Tasks::UpdateDailyTaskAc(repairs);
    EXPECT_EQ(states(), std::tuple(1, 1, 0));
    rows[0].State() = rows[1].State() = Tasks::claimed;
    EXPECT_FALSE(Tasks::hasTaskToClaim());
    EXPECT_EQ(keyStore().getInt("DailyTaskKey_RepairCarCount", 0), 3);
}

TEST(Tasks, OnlyALaterDayResetsTasksAndQuotas) {
    LoadedGame game;
    constexpr auto collections = GameTaskType::ClickEarningCount;
    auto countOnDay = [](int day) {
        GameData::TimeOffset = int(day * days);
        Tasks::UpdateDailyTaskAc(collections);
        return Tasks::GetDailyTaskCount(collections);
    };
    EXPECT_EQ(countOnDay(0), 1);
    // The pairs refer to the saved numbers, so setting left below changes the quotas themselves.
    const std::pair<const Saved<int>&, int> videos[] = {{GameData::NowSellRVCount, GameData::AllSellRVCount},
                                                        {GameData::NowEcdRVCount, GameData::AllEcdRVCount},
                                                        {GameData::NowGetMoneyCount, GameData::AllGetMoneyCount},
                                                        {GameData::NowGetDriveOilCount, GameData::AllGetDriveOilCount}};
    for (auto& [left, aDay] : videos) left = 0;
    GameData::AllGameTaskList[0].State() = Tasks::DailyTaskGroupState = Tasks::finished;
    // Going back a day resets nothing, nor does returning to day 0; otherwise turning the clock to
    // and fro would refill the quotas. Two logins are counted in the end, for day 0 and day 1.
    EXPECT_EQ(countOnDay(-1), 2);
    EXPECT_EQ(countOnDay(0), 3);
    for (auto& [left, aDay] : videos) EXPECT_EQ(left, 0);

    EXPECT_EQ(countOnDay(1), 1);
    for (auto& [left, aDay] : videos) EXPECT_EQ(left, aDay);
    EXPECT_EQ(GameData::AllGameTaskList[0].State(), Tasks::running);
    EXPECT_EQ(Tasks::DailyTaskGroupState, Tasks::running);
    EXPECT_EQ(Tasks::GetAchievementNum(GameAchievementType::LoginRewardCount), 2);
}

TEST(Tasks, AFortuneDoesNotOverflowItsAchievement) {
    LoadedGame game;
    // 1e12 is far above the largest int, and converting such a float directly is undefined in C++,
    // so the value has to be capped first.
    ZubKeys::SetCurrency(ZubKeys::GetAllEarnCurrencyKey("Gold"), 1e12f);
    EXPECT_EQ(Tasks::GetAchievementNum(GameAchievementType::CollectCoinCount), std::numeric_limits<int>::max());
}

TEST(Tasks, TheSecondSaleStartsTheLessonUntilItWasSeen) {
    for (bool seen : {false, true}) {
        LoadedGame game;
        if (seen) keyStore().setInt("FtueTaskKey", 1);
        Living listener;
        std::vector<int> startedAt;
        // Noting the count inside the callback shows that the second sale is already counted when
        // the lesson starts.
        Tasks::startFtueAc.add(&listener,
                               [&] { startedAt.push_back(Tasks::GetDailyTaskCount(GameTaskType::SellCarCount)); });
        for (int sale = 0; sale < 4; ++sale) Tasks::UpdateDailyTaskAc(GameTaskType::SellCarCount);
        EXPECT_EQ(startedAt, seen ? std::vector<int>{} : std::vector{2});
    }
}

TEST(Tasks, ADiscountHoldsForThreeCarsAndACompleteOrderNeverRunsOut) {
    LoadedGame game;
    CarSale& sale = Tasks::CarSaleTask;
    MessageItem offer;
    offer.CarType = "1003000";
    offer.RewardDic = {{"Gold", 900}};
    EXPECT_FALSE(sale.hasRunOut());
    Tasks::SetSaletTask(offer);
    EXPECT_EQ(sale.RewardPrice, 900);
    EXPECT_FALSE(sale.appliesTo("1001000"));
    GameData::TimeOffset = 599;
    EXPECT_FALSE(sale.hasRunOut());
    GameData::TimeOffset = 600;
    sale.NowBuyCount = 2;
    EXPECT_TRUE(sale.hasRunOut());
    EXPECT_TRUE(sale.appliesTo("1003000")) << "until the yard ends it";
    sale.NowBuyCount = 3;
    EXPECT_FALSE(sale.appliesTo("1003000"));
    EXPECT_FALSE(sale.hasRunOut());

    GameData::TimeOffset = 30 * days;  // with the device's clock ahead
    // A new offer has to clear NowBuyCount: were it still 3, hasRunOut() would stay false at the
    // end. Once the clock is put right, the offer's start lies 30 days ahead, and it must still
    // run out after 600 seconds.
    Tasks::SetSaletTask(offer);
    GameData::TimeOffset = 0;
    EXPECT_FALSE(sale.hasRunOut());
    GameData::TimeOffset = 600;
    EXPECT_TRUE(sale.hasRunOut());

    Tasks::SetSaletTask(offer);
    sale.CarType = "of an older version";
    // No time has passed since the offer was set; an unknown model alone ends it.
    EXPECT_TRUE(sale.hasRunOut());
}
