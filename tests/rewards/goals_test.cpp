/*
 * Checks the daily gifts and the goals, first through the functions of Goals with a clock that the
 * test moves, then through the popup in the yard. Claims change the state that the next lines
 * read, so the order of the steps within a test matters.
 */
#include "core/rewards/goals.h"
#include "core/scene_id.h"
#include "framework/game/game_manager.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
std::vector<int> waits() {
    std::vector<int> all;
    // Every negative wait becomes -1, so days already claimed compare equal.
    for (int day = 0; day < Goals::daysAWeek; ++day) all.push_back(std::max(Goals::daysUntil(day), -1));
    return all;
}
}

TEST(Goals, AWeekMovesOnByOneClaimADay) {
    LoadedGame game;
    EXPECT_EQ(waits(), (std::vector{0, 1, 2, 3, 4, 5, 6}));
    for (int day = 0; day < 7; ++day) {
        // Three days pass between claims, yet the next gift is the following one: days advance by
        // claims, not by the calendar.
        game.now = game.now + 3 * days;
        const MixRewardGld* gift = Goals::claimDay();
        EXPECT_EQ(gift, GameData::MixLoginRewardDic.find(day));
        // A second claim on the same day returns null.
        EXPECT_FALSE(Goals::claimDay());
    }
    EXPECT_EQ(waits(), std::vector(7, -1));
    EXPECT_FALSE(Goals::inLaterWeek());

    game.now = game.now + days;
    // The eighth claim takes its gift from the table for later weeks, and its first day counts as
    // claimed.
    EXPECT_EQ(Goals::claimDay(), GameData::MixLoginCycleDic.find(0));
    EXPECT_EQ(waits(), (std::vector{-1, 1, 2, 3, 4, 5, 6}));
    // Setting the clock back must not bring another gift.
    game.now = game.now - 2 * days;
    EXPECT_FALSE(Goals::claimDay());
}

TEST(Goals, AHiddenGoalLightsNoPoint) {
    LoadedGame game;
    GameData::MixOrderFinishNum = Goals::table(Goals::orders).at(0).TargetNum;
    GameData::MixOrderRewardDic.at(0).RewardList = {{"Car", 0, "1035000", 1}};
    GameData::GiveGoldenLandoverState = 0;
    EXPECT_TRUE(Goals::hasClaimable(Goals::orders));
    GameData::GiveGoldenLandoverState = 2;
    EXPECT_FALSE(Goals::hasClaimable(Goals::orders));
}

TEST(Goals, TheYardOffersTheDayAndEachClaimPaysOnce) {
    LaunchedGame game;
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] {
        LoadedGame::reachLevel(2);
        keyStore().setInt("GamePopCurLevelKey", 2);
    });
    ASSERT_TRUE(game.popupOpen("GameMixRewardPopup"));
    // Adds both currencies, so the test holds whichever of them the table pays.
    auto wealth = [] { return ZubKeys::GetCurrency("Gold") + ZubKeys::GetCurrency("Gem"); };
    const float before = wealth();
    // The first tap must succeed; the results of the later ones are ignored, since the keys may be
    // gone by then.
    auto claimWildly = [&] {
        game.play(1);
        ASSERT_TRUE(game.tap("GetBtn"));
        game.world.keys.tap(KeyCode::back);
        for (int round = 0; round < 20; ++round) {
            game.tap("GetBtn");
            game.tap("CollectBtn");
            game.play(0.15);
        }
    };
    claimWildly();
    ASSERT_TRUE(game.tap("Tab_1"));
    claimWildly();

    // The first login gift and the first level goal, one for each tab, however often the keys were
    // tapped.
    int promised = Goals::table(Goals::login).at(0).RewardList[0].AssetAmount +
                   Goals::table(Goals::level).at(0).RewardList[0].AssetAmount;
    EXPECT_EQ(wealth() - before, promised);
    EXPECT_FALSE(GameManager::Instance->RedPoint_Login->shown());
    EXPECT_TRUE(game.tap("CloseBtn"));
    EXPECT_TRUE(game.popupOpen("GameRateUsPopup"));
    EXPECT_EQ(game.faults(), 0);
}
