/*
 * Opens the reward popups with long sums, various prizes and different levels, and checks that
 * nothing on them is flawed and that their words are right. Most tests hand flawsOf a function
 * that builds the popup, or just its path, and expect an empty text back. Others build a game
 * themselves and read the popup's texts or positions. State that a popup shows, such as level, tab
 * or absence, is set before it opens.
 */
#include "core/market/market_levels.h"
#include "core/rewards/rewards.h"
#include "core/tables/car_tables.h"
#include "core/tables/market_tables.h"
#include "framework/currency/payment.h"
#include "rewards/card_use_popup.h"
#include "rewards/goals/goals_popup.h"
#include "rewards/level_up_popup.h"
#include "rewards/reward_popups.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

namespace {
// One line for each kind of prize, with a seven-digit sum as the widest number.
const RewardData lines[] = {{"Gold", 0, "", 1234567},          {"CardBroken", 0, "", 12},
                            {"Card5StarCar", 0, "1012000", 1}, {"RefitKey", 0, "60004", 1},
                            {"Car", 100, "1004000", 1},        {"CarUnlockKey", -1, "1021000", 1}};
const Languages longAndShort = {"de", "ru", "zh"};
}

TEST(RewardScreens, PrizesAndPreviewsFit) {
    MixRewardGld goal{.Type = 3, .TargetNum = 400};
    for (const RewardData& line : lines) {
        // Both functions refer to the line and the goal of this round, so they must be used before
        // the round ends.
        auto prize = [&](LoadedGame&) { return Ref<Node>(&GameMixGetRewardPopup::Create(line, goal)->node()); };
        auto preview = [&](LoadedGame&) { return Ref<Node>(&GameMixShowRewardPopup::Create(goal, line)->node()); };
        EXPECT_EQ(flawsOf(prize, longAndShort), "") << line.AssetType;
        EXPECT_EQ(flawsOf(preview, longAndShort), "") << line.AssetType;
    }
}

TEST(RewardScreens, ACarThatTheMarketBeginsToSellIsNotYoursYet) {
    for (bool isSold : {false, true}) {
        LoadedGame game;
        // Read from the table, so the test follows if the market starts to sell the car at another
        // level. One level below that, the tip names the level; from it on, the tip sends the
        // player to the market.
        int soldFrom = GameData::CurCarTypeGldDic.at("1021000").CurGroupID;
        game.reachLevel(isSold ? soldFrom : soldFrom - 1);
        auto popup = GameMixGetRewardPopup::Create({"CarUnlockKey", -1, "1021000", 1});
        game.frames(2);
        EXPECT_EQ(popup->CarNameText->words(), "UNLOCKED!");
        EXPECT_EQ(popup->CollectBtn->findBelow<Text>()->words(), "OK");
        EXPECT_EQ(popup->CarTipText->words(), isSold ? "You can buy it at the market now."
                                                     : formatText("The market sells it from level {0}.", soldFrom));
    }
}

TEST(RewardScreens, SmallPopupsFit) {
    EXPECT_EQ(
        flawsOf([](LoadedGame&) { return Ref<Node>(&GameMixCardUsePopup::Create("CardBroken", 123456)->node()); }), "");
    // A short sum and one of nine digits, as the two ends of what the text has to hold.
    for (double price : {900., 8.88888e8})
        EXPECT_EQ(flawsOf([price](LoadedGame&) { return offerShortfall(0, price); }), "");
    EXPECT_EQ(flawsOf([](LoadedGame&) { return offerTopUp("DriveOil", 5); }), "");
    EXPECT_EQ(flawsOf([](LoadedGame&) { return tellDeficit("Gem"); }), "");
    EXPECT_EQ(flawsOf("_Popup/GameDailyReWardPopup"), "");
    EXPECT_EQ(flawsOf("_Popup/GameLevelUpgradeTipsPopup"), "");
    EXPECT_EQ(flawsOf([](LoadedGame& game) {
                  game.reachLevel(15);
                  // The popup is opened directly and not through the yard, so the absence has to
                  // be put in by hand.
                  Rewards::tSpane = 2 * hours;
                  return openPopup("_Popup/GameOfflinePopup");
              }),
              "");
}

TEST(RewardScreens, LevelUpsFit) {
    for (int level : {3, 4, 5, 12, 13})
        EXPECT_EQ(flawsOf([level](LoadedGame& game) {
                      game.reachLevel(level);
                      auto popup = openPopup("_Popup/GameCurLevelUpgradePopup");
                      // Lets the popup finish its entrance, so that the final picture is checked.
                      game.play(6);
                      return popup;
                  }),
                  "")
            << level;
}

TEST(RewardScreens, DaysAndGoalsFit) {
    // The first tab comes twice: with 2 days claimed it stands in the first week, with 13 at the
    // last day of the second, since 7 + 6 = 13.
    for (auto [tab, claimedDays] : {std::pair{0, 2}, {0, 13}, {1, 0}, {2, 0}, {3, 0}})
        EXPECT_EQ(flawsOf(
                      [=](LoadedGame& game) {
                          game.reachLevel(4);
                          GameData::LoginDay = claimedDays;
                          // Chooses the tab that the popup opens with, so it must be set first.
                          Rewards::ForceOpenTab = tab;
                          return openPopup("_Popup/GameMixRewardPopup");
                      },
                      longAndShort),
                  "")
            << "tab " << tab;
}

TEST(RewardScreens, StreaksWaitBeyondTheEdgesOfAnyWindow) {
    // An upright window, a nearly square one and a wide one.
    for (vec2 pixels : {vec2(768, 1366), vec2(800, 600), vec2(1920, 1080)}) {
        LoadedGame game;
        ui::setScreen(pixels);
        auto streaks = createTemplate("_Reward/Streaks", nullptr, {{"look", "streak"}});
        game.frames();
        for (Node* streak : streaks->children()) {
            // Positions count from the middle, so this is the edge nearest to it. On a screen 800
            // wide, a streak 100 wide must have its centre at least 450 from the middle to be out
            // of sight.
            float inner = std::abs(streak->position.x) - Widget::of(*streak)->extent.x / 2;
            EXPECT_GE(inner, ui::screen().size.x / 2);
        }
    }
}

TEST(RewardScreens, ANewLevelSaysOfEachCarHowToGetIt) {
    struct Case {
        const char *car, *tag;
        bool isUnlocked = false;
    };
    // Two cars come twice: once unlocked, the same car must change from its own hint to being for
    // sale. The kings keep their tag.
    for (auto [car, tag, isUnlocked] : {Case{"1033000", "ui_level_for_sale"},
                                        {"1002000", "ui_level_to_unlock"},  // by a video
                                        {"1030000", "ui_level_to_unlock"},  // with coins
                                        {"1030000", "ui_level_for_sale", true},
                                        {"1022000", "ui_level_race_prize"},
                                        {"1022000", "ui_level_for_sale", true},
                                        {"1036000", "ui_tag_king"},
                                        {"1042000", "ui_tag_king"}}) {
        LoadedGame game;
        const CurGLD& market = GameData::CurCarTypeGldDic.at(car);
        // Set before the popup opens, since the tag depends on it.
        MarketLevels::SetUnLock(market.LockOrder, isUnlocked);
        // The level at which the table introduces the car, so that the popup lists it.
        game.reachLevel(market.CurGroupID);
        auto popup = openPopup("_Popup/GameCurLevelUpgradePopup")->find<GameCurLevelUpgradePopup>();
        game.play(6);
        // Compares the key of the text and not its words, so the language does not matter.
        EXPECT_EQ(popup->RewardItemList.at(market.CurID)->TagText->text, tag) << car;
    }
}
