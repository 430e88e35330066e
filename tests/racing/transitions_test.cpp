// What only a film shows: the moments between two screens, picture by picture.
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "engine/test/play_script.h"
#include "framework/popups/dialog_manager.h"
#include "racing/lobby/lobby.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
/// The share that comes through all that darkens the whole screen.
float lightOfTrack() {
    float light = 1;
    for (Widget* widget : Widget::all())
        if (widget->node().active() && (widget->look == "dark" || widget->look == "race.veil"))
            light *= 1 - 0.7f * ui::poseOf(*widget).tint.a;
    return light;
}

class LobbyOpens : public testing::Test {
protected:
    /// With a level that has just been reached.
    void SetUp() override {
        LoadedGame::reachLevel(4);
        LoadedGame::ownCar("1017000", 5);
        GameData::Ftue_CarRace = Races::lessonOver;
        Saved<int>{"LevelId"} = 2;
        GameData::NewUnlockLevel = 1;
        lobby = ZubDialogManager::CreatePopup<GameDriveCarSelectPopup>(Races::lobby);
    }
    LoadedGame game;
    Ref<GameDriveCarSelectPopup> lobby;
};
}

TEST(RaceTransitions, TheTrackStaysDarkFromTheNewStarsToTheWayOut) {
    LaunchedGame game;
    game.launch(SceneId::CarRace, LaunchedGame::tutorialOver, [] {
        Races::orderPlainRace(LoadedGame::newCar("1022000", 5));
        GameData::RaceLap = 1;
    });
    ASSERT_EQ(playScript(game, "drive good \n wait reachable DoubleBtn"), "");
    float brightest = 0;
    auto darkUntil = [&](const std::string& next) {
        return game.playUntil([&] {
            brightest = std::max(brightest, lightOfTrack());
            return playScript(game, "expect " + next).empty();
        });
    };
    game.tap("DoubleBtn");
    EXPECT_TRUE(darkUntil("reachable ContinueBtn"));
    game.tap("ContinueBtn");
    EXPECT_TRUE(darkUntil("not playing"));
    EXPECT_LT(brightest, 0.5f);
}

TEST_F(LobbyOpens, NoBareMapShowsWhileARaceIsPicked) {
    game.play(4);
    ASSERT_TRUE(game.tap("GameDriveCarLevelItem_2"));
    for (int frame = 0; frame < 30; ++frame, game.frames())
        ASSERT_TRUE(std::ranges::any_of(Widget::all(), [](Widget* widget) {
            return widget->look == "race.sheet" && widget->node().active() && ui::poseOf(*widget).tint.a == 1;
        })) << frame;
    EXPECT_FALSE(lobby->BannerGo->shown());
}

TEST_F(LobbyOpens, ANewRoadGetsItsLinesAfterItsAsphalt) {
    bool linesOnGrass = false, rolledOut = false;
    EXPECT_TRUE(game.playUntil([&] {
        for (auto& level : lobby->AllLevelListItems)
            for (Node* piece : level->UnlockLine->children()) {
                bool unfinished = Widget::of(*piece)->fill < 1 && piece->active();
                rolledOut |= unfinished;
                linesOnGrass |= unfinished && piece->child(0)->shown();
            }
        return GameData::NewUnlockLevel == 0;
    }));
    EXPECT_TRUE(rolledOut);
    EXPECT_FALSE(linesOnGrass);
    game.play(1);
    EXPECT_TRUE(lobby->AllLevelListItems[2]->UnlockLine->child(1)->child(5)->active());
}
