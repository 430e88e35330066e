/*
 * Plays the start of the engine through its dashboard popup: hold the button, watch the needle,
 * let go in the green. openDashboard brings a game to that popup, and lamps turns the row of lamps
 * into a short string that can be compared. A miss locks the touches while the needle falls back,
 * and the tests check that they return afterwards, even when the back key cuts in.
 */
#include "operations/ignition.h"
#include "support/repair_game.h"
#include <gtest/gtest.h>

namespace {
// The checks are EXPECT because gtest's ASSERT macros work only in functions that return nothing.
Ref<MiniGameEngineStartPopup> openDashboard(RepairGame& game) {
    EXPECT_EQ(game.run("repair 1001000 Ignition \n wait popup MiniGameEngineStartPopup"), "");
    return game.tool<ComOpeBaseIgnition>()->EnginePop;
}

std::string lamps(MiniGameEngineStartPopup& dashboard) {
    std::string states;
    // The letter after the last underscore of the picture's name is the state of the lamp, so the
    // result has one letter for each image, in the order they are found.
    for (auto& lamp : dashboard.CheckItemRoot->findAll<Image>()) states += lamp->sprite[lamp->sprite.rfind('_') + 1];
    return states;
}
}

TEST(Ignition, TheHandLeavesTheHintFree) {
    RepairGame game;
    auto dashboard = openDashboard(game);
    game.play(3.5);
    ASSERT_TRUE(game.sees("while the needle is in the green"));
    auto texts = dashboard->node().findAll<Text>();
    auto hint = std::ranges::find_if(texts, [](auto& each) { return each->text == "ui_hint_start_how"; });
    EXPECT_GT(ui::placeOf(&(*hint)->node()).y, ui::placeOf(dashboard->HandTip->Finger).y + 100);
}

TEST(Ignition, OnlyLettingGoInTheGreenStartsTheEngine) {
    RepairGame game;
    auto dashboard = openDashboard(game);
    ASSERT_EQ(game.run("hold BtnEngineStart for 1 \n expect sound _Sounds/Engine1 \n wait 1"), "");
    // Let go too early, the needle must be back exactly at the lower end before the next try.
    EXPECT_EQ(dashboard->CurEulrZ, dashboard->PointEulrZ.x);

    ASSERT_TRUE(game.press("BtnEngineStart"));
    ASSERT_TRUE(game.playUntil([&] { return game.sees("Once more"); }));
    EXPECT_FALSE(ui::takesTouches());
    // The finger is still down from the miss, and the falling needle crosses the green once more.
    // Letting go at this moment must not count as a hit.
    ASSERT_TRUE(game.playUntil([&] { return dashboard->needleInGreen(); }));
    game.release();
    game.play(1);
    EXPECT_FALSE(dashboard->Success) << "the needle only fell through the green";
    EXPECT_TRUE(ui::takesTouches());

    ASSERT_EQ(game.run("hold BtnEngineStart for 2.2 \n wait text \"It runs!\""), "");
    EXPECT_TRUE(GameData::CurCar->IsClear());
}

TEST(Ignition, TheBackKeyDuringAMissFinishesAndGivesTheTouchesBack) {
    // Back is pressed while the miss still locks the touches, so the last tap gets through only if
    // the lock was lifted.
    RepairGame game;
    openDashboard(game);
    EXPECT_EQ(
        game.run("press BtnEngineStart \n wait text \"Once more\" \n back \n release \n tap EndRepairBtn within 30"),
        "");
}

TEST(Ignition, TheLampsOfTheCarsOwnWorkWarnAndTurnGoodInOrder) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 AntiFreeze GlassWater Ignition"), "");
    // The two jobs are marked as done by hand, which leaves Ignition as the next one without
    // playing them.
    for (int done : {0, 1}) GameData::CurCar->AllOpeList[done]->IsFinished = true;
    ASSERT_EQ(game.run("wait popup MiniGameEngineStartPopup"), "");
    auto dashboard = game.tool<ComOpeBaseIgnition>()->EnginePop;
    EXPECT_EQ(lamps(*dashboard), "nwnnnw");
    // A short hold turns the second lamp from w to g while the sixth is still at w, which shows
    // that they change one after the other.
    ASSERT_EQ(game.run("hold BtnEngineStart for 0.45 \n wait 0.3"), "");
    EXPECT_EQ(lamps(*dashboard), "ngnnnw");
}

TEST(Ignition, TheModesWithoutTimingEndByThemselves) {
    for (std::string mode : {"IsCheck", "m_AutoFinish"}) {
        LoadedGame game;
        auto dashboard = createTemplate("_Popup/MiniGameEngineStartPopup", nullptr, {{mode, "true"}});
        game.play(0.7);
        // With IsCheck the button must refuse the press, with m_AutoFinish it must take it. Either
        // way the popup goes by itself, which empties the reference.
        EXPECT_EQ(game.press("BtnEngineStart"), mode == "m_AutoFinish");
        EXPECT_TRUE(game.playUntil([&] { return !dashboard; }, 1.5)) << mode;
    }
}
