// Dents, bumper and wheel.
#include "operations/body/bumper_tool.h"
#include "operations/body/dent_tool.h"
#include "operations/body/wheel_tool.h"
#include "support/repair_game.h"
#include <gtest/gtest.h>

namespace {
// The result holds only for the present view of the camera, so it has to be worked out after the
// step that moves the view.
vec2 pointOf(vec3 worldPoint) { return ui::pointAt(ui::placeAt(RepairGame::room()->MainCam->toScreen(worldPoint))); }
float dentDepth(int dent) { return RepairGame::car()->PaintHandlerBody->getBlendShapeWeight(dent); }
}

TEST(DentTool, OnlyDraggingDownPullsAndADentThatIsLetGoSinksBack) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 SheetMetal:1 \n wait tool SheetMetal step 0"), "");
    // Sideways and then up by 400 must leave the dent at 100. The pull down that follows begins at
    // the highest point, so ending at the height of the first touch still counts as 400.
    game.pressAt({300, 900});
    game.moveFinger({600, 900}, 0.5);
    game.moveFinger({600, 500}, 0.5);
    EXPECT_EQ(dentDepth(1), 100);
    game.moveFinger({600, 900}, 0.6);
    game.play(1);
    // The dent went from 100 to about 40 and kept its depth through a second of holding still. The
    // bar shows the part already pulled out, 60 of 100, as 0.6.
    EXPECT_NEAR(dentDepth(1), 40, 4);
    EXPECT_NEAR(game.tool<ComOpeBaseSheetMatel>()->ProgressBar->FillPercent, 0.6f, 0.04f);
    game.release();
    game.play(0.15);
    // Let go, it sinks back by about 30 in 0.15 seconds, and so is at 100 again before 0.45
    // seconds are over.
    EXPECT_NEAR(dentDepth(1), 70, 8);
    game.play(0.3);
    EXPECT_EQ(dentDepth(1), 100);
}

TEST(DentTool, TakesTheDentsInTurnAndLeavesTheViewToTheGrinder) {
    RepairGame game;
    // The digits name the dents and their order: 2 comes first, then 0.
    ASSERT_EQ(game.run("repair 1001000 SheetMetal:20 Rust Scratch \n wait tool SheetMetal step 0"), "");
    // One long pull finishes dent 2, and the tool goes back to step 0 for the next. The job is not
    // entered as finished until dent 0 is out too.
    ASSERT_EQ(game.run("drag 600 500 600 1000 in 1.3 \n wait tool SheetMetal step 0"), "");
    EXPECT_EQ(dentDepth(2), 0);
    EXPECT_EQ(dentDepth(0), 100);
    EXPECT_TRUE(Repair::FinishedOpes.empty());
    EXPECT_EQ(game.run("play tool \n wait tool Rust within 0.6"), "");
    EXPECT_EQ(dentDepth(0), 0);
}

TEST(WheelTool, EachNailNeedsAPressOfItsOwnAndKeepsWhatWasDone) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 ChangeWheel:2 Ignition \n wait tool ChangeWheel step 0"), "");
    auto tool = game.tool<ComOpeBaseChangeWheel>();
    auto first = tool->NailModels[0];
    // A quarter of a second of drilling does about half a nail, and the second of rest after it
    // must not undo any of this.
    ASSERT_EQ(game.run("hold 384 1000 for 0.25 \n wait 1"), "");
    EXPECT_NEAR(tool->CurPercent, 0.5f, 0.08f);
    game.pressAt({384, 1000});
    // Four seconds would be enough for several nails, but the held finger may finish only the one
    // it was pressed for. The drill has then started twice, once for each press.
    game.play(4);
    EXPECT_EQ(tool->CurNailIndex, 1);
    EXPECT_EQ(tool->CurPercent, 0);
    EXPECT_EQ(sounds().timesStarted("_Sounds/drill"), 2);
    EXPECT_NEAR(worldPosition(first).y, 0, 0.05f) << "it lies on the floor";

    EXPECT_EQ(game.run("expect shown ComHandTip"), "");
    game.release();
    ASSERT_EQ(game.run("play tool"), "");
    // The old nail is destroyed by the end, while NailModels now holds those of the new wheel,
    // driven in to a position of 0.
    EXPECT_FALSE(first);
    auto wheel = game.car()->CreateRoot_WheelHub[2]->child(0);
    EXPECT_EQ(wheel->name, "Wheel");
    EXPECT_EQ(wheel->position, vec3(0));
    for (Node* nail : tool->NailModels) EXPECT_NEAR(nail->position.x, 0, 1e-5f);
}

TEST(BumperTool, FallsAtTheSixthBlowAndTheNewOneMustBeBroughtAllTheWay) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 ChangeBumper Ignition \n wait tool ChangeBumper step 0"), "");
    auto tool = game.tool<ComOpeBaseChangeBumper>();
    auto bumper = tool->Bumper;
    vec3 seat = bumper->position;
    // Moving about below the bumper must not make the hammer strike.
    ASSERT_EQ(game.run("drag 200 1150 600 1150 in 1.5"), "");
    EXPECT_EQ(sounds().timesStarted("_Sounds/bumper_hit"), 0);

    // With the tool's offset added, the hammer and not the finger comes to lie on the bumper's
    // face.
    game.pressAt(pointOf(tool->faceOfBumper()) + vec2(0, tool->OffsetScreenY));
    ASSERT_TRUE(game.playUntil([&] { return tool->CurStep == tool->dragging; }));
    game.release();
    game.frames();
    EXPECT_EQ(sounds().timesStarted("_Sounds/bumper_hit"), 6);
    // The bumper to be brought along has no dent, although six blows fell on the one before it.
    EXPECT_EQ(game.car()->PaintHandlerBumper->getBlendShapeWeight(0), 0);

    vec3 waiting = bumper->position;
    // Both points are measured only now, when the step of dragging has begun and the new bumper
    // waits in its place.
    vec2 from = pointOf(worldPosition(bumper)), to = pointOf(tool->seatInWorld());
    game.pressAt(from);
    // Three tenths of the way move the bumper, but are too little to seat it, so letting go sends
    // it back to exactly where it waited.
    game.moveFinger(glm::mix(from, to, 0.3f), 0.3);
    EXPECT_LT(bumper->position.z, waiting.z - 0.1f);
    game.release();
    game.play(0.3);
    EXPECT_EQ(bumper->position, waiting);

    // Even when the drag overshoots to twice the distance, the bumper must end exactly on its seat
    // and in its normal size.
    game.drag(from, from + (to - from) * 2.0f, 0.07);  // far beyond the seat, in a flick
    ASSERT_EQ(game.run("wait tool Ignition"), "");
    EXPECT_EQ(bumper->position, seat);
    EXPECT_EQ(bumper->scale, vec3(1));
}

TEST(BumperTool, FallsAlsoWhereTheFingerLiesOnItOrJustAboveAndStaysThereOrGoesAlongAsItSags) {
    // Each pair gives where the finger goes down and where it has moved to after the third blow,
    // measured from the face of the bumper. Points grow downward, so the last pair follows the
    // sagging bumper down by 48.
    const std::pair<vec2, vec2> rests[] = {
        {{0, 0}, {0, 0}}, {{120, -85}, {120, -85}}, {{120, -85}, {-120, -85}}, {{-100, 170}, {-100, 218}}};
    for (auto [first, last] : rests) {
        SCOPED_TRACE(formatText("from {0} to {1} units aside", first.x, last.x));
        RepairGame game;
        ASSERT_EQ(game.run("repair 1001000 ChangeBumper Ignition \n wait tool ChangeBumper step 0"), "");
        auto tool = game.tool<ComOpeBaseChangeBumper>();
        const vec2 face = pointOf(tool->faceOfBumper());
        // No offset is added here, unlike in the test before: it is the finger itself that lies on
        // the bumper or near it.
        game.pressAt(face + first);
        ASSERT_TRUE(game.playUntil([&] { return sounds().timesStarted("_Sounds/bumper_hit") == 3; }));
        game.moveFinger(face + last, 0.1);
        // A mere expectation, so that one failing place does not keep the others from being tried.
        EXPECT_TRUE(game.playUntil([&] { return tool->CurStep == tool->dragging; }));
    }
}

TEST(BumperTool, FallsAlsoWhereTheFingerLayBeforeTheHammerCame) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 ChangeBumper Ignition \n wait tool ChangeBumper \n press 384 960"), "");
    // The first check proves that the finger was down before the tool was ready. The blows must
    // then come without a new press.
    EXPECT_EQ(game.run("expect not tool ChangeBumper step 0 \n wait tool ChangeBumper step 2"), "");
}

TEST(BumperTool, TheTimingGameCountsOnlyPressesInAZoneAndNotWhileItCoolsDown) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 ChangeBumper \n wait tool ChangeBumper"), "");
    auto tool = game.tool<ComOpeBaseChangeBumper>();
    // The flag is set while the tool is still coming in, before step 0 starts the game that
    // depends on it.
    tool->UseNewLogic = false;
    ASSERT_EQ(game.run("wait tool ChangeBumper step 0"), "");
    auto timing = tool->MiniGameCanvas;
    int hits = 0, misses = 0;
    // The choice between the counters yields the variable itself, so the increment reaches the
    // right one.
    timing->struck.add(tool.get(), [&](bool hit) { ++(hit ? hits : misses); });
    game.frames(2);
    // The first tap comes too early for a zone and is a miss. The second, 0.7 seconds later, falls
    // into the cooling down and must count as neither hit nor miss.
    ASSERT_TRUE(game.tap("OpeCtrl"));
    game.play(0.7);
    ASSERT_TRUE(game.tap("OpeCtrl"));
    game.frames(2);
    EXPECT_EQ(misses, 1);
    EXPECT_EQ(hits, 0);

    ASSERT_EQ(game.run("play tool"), "");
    EXPECT_GE(hits, 3);
    EXPECT_LE(hits, 6);
}
