// What only a film shows: the moments between two screens, picture by picture.
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "engine/test/play_script.h"
#include "framework/popups/dialog_manager.h"
#include "racing/lobby/lobby.h"
#include "racing/screens/reward_popup.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
/// The share that comes through all that darkens the whole screen.
float lightOfTrack() {
    // Layers multiply: one opaque dark widget leaves 0.3, two leave 0.3 * 0.3 = 0.09, and one at
    // half alpha leaves 0.65.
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
    // Declared before the lobby, so that the reference to the popup goes first when the fixture is
    // destroyed.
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
    // Looks at the light in each check before asking whether the next step has come, so the last
    // picture counts too. Both waits share one maximum.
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
    // With a single dark layer this asks for an alpha above 5/7 in each picture, as 1 - 0.7 * 5/7
    // is 0.5.
    EXPECT_LT(brightest, 0.5f);
}

TEST_F(LobbyOpens, NoBareMapShowsWhileARaceIsPicked) {
    game.play(4);
    ASSERT_TRUE(game.tap("GameDriveCarLevelItem_2"));
    // The check comes before the step, so frame 0 is what the tap itself left behind.
    for (int frame = 0; frame < 30; ++frame, game.frames())
        ASSERT_TRUE(std::ranges::any_of(Widget::all(), [](Widget* widget) {
            return widget->look == "race.sheet" && widget->node().active() && ui::poseOf(*widget).tint.a == 1;
        })) << frame;
    EXPECT_FALSE(lobby->BannerGo->shown());
}

TEST_F(LobbyOpens, ANewRoadGetsItsLinesAfterItsAsphalt) {
    // Without rolledOut the test would pass even if no road had been seen part way.
    bool linesOnGrass = false, rolledOut = false;
    EXPECT_TRUE(game.playUntil([&] {
        for (auto& level : lobby->AllLevelListItems)
            for (Node* piece : level->UnlockLine->children()) {
                bool unfinished = Widget::of(*piece)->fill < 1 && piece->active();
                rolledOut |= unfinished;
                // The first child must stay hidden while the piece it belongs to is active and not
                // yet filled.
                linesOnGrass |= unfinished && piece->child(0)->shown();
            }
        return GameData::NewUnlockLevel == 0;
    }));
    EXPECT_TRUE(rolledOut);
    EXPECT_FALSE(linesOnGrass);
    game.play(1);
    EXPECT_TRUE(lobby->AllLevelListItems[2]->UnlockLine->child(1)->child(5)->active());
}

TEST_F(LobbyOpens, ALookAtTheOtherPageLeavesNoNewLevelLocked) {
    // The times add up, since the lobby is not opened anew: the second switch comes 1.3 after the
    // first one.
    for (double moment : {0.4, 1.3}) {  // of the first level's unlocking, and of the second's
        game.play(moment);
        ASSERT_TRUE(game.tap("MessageToggle") && game.tap("CompetitionToggle"));
    }
    game.play(2);
    EXPECT_EQ(GameData::NewUnlockLevel, 0);
    for (auto& level : lobby->AllLevelListItems) {
        EXPECT_EQ(level->m_State, Ladder::stateOf(*level->m_RaceLevel, 2)) << level->m_RaceLevel->LevelId;
        // An interrupted unlocking must not leave an item enlarged or shrunk.
        EXPECT_EQ(level->node().scale.x, 1);
    }
}

TEST_F(LobbyOpens, ManyRacersComeAFewAFrameAndTheChosenOneStaysSo) {
    // The loop fills up to 31, whatever SetUp has put there already.
    constexpr size_t owned = 31;
    while (GameData::SaveData->AllCarDic.size() < owned) LoadedGame::ownCar("1003000", 5);
    game.play(1);
    ASSERT_EQ(playScript(game, "press MessageToggle \n release"), "");
    auto& cells = lobby->AllListItems;
    EXPECT_LT(cells.size(), owned) << "all in one frame would hold up the screen";

    // The car is remembered and not the cell, as a cell may show another car once the better one
    // has moved in.
    CarPtr chosen = cells.back()->SelfCar;
    cells.back()->OnClick();
    LoadedGame::ownCar("1022000", 5);  // from the shop above; a better one, which moves the others up
    game.frames(30);
    EXPECT_EQ(cells.size(), owned + 1);
    // Compares both ways: the chosen car has its arrow and no other cell has one.
    for (auto& cell : cells) EXPECT_EQ(cell->Arrow->shown(), cell->SelfCar == chosen);
}

TEST(RaceTransitions, NewStarsComeFromOutOfSightAndLandWithinTheWindow) {
    for (vec2 pixels : {vec2(768, 1366), vec2(800, 600), vec2(2000, 600)}) {
        LoadedGame game;
        ui::setScreen(pixels);
        GameData::RaceRewards = Races::rollStarRewards(Races::ratedLevel());
        auto popup = ZubDialogManager::CreatePopup<RaceRewardPopup>("_Popup/RaceRewardPopup");
        popup->InitRewardList(Races::ratedLevel(), 3, 0);
        popup->showResult(1, "01:15:45");
        const RefList<StarSlot> slots = popup->ShowRewardRoot->findAll<StarSlot>();
        for (int frame = 0; frame < 300; ++frame) {
            float before = ui::placeOf(popup->ShowRewardRoot).x;
            game.frames();
            // While the first star is still fully transparent the row may stand still; from its
            // first visible frame it has to move left until it rests at 0.
            if (ui::poseOf(*Widget::of(slots[0]->node())).tint.a <= 0) continue;
            float now = ui::placeOf(popup->ShowRewardRoot).x;
            ASSERT_TRUE(now == 0 || now < before) << "the row waits at the edge";
            for (StarSlot* slot : slots) {
                Widget& star = *slot->Star;
                // Distance of the star's outer edge from the middle: a centre at -200 with a width
                // of 100 and a scale of 1.2 reaches 200 + 60 = 260.
                float reach = std::abs(ui::placeOf(&star.node()).x) + star.extent.x / 2 * star.node().scale.x;
                if (now == 0) ASSERT_LT(reach, ui::screen().size.x / 2 + 40);
            }
        }
    }
}
