// What two hands do on a touch screen, and what the rooms hear of it.
#include "core/scene_id.h"
#include "engine/script/player.h"
#include "engine/script/words.h"
#include "engine/test/play_script.h"
#include "market/buy_scene.h"
#include "racing/screens/controls.h"
#include "repair/picker/car_picker.h"
#include "repair/room.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
/// `finger 1 384 700 384 500 lifts`: comes down or goes on, a place each tenth of a second.
const ScriptWord finger("finger", [](ScriptLine& line, ScriptPlayer& player) {
    // The first number tells fingers apart: a finger put down under `1` stays down while later
    // lines move finger `2`.
    const int which = line.whole();
    vec2 point{0};
    // Each pair of numbers is one place, held for a tenth of a second before the next is read; the
    // first word that is no number ends the loop. So `384 700 384 500` keeps the finger down for
    // 0.2 s.
    for (; line.atNumber(); player.pass(0.1)) {
        point.x = line.number();
        point.y = line.number();
        ui::finger(point, true, which);
    }
    // The finger lifts where it last was. Without `lifts` it stays on the screen, which is how a
    // later line can act with the other hand while this one rests.
    if (line.accept("lifts")) ui::finger(point, false, which);
    line.expectEnd();
    // One more tenth lets the game run on after the lift before the next line acts, so `finger 1
    // 384 700 384 500 lifts` takes 0.3 s in all.
    player.pass(0.1);
});
const ScriptCondition offer("offer", [](ScriptLine& line) {
    return Condition{[index = line.whole()] { return GameBuySceneManager::Instance->SelectIndex == index; }};
});
// The angle is taken once, when the condition is built, and each later check compares with it. A
// turn to either side fulfils it, however small.
const ScriptCondition viewTurns("view turns", [](ScriptLine&) {
    auto yaw = [] { return GameRepairRoomManager::Instance->CamRotateY->angles.y; };
    return Condition{[yaw, before = yaw()] { return yaw() != before; }};
});
// The comparison is exact: for `steers -1` a stick that is pushed only part of the way does not
// count.
const ScriptCondition steers("steers", [](ScriptLine& line) {
    return Condition{[x = line.number()] { return RaceUiControl::Instance->stickDirection().x == x; }};
});
const ScriptCondition allCars("all cars", [](ScriptLine&) {
    return Condition{[] { return GameAllCarsPopup::ShowState == GameAllCarsPopup::fullList; }};
});

// Each script brings the game to the room where a gesture starts. Step 100000 is the step at which
// the other career tests take the tutorial as over. The parts are joined with line breaks, so a
// test can append further lines, as the cases with `yard` and `market` do.
const std::string yard = "launch CarsSell step 100000",
                  cards = "launch CarsSell step 100000 \n give currency Gold 50000 \n open _Popup/GameCurViewPopup",
                  market = "launch BuyScene step 100000", workshop = "repair 1001000 Water \n wait tool Water",
                  joystick = "open _Scene/CarRace \n drive good for 1 \n back \n tap StickTab \n tap ResumeBtn",
                  photo = "launch CarsSell step 100000 \n give order S_Old_Jatta \n open chat S_Old_Jatta \n "
                          "play chat answers 0 \n tap ImageBtn \n wait popup ComDialogTexturePopup",
                  picker = "launch CarsSell step 100000 \n give car 1012000 \n open _Popup/GameAllCarsPopup \n "
                           "tap Car_1012000";

// `room` is the script that leads to the place, `hands` the gesture, and `heard` the condition
// that must then come true. `name` becomes part of the test's name, so it must be unique and made
// of letters and digits.
struct Gesture {
    std::string name, room, hands, heard;
};
class Hands : public testing::TestWithParam<Gesture> {};
}

// The room's script must succeed before the gesture is tried, and gets three seconds to settle.
// `heard` is put into a `wait ... within 5`, which ends as soon as the condition holds. Where the
// condition is already true before the gesture, as with a popup that must stay open, `hands` ends
// in a wait of its own, so that a wrong reaction has time to show.
TEST_P(Hands, AreUnderstood) {
    const auto& [name, room, hands, heard] = GetParam();
    LaunchedGame game;
    game.world.openScene(scenePath(SceneId::Init));
    ASSERT_EQ(playScript(game, room + "\n wait 3"), "");
    EXPECT_EQ(playScript(game, hands + "\n wait " + heard + " within 5"), "");
    EXPECT_EQ(game.faults(), 0);
}
// Several cases differ in little and mark the border between two meanings. On the photo, a move of
// 26 units in 0.5 s leaves the popup open, while one of about 12 units in 0.45 s is a tap that
// closes it. On a price, a thumb that slips 38 units still buys if the other holds the edge. The
// function at the end names the tests; without it they would only be numbered.
INSTANTIATE_TEST_SUITE_P(
    Of, Hands,
    testing::Values(
        Gesture{"ASwipeOverACustomersOffer",
                yard + " \n give currency Gold 900000 \n give order R_Car_sell2 \n open chat R_Car_sell2 \n "
                       "play chat answers 0 \n wait 4",
                "drag 180 1068 580 1068 in 0.25 \n wait 3", "text \"No, thank you.\""},
        Gesture{"AHolderWhoseThumbSlips", cards, "finger 1 60 700 60 680 \n wait 0.5 \n finger 2 500 400 300 400 lifts",
                "shown LeftBtn"},
        Gesture{"AThumbOnAPriceWhileTheOtherHandTaps", cards,
                "finger 1 384 1003 \n finger 2 100 300 lifts \n wait 0.4 \n finger 1 384 1003 lifts \n wait 3",
                "popup GameCurViewPopup"},
        Gesture{"ASlowPressOnACarAndAPalm", market,
                "finger 1 511 881 \n finger 2 100 300 lifts \n wait 0.4 \n finger 1 511 881 lifts", "offer 2"},
        Gesture{"APinchOverAPrice", cards,
                "finger 1 384 1003 \n finger 2 384 750 384 550 lifts \n finger 1 384 1003 lifts \n wait 3",
                "popup GameCurViewPopup"},
        Gesture{"ALongPressOnAKeyAndAPalm", market,
                "finger 1 656 764 \n finger 2 740 1345 lifts \n wait 1 \n finger 1 656 764 lifts", "offer 2"},
        Gesture{"TwoThumbsThatTurnTheViewInTurn", workshop,
                "finger 1 30 1000 \n wait 0.5 \n finger 2 738 1000 \n finger 1 30 1000 lifts \n wait 0.5",
                "view turns"},
        Gesture{"ATurnOfTheViewAndAPalm", workshop, "finger 1 738 1000 \n finger 2 600 1340 lifts", "view turns"},
        Gesture{"AThumbThatReturnsWhileTheOtherRests", joystick,
                "finger 1 300 1000 \n finger 2 600 1100 615 1100 \n finger 1 200 1000 lifts \n finger 2 616 1100 \n "
                "finger 1 300 1000 285 1000",
                "steers -1"},
        Gesture{"ASlowTurnOfAPhoto", photo, "press 384 700 \n move 410 700 in 0.5 \n release \n wait 1",
                "popup ComDialogTexturePopup"},
        Gesture{"APullOnACar", picker, "press Car_1012000 \n move Car_1012000 by 0 -35 in 0.1 \n release", "all cars"},
        Gesture{"APriceWhileTheOtherThumbHolds", cards,
                "finger 1 20 700 \n wait 0.6 \n finger 2 384 1003 420 1015 lifts", "scene BuyScene"},
        Gesture{"AStrokeFromTheSideThatAThumbHolds", workshop,
                "finger 1 15 700 \n wait 0.6 \n finger 2 35 1000 200 900 400 800 600 700 400 800 200 800 lifts",
                "not text \"0%\""},
        Gesture{"ASlowTapOnAPhoto", photo, "press 384 700 \n move 394 707 in 0.45 \n release",
                "not popup ComDialogTexturePopup"},
        Gesture{"AThumbThatGripsABuilding", yard,
                "finger 1 745 480 \n finger 2 384 1100 lifts \n wait 0.2 \n finger 1 745 480 lifts \n wait 2",
                "scene CarsSell and not shown GameLoadingPopup"},
        Gesture{"ASmallPinchOverABuilding", yard,
                "finger 1 384 330 \n finger 2 384 900 384 880 lifts \n finger 1 384 330 lifts \n wait 2",
                "scene CarsSell and reachable RecycleCarBtn"},
        Gesture{"AShortPushOfTheSecondThumb", joystick,
                "finger 2 600 1100 \n finger 1 300 1000 \n finger 2 600 1100 lifts \n finger 1 275 1000", "steers -1"},
        Gesture{"APalmThatSlidesOntoAPrice", market + "\n give currency Gold 50000 \n tap ComBuyCarUI:1",
                "finger 2 745 700 \n wait 0.5 \n finger 1 756 1220 740 1220 716 1220 lifts \n wait 2",
                "reachable BuyBtn"}),
    [](auto& each) { return each.param.name; });
