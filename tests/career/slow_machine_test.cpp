// On a machine that draws only ten pictures a second, the same hand does the same.
#include "core/racing/races.h"
#include "engine/test/play_script.h"
#include "operations/body/dent_tool.h"
#include "racing/scene/race_manager.h"
#include "racing/screens/controls.h"
#include "support/repair_game.h"
#include "support/window_hand.h"
#include <gtest/gtest.h>

namespace {

// The box is 20000 high, so a flick of 300 units does not run into the list's end, which would
// make all results alike. The hand first queues its moves, then `play` runs them; three seconds
// leave the list time to come to rest after the 0.16 s flick.
float unitsThatAFlickScrolls(int picturesPerSecond, double later = 0) {
    TestGame game;
    game.addFile("List.xml", R"(<Scroll name="List"><Box h="20000"/></Scroll>)");
    auto list = createTemplate("List")->findBelow<Slides>();
    game.frames(2);
    WindowHand hand(game, picturesPerSecond);
    // Shifts the flick against the frames: at 60 pictures a second one lasts 16.7 ms, so a wait of
    // 8 ms starts it about halfway through.
    hand.wait(later);
    hand.drag({384, 900}, {384, 600}, 0.16);
    hand.play(3);
    return list->scrolled;
}

// The drag lasts 0.9 s but only 0.5 s are played, so the value is read while the finger still
// pulls.
float pullOfADentAfterASecondsHalf(int picturesPerSecond) {
    RepairGame game;
    EXPECT_EQ(game.run("repair 1012000 SheetMetal:1 \n wait tool SheetMetal \n wait 2"), "");
    auto tool = game.tool<ComOpeBaseSheetMatel>();
    WindowHand hand(game, picturesPerSecond);
    hand.drag({384, 500}, {300, 900}, 0.9);
    hand.play(0.5);
    return tool->CurBlendValue;
}

float degreesThatADragTurnsTheCar(int picturesPerSecond) {
    LaunchedGame game;
    game.launch();
    EXPECT_EQ(playScript(game, "refit 1031000 \n wait 1 \n tap Category_Engine \n wait 2"), "");
    Ref<Orbit> orbit = GameRepairRoomManager::Instance->CamRotateYaw;
    // The view need not start at zero, so the result is the difference from this angle.
    const float before = orbit->yaw;
    WindowHand hand(game, picturesPerSecond);
    hand.drag({300, 500}, {400, 500}, 0.16);
    hand.play(2);
    return orbit->yaw - before;
}

class RaceAtWindow {
public:
    RaceAtWindow() {
        game.launch(SceneId::CarRace, LaunchedGame::tutorialOver,
                    [] { Races::orderPlainRace(LoadedGame::newCar("1022000", 5)); });
    }
    // Asks the layout where the key is, so the tap hits it without fixed coordinates.
    static vec2 pointOf(Component& key) { return ui::pointAt(ui::placeOf(&key.node())); }
    LaunchedGame game;
};

// Counts the calls during which the left key is held. The leeway for this case is 0, so both
// speeds must give the same count, though a tap of 0.05 s lasts three pictures at 60 a second and
// only half a picture at 10.
float framesThatAShortTapSteers(int picturesPerSecond) {
    RaceAtWindow race;
    EXPECT_EQ(playScript(race.game, "drive good for 1 \n wait 0.5"), "");
    WindowHand hand(race.game, picturesPerSecond);
    hand.tap(race.pointOf(*RaceUiControl::Instance->leftButton), 0.05);
    int steered = 0;
    hand.play(0.5, [&] { steered += RaceUiControl::Instance->heldKeys().left; });
    return float(steered);
}

float momentOfTheBoostStart(int picturesPerSecond) {
    RaceAtWindow race;
    EXPECT_EQ(playScript(race.game, "wait shown BoostStartOpe"), "");
    auto key = RaceUiControl::Instance->BoostStartOpe;
    WindowHand hand(race.game, picturesPerSecond);
    hand.wait(0.95);
    hand.tap(race.pointOf(*key), 0.1);
    double moment = 0;
    // Keeps the first moment at which the key is gone, on the game's clock since the boost start
    // began. If the key stays, the result is 0, which the comparison rejects.
    hand.play(1.2, [&] {
        if (!key->active() && moment == 0) moment = world().clocks.game - RaceUiControl::Instance->BoostStartTime;
    });
    return float(moment);
}

/// A flick comes to as much in whatever part of a frame it begins.
void expectAlike(float leeway, const std::function<float(double later)>& outcome) {
    float least = 1e9f, most = 0;
    // Nine starts, 0 to 16 ms in steps of 2, cover one frame at 60 pictures a second.
    for (int moment = 0; moment < 17; moment += 2) {
        const float reached = outcome(moment / 1000.0);
        least = std::min(least, reached);
        most = std::max(most, reached);
    }
    EXPECT_GT(least, 0);
    // The leeway is a factor here: with 1.15 and a least result of 200, the largest must stay
    // below 230.
    EXPECT_LT(most, leeway * least);
}

// `leeway` is in the unit of the outcome: scrolled units, degrees, counted calls or seconds. The
// boost's 0.034 is just over two pictures at 60 a second.
struct SameHand {
    const char* name;
    float (*outcome)(int picturesPerSecond);
    float leeway;
};
class SlowMachine : public testing::TestWithParam<SameHand> {};
}

TEST_P(SlowMachine, HearsAHandLikeAFastOne) {
    const float fast = GetParam().outcome(60), slow = GetParam().outcome(10);
    // Two hands that both did nothing would agree, so the fast one must have moved something.
    EXPECT_GT(std::abs(fast), 0);
    EXPECT_NEAR(slow, fast, GetParam().leeway);
}
// The flick needs a lambda because its function has a second parameter; a default value does not
// let it pass as a pointer to a function of one `int`.
INSTANTIATE_TEST_SUITE_P(
    Hands, SlowMachine,
    testing::Values(SameHand{"Flick", [](int pictures) { return unitsThatAFlickScrolls(pictures); }, 60},
                    SameHand{"Dent", pullOfADentAfterASecondsHalf, 4}, SameHand{"Turn", degreesThatADragTurnsTheCar, 3},
                    SameHand{"Steering", framesThatAShortTapSteers, 0},
                    SameHand{"Boost", momentOfTheBoostStart, 0.034f}),
    [](auto& each) { return each.param.name; });

TEST(Flick, GoesAsFarInWhateverPartOfAFrameItBegins) {
    expectAlike(1.15f, [](double later) { return unitsThatAFlickScrolls(60, later); });

    LaunchedGame game;
    game.launch();
    ASSERT_EQ(playScript(game, "refit 1031000 \n wait 1 \n tap Category_Engine \n wait 2"), "");
    Ref<Orbit> orbit = GameRepairRoomManager::Instance->CamRotateYaw;
    WindowHand hand(game, 60);
    // All nine turns share one game, unlike the flicks above, which each get a new one. So
    // `before` is read anew each time, and a second's wait comes before and after each drag to
    // keep one turn from running into the next.
    expectAlike(1.15f, [&](double later) {
        const float before = orbit->yaw;
        hand.wait(1 + later);
        hand.drag({300, 500}, {400, 500}, 0.1);
        hand.wait(1);
        hand.play(2.1);
        return orbit->yaw - before;
    });
}
