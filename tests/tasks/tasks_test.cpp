/*
 * Checks daily tasks, achievements, the task lesson and the wanted car against the tables that the
 * game loads. Tests of plain rules call the functions directly on a LoadedGame, while those that
 * claim through the popup or wait for the lesson launch the whole game. Progress is set first and
 * the popup opened afterwards; the outcome is read from row states, row order and the change in
 * currency.
 */
#include "core/market/market_levels.h"
#include "core/money.h"
#include "core/scene_id.h"
#include "core/tables/progress_tables.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "framework/guide/guide_turn.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include "tasks/task_lists.h"
#include "tasks/task_popup.h"
#include "tasks/wanted_car.h"
#include <gtest/gtest.h>

namespace {
template<class Row> std::vector<int> idsOf(const std::vector<const Row*>& rows) {
    std::vector<int> ids;
    for (const Row* row : rows) ids.push_back(row->Id);
    return ids;
}

void reachAllTasks() {
    Tasks::UpdateDailyTaskTimeAc();
    // Marked before the counts rise. The TaskLesson test leaves this mark alone, and there two
    // sales bring up the hand popup.
    Tasks::lessonShown = 1;
    for (auto& task : GameData::AllGameTaskList) Tasks::SetDailyTaskNum(task.Type, task.NeedCount);
}
}

TEST(TaskLists, WhatCanBeClaimedComesFirstAndWhatIsDoneLast) {
    LoadedGame game;
    int states[] = {Tasks::finished, Tasks::claimable, Tasks::claimed, Tasks::running, Tasks::claimable};
    // The ids must run from 1 to 5 to stay inside the array. Tasks 2 and 5 become claimable, 4
    // runs, 3 is claimed and 1 is finished; of two equals the higher id is expected first.
    for (auto& task : GameData::AllGameTaskList) task.State() = states[task.Id - 1];
    EXPECT_EQ(idsOf(TaskLists::tasksInOrder()), (std::vector{5, 2, 4, 3, 1}));

    using enum GameAchievementType;
    auto& rows = GameData::AllGameAchievementGLDList;
    rows.clear();
    // The row is built before the list grows, so ids and needs both run from 1 to 6.
    for (auto type : {OpenBoxCount, OpenBoxCount, OpenBoxCount, OpenBoxCount, BuyCarCount, BuyCarCount})
        rows.push_back({.Id = int(rows.size()) + 1, .Type = type, .NeedCount = int(rows.size()) + 1});
    Tasks::SetAchievementNum(OpenBoxCount, 2);
    rows[0].State() = Tasks::claimed;
    // With two boxes opened, row 2 is claimable and the claimed row 1 goes last. Between them the
    // running rows of the two kinds take turns: 5, 3, 6, 4.
    EXPECT_EQ(idsOf(TaskLists::achievementsInOrder()), (std::vector{2, 5, 3, 6, 4, 1}));
    // Rows 1 and 2 need no more than two boxes; that row 1 has been claimed does not take it out
    // of the count.
    EXPECT_EQ(TaskLists::achievementsReached(), 2);
}

TEST(TaskLists, ASaleTaskClaimedInTheLessonStaysClaimedWhenItsNeedRises) {
    LoadedGame game;
    GameTaskGLD& sales = GameData::AllGameTaskList[1];
    reachAllTasks();
    sales.NeedCount = 5;
    sales.State() = Tasks::claimed;
    // Only the old, lower need was counted, yet a claimed row shows the full 5. Once it is merely
    // claimable the real count shows again, and the repair sets it back to running.
    EXPECT_EQ(TaskLists::progressOf(sales), 5);
    sales.State() = Tasks::claimable;
    TaskLists::repairState(sales.State(), TaskLists::progressOf(sales), sales.NeedCount);
    EXPECT_EQ(sales.State(), Tasks::running);
}

TEST(TaskPopup, TheBonusPaysByLevelAndIsDoubledOnlyOnce) {
    // Two ways to the same sum: doubled at once, or taken plain and doubled afterwards. The second
    // must add only what is missing, so both end at 70000 gold.
    for (std::string keys : {"tap groupItem/Btnx2Rv", "tap groupItem/GetBtn \n wait 0.6 \n tap groupItem/BtnRv"}) {
        LaunchedGame game;
        game.launch(SceneId::CarsSell, game.tutorialOver, [] { LoadedGame::reachLevel(7); });
        reachAllTasks();
        float gold = ZubKeys::GetCurrency("Gold"), gems = ZubKeys::GetCurrency("Gem");
        openPopup("_Popup/GameTaskSystemPopup");
        ASSERT_EQ(playScript(game, keys + "\n expect shown groupItem/FinishBtn"), "");
        EXPECT_EQ(ZubKeys::GetCurrency("Gold") - gold, 70000);
        EXPECT_EQ(ZubKeys::GetCurrency("Gem") - gems, 10);
    }
}

TEST(TaskPopup, TheBonusGrowsWithTheLevelThatATaskBrings) {
    LaunchedGame game;
    game.launch(SceneId::CarsSell, game.tutorialOver, [] {
        // Starts 20 short of level 2, so that claiming the first task crosses the border while the
        // popup is open. The bonus on show must then rise from 5K to 10K, and the higher one is
        // paid.
        ZubKeys::SetCurrency("Popularity", float(GameData::AllPopularityLvDic.at(2).CarPopularity - 20));
    });
    reachAllTasks();
    openPopup("_Popup/GameTaskSystemPopup");
    EXPECT_EQ(
        playScript(game, "wait text RewardNumTxt \"+5K\" \n tap Task_1/GetBtn \n wait text RewardNumTxt \"+10K\""), "");
    float gold = ZubKeys::GetCurrency("Gold");
    EXPECT_EQ(playScript(game, "tap groupItem/GetBtn"), "");
    EXPECT_EQ(ZubKeys::GetCurrency("Gold") - gold, 10000);
}

TEST(TaskPopup, YesterdaysRowsPayOnceAndLeaveTodaysToBeEarned) {
    LaunchedGame game;
    game.launch();
    reachAllTasks();
    // The rows were earned the day before and are claimed only now. The old bonus still pays, but
    // neither it nor Task_5 may be on offer again until today's counts are reached.
    game.now = game.now + days;
    float gems = ZubKeys::GetCurrency("Gem");
    ASSERT_EQ(
        playScript(game, "tap TaskBtn \n tap groupItem/GetBtn \n wait 0.6 \n tap groupItem/BtnRv \n tap Task_5/GetBtn"),
        "");
    EXPECT_EQ(playScript(game, "expect shown groupItem/FinishBtn and gone Task_5/GetBtn"), "");
    EXPECT_EQ(ZubKeys::GetCurrency("Gem") - gems, 10);

    ASSERT_EQ(playScript(game, "back \n wait gone GameTaskSystemPopup"), "");
    reachAllTasks();
    EXPECT_EQ(playScript(game, "tap TaskBtn \n wait shown groupItem/GetBtn and shown Task_5/GetBtn"), "");
}

TEST(TaskPopup, AClaimThatEarnsAnotherAchievementBringsItToTheTop) {
    LaunchedGame game;
    game.launch();
    auto countFor = [](int id) {
        return std::ranges::find(GameData::AllGameAchievementGLDList, id, &GameAchievementGLD::Id)->NeedCount;
    };
    // One gem short of achievement 301, so the gems paid for 501 complete it. The claim thus
    // changes two rows: 301 rises to the top and 501 sinks to the end.
    Money::book("Gem", countFor(301) - 1);
    Tasks::SetAchievementNum(GameAchievementType::OpenBoxCount, countFor(501));
    ASSERT_EQ(playScript(game, "tap TaskBtn \n tap Tab_1 \n tap Achievement_501/GetBtn \n wait 1"), "");
    auto items = world().root().findAll<GameAchievementItem>();
    EXPECT_EQ(items.front()->SelfGld->Id, 301);
    EXPECT_EQ(items.back()->SelfGld->Id, 501);
    EXPECT_EQ(playScript(game, "expect reachable Achievement_301/GetBtn and shown AchiTaskPoint"), "");
}

TEST(TaskPopup, ARowIsLeftAloneWhoseListIsBuiltAnewAsItMoves) {
    // The claimed row starts to move some frames after the tap. Trying neighbouring frame counts
    // lets the rebuild fall just before, at and after that moment.
    for (int framesUntilItMoves : {21, 22, 23, 24}) {
        LaunchedGame game;
        game.launch();
        Tasks::SetAchievementNum(GameAchievementType::OpenBoxCount, 1);
        ASSERT_EQ(playScript(game, "tap TaskBtn \n tap Tab_1 \n wait 1"), "");
        auto popup = world().root().findAll<GameTaskSystemPopup>().front();
        world().root().findAll<GameAchievementItem>().front()->ClickBtn("GetBtn");
        game.frames(framesUntilItMoves);
        popup->SelectTab(GameTaskSystemPopup::tasksTab);
        // Going to the other tab and back builds the list anew; the frame after it would show a
        // fault if the move still held on to the old row.
        popup->SelectTab(GameTaskSystemPopup::achievementsTab);
        game.frames();
        EXPECT_EQ(game.faults(), 0) << framesUntilItMoves;
    }
}

TEST(TaskLesson, WaitsForOtherGuidesAndPaysNoTaskTwice) {
    for (bool claimedMeanwhile : {false, true}) {
        LaunchedGame game;
        game.launch();
        {
            // Holds the guides' turn until the end of this block, so the lesson that the two sales
            // call for has to wait. If the task is claimed in that time, no lesson may follow and
            // the turn stays free.
            GuideTurn anotherGuide;
            for (int sale = 0; sale < 2; ++sale) Tasks::UpdateDailyTaskAc(GameTaskType::SellCarCount);
            game.play(2);
            EXPECT_FALSE(ZubDialogManager::hasPopup());
            if (claimedMeanwhile) GameData::AllGameTaskList[1].State() = Tasks::claimed;
        }
        game.play(2);
        EXPECT_EQ(game.popupOpen("GameFtueHandPopup"), !claimedMeanwhile);
        EXPECT_EQ(GuideTurn::isFree(), claimedMeanwhile);
    }
}

TEST(WantedCar, OnlyTheCarThatIsAskedForCountsAndTheRestRunsOnTheDevicesClock) {
    LoadedGame game;
    auto& rows = GameData::AllGameCoinCarTaskGLDList;
    WantedCar::beginWithFirst();
    // At the starting level there is no wanted car yet, so even the right type changes nothing.
    WantedCar::UpdateCoinCarState(rows[0].CarType);
    EXPECT_FALSE(WantedCar::isOnOffer());
    game.reachLevel(2);
    WantedCar::beginWithFirst();
    WantedCar::UpdateCoinCarState(rows[1].CarType);
    EXPECT_FALSE(WantedCar::FinshedCoinCarTask());
    WantedCar::UpdateCoinCarState(rows[0].CarType);
    EXPECT_TRUE(WantedCar::FinshedCoinCarTask());

    // A day added to the game's time offset must not end the rest; only the device's clock, moved
    // on by 16 minutes, does.
    GameData::TimeOffset = int(days);
    EXPECT_FALSE(WantedCar::moveOnIfRested());
    game.now = game.now + 16 * minutes;
    EXPECT_TRUE(WantedCar::moveOnIfRested());
    EXPECT_EQ(*WantedCar::GameCoinCarTask, &rows[1]);
    EXPECT_EQ(rows[1].State(), WantedCar::open);
}

TEST(WantedCar, WhoeverHasBoughtTheCarIsPaidFirstAlsoAfterTheListHasChanged) {
    LoadedGame game;
    game.reachLevel(15);
    auto& rows = GameData::AllGameCoinCarTaskGLDList;
    // A car already bought goes before the open rows ahead of it in the list, so its reward is not
    // lost.
    rows[3].State() = WantedCar::bought;
    WantedCar::moveOnIfRested();
    EXPECT_EQ(*WantedCar::GameCoinCarTask, &rows[3]);
    EXPECT_TRUE(WantedCar::FinshedCoinCarTask());
}

TEST(WantedCar, IsOnlyACarThatTheMarketSellsByNow) {
    LoadedGame game;
    game.reachLevel(2);
    // With each car reached at level 2 claimed, nothing is left to ask for until level 3 brings
    // another to the market.
    for (auto& row : GameData::AllGameCoinCarTaskGLDList)
        if (MarketLevels::isReached(row.CarType)) row.State() = WantedCar::claimed;
    WantedCar::moveOnIfRested();
    EXPECT_FALSE(WantedCar::isOnOffer());
    game.reachLevel(3);
    WantedCar::moveOnIfRested();
    EXPECT_TRUE(WantedCar::isOnOffer());
}

TEST(TaskPopup, HasRoomForItsWords) {
    for (int tab : {0, 1})
        EXPECT_EQ(flawsOf(
                      [tab](LoadedGame& game) {
                          // Puts the buying task back to zero and claims the third row, so that
                          // rows in different states are measured together, in all languages.
                          reachAllTasks();
                          Tasks::SetDailyTaskNum(GameTaskType::BuyCarCount, 0);
                          GameData::AllGameTaskList[2].State() = Tasks::claimed;
                          auto popup = create<GameTaskSystemPopup>("_Popup/GameTaskSystemPopup");
                          game.frames(2);
                          popup->SelectTab(tab);
                          return Ref<Node>(&popup->node());
                      },
                      allLanguages),
                  "");
    EXPECT_EQ(flawsOf([](LoadedGame& game) {
                  game.reachLevel(2);
                  WantedCar::beginWithFirst();
                  WantedCar::UpdateCoinCarState(GameData::AllGameCoinCarTaskGLDList[0].CarType);
                  return createTemplate("_Popup/GameCoinCarTaskPopup");
              }),
              "");
}
