/*
 * Plays the tools that work on the car's surface, foam, water, grinder and spray gun, with a
 * finger on the screen, and reads the result from the share of the surface that was treated. The
 * tool works at an offset from the finger, so fingerAt turns a wanted spot into the point to
 * touch, and one test makes the same way in reverse. Several tests also follow the camera, which
 * one tool hands to the next and which returns to the room at the end. The hint hand is checked as
 * well: when it shows, where it points and whether following it leads to work.
 */
#include "engine/device/services.h"
#include "operations/body/spot_tools.h"
#include "operations/body/wash_tools.h"
#include "support/repair_game.h"
#include <gtest/gtest.h>

namespace {
using enum OpeType;

/// The point of a picture at which a finger makes the tool work so far beside the middle of its work.
vec2 fingerAt(PaintTool& tool, vec2 beside = vec2(0)) {
    // The middle of the work goes from the world to the screen and from there to the units of the
    // interface, in which beside is given too.
    vec2 middle = ui::placeAt(tool.MainCam->toScreen(tool.workMiddle()));
    // The tool's offset is taken off here, so that after the tool has added it the work lands on
    // the wanted spot.
    return ui::pointAt(middle + beside - vec2(0, tool.OffsetScreenY));
}

vec3 eye() { return worldPosition(&RepairGame::room()->MainCam->node()); }
}

TEST(WashTools, FoamLandsUnderTheToolOnlyWhileItIsHeld) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Bubble Water \n wait tool Bubble \n drag 300 750 460 750 in 0.1"), "");
    // A drag during the tool's entry must leave no foam. Only step 0, awaited next, is the state
    // in which it works.
    EXPECT_EQ(game.car()->treatedShare(Bubble), 0) << "it was still coming in";
    ASSERT_EQ(game.run("wait tool Bubble step 0 \n wait shown ComHandTip"), "");
    auto tool = game.tool<WashTool>();
    vec3 before = eye();

    game.pressAt(fingerAt(*tool));
    game.play(0.5);
    float share = game.car()->treatedShare(Bubble);
    EXPECT_GT(share, 0);
    // The bar starts at a tenth, so a share of 0.05 shows as 0.15.
    EXPECT_FLOAT_EQ(tool->CurProgressBar->FillPercent, 0.1f + share);
    EXPECT_LT(distance(eye(), before), 1e-4f) << "the view rests while the tool is in the middle";
    EXPECT_EQ(game.run("expect sound _Sounds/paopao and gone ComHandTip"), "");

    game.release();
    // Together the two waits pin the return of the hand to between 2.8 and 3.8 seconds after the
    // release.
    EXPECT_EQ(game.run("wait 2.8 \n expect gone ComHandTip and not sound _Sounds/paopao"), "");
    EXPECT_EQ(game.run("wait shown ComHandTip within 1"), "");
    // Exactly equal, as no foam may land once the finger is up.
    EXPECT_EQ(game.car()->treatedShare(Bubble), share);
    EXPECT_EQ(tool->MoveRoot->position, tool->ShowPos);
}

TEST(WashTools, AFingerThatJumpsRightAcrossTheCarLeavesABand) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Bubble Water \n wait tool Bubble step 0"), "");
    auto tool = game.tool<WashTool>();
    // The first touch misses the car, as the check below proves, and the jump ends as far on the
    // other side. Foam can therefore come only from filling in the way between two positions of
    // the finger.
    game.pressAt(fingerAt(*tool, {0, 400}));
    game.frames(2);
    ASSERT_EQ(game.car()->treatedShare(Bubble), 0);
    game.moveFinger(fingerAt(*tool, {0, -400}));
    game.frames(2);
    EXPECT_GT(game.car()->treatedShare(Bubble), 0.01f);
}

TEST(WashTools, TheEdgesTurnTheViewWhichTheWaterTakesOverAndGivesBack) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Bubble Water Ignition \n wait tool Bubble step 0"), "");
    auto room = game.room();
    auto yaw = [&] { return signedAngle(room->CamRotateY->angles.y); };
    // One second at the left edge turns the view by about 90 degrees, and half a second at the
    // right edge takes about 45 of them back. The hold near the top then tilts it to exactly 50.
    ASSERT_EQ(game.run("hold 0 750 for 1"), "");
    EXPECT_NEAR(yaw(), 90, 4);
    ASSERT_EQ(game.run("hold 767 750 for 0.5 \n hold 384 260 for 2"), "");
    EXPECT_NEAR(yaw(), 45, 4);
    EXPECT_FLOAT_EQ(room->CamRotateX->angles.x, 50);

    // The foam is ended from a turned view, and the water must begin with the eye in that same
    // place.
    vec3 left = eye();
    game.tool<WashTool>()->ClickFinishBtn();
    ASSERT_EQ(game.run("wait tool Water step 0"), "");
    EXPECT_LT(distance(eye(), left), 0.01f);
    ASSERT_EQ(game.run("play tool fast \n wait tool Ignition"), "");
    // Once the tools on the body are done, the camera must hang directly under the room again with
    // the turn undone, or the next job would start from a foreign view.
    EXPECT_EQ(room->MainCam->node().parent(), &room->node());
    EXPECT_EQ(yaw(), 0);
}

TEST(WashTools, WithTheSideInSightDoneTheHandPointsToAForgottenWheelAndThenToTheEdgeThatShowsTheRest) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Bubble Water \n wait tool Bubble step 0"), "");
    auto tool = game.tool<WashTool>();
    // The path node shows while there is work in sight. When it is hidden, the hand points at a
    // single place instead.
    const auto way = tool->node().findBelow<GameOpePathNode>();
    ASSERT_EQ(game.run("wait shown ComHandTip"), "");
    EXPECT_TRUE(way->node().shown());
    // The tip of the hand, where it is farthest from the middle.
    auto farthestPlace = [&] {
        // The wait is long enough for the hand to come back after the last touch. Its movement is
        // then sampled for 100 frames, and the place with the largest sideways distance is kept as
        // the one it points at.
        EXPECT_EQ(game.run("wait 3.2"), "");
        EXPECT_FALSE(way->node().shown());
        vec2 farthest(0);
        for (int frame = 0; frame < 100; ++frame) {
            game.frames();
            const vec2 place(tool->HandTipAnim->Finger->parent()->position);
            if (std::abs(place.x) > std::abs(farthest.x)) farthest = place;
        }
        return farthest;
    };
    // Eight strokes from 880 up to 600 cover the side in view but leave a wheel for the hand to
    // find.
    for (int y = 880; y > 560; y -= 40) ASSERT_EQ(game.run(formatText("drag 130 {0} 640 {0} in 0.4", y)), "");
    const vec2 atWheel = farthestPlace();
    EXPECT_LT(std::abs(atWheel.x), 150);
    // Four strokes, each 500 units long, pass across the wheel at different heights.
    for (float down : {-40, 0, 40, 80})
        game.drag(ui::pointAt(atWheel - vec2(250, down)), ui::pointAt(atWheel + vec2(250, -down)), 0.6);

    const vec2 atEdge = farthestPlace();
    EXPECT_GT(std::abs(atEdge.x), 300);
    // Holding where the hand pointed turns the view, so that untreated surface comes into sight.
    game.pressAt(ui::pointAt(atEdge));
    game.play(1.3);
    game.release();
    ASSERT_EQ(game.run("wait 3.2"), "");
    EXPECT_TRUE(way->node().shown()) << "there is work again";
}

TEST(WashTools, WhoFollowsTheHandFoamsEvenTheSmallestCar) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1034000 Bubble \n wait tool Bubble step 0 \n wait shown ComHandTip"), "");
    auto tool = game.tool<WashTool>();
    const vec2 middle = tool->MainCam->toScreen(tool->workMiddle());
    int hits = 0;
    constexpr int frames = 240;
    // Each round takes one sample and then lets one frame pass, so the hand is followed for 240
    // frames.
    for (int frame = 0; frame < frames; ++frame, game.frames()) {
        const vec2 fingertip(tool->HandTipAnim->Finger->parent()->position);
        // The way from the middle to the fingertip is added to the middle on the screen, and then
        // the tool's offset. This is fingerAt the other way round: from the finger to the spot
        // that would be treated.
        const vec2 spot = middle + fingertip - ui::placeAt(middle) + vec2(0, tool->OffsetScreenY);
        hits += game.car()->raycast(tool->MainCam->rayThrough(spot)).has_value();
    }
    // More than 180 of the 240 samples must hit the car; the hand may pass beside it for a while.
    EXPECT_GT(hits, frames * 3 / 4);
}

TEST(WashTools, NearTheEndAKeyDoesTheRestOnce) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Bubble Water \n wait tool Bubble step 0"), "");
    auto tool = game.tool<WashTool>();
    game.pressAt(fingerAt(*tool));
    // The two sines run at different rates, so the finger sweeps an area from 130 left to 370
    // right of the middle and 160 up and down. The limit of 3000 moves ends the loop should the
    // button never come.
    for (int move = 0; move < 3000 && !tool->FinishBtn->shown(); ++move)
        game.moveFinger(fingerAt(*tool, {120 + 250 * std::sin(move * 0.05f), 160 * std::sin(move * 0.13f)}), 0.02);
    game.release();
    // The button appears at about four fifths, and pressing it treats the rest, so the share is 1
    // further down.
    EXPECT_NEAR(game.car()->treatedShare(Bubble), 0.8f, 0.02f);
    ASSERT_EQ(game.run("expect gone CurProgressBar \n wait shown ComHandTip \n wait 0.5"), "");
    ASSERT_EQ(game.run("tap FinishBtn by 100 85 \n wait 0.1"), "") << "on the hand that points at it";
    // A second click right after the tap must change nothing: the job, the event and the sound are
    // each counted once below.
    tool->ClickFinishBtn();
    ASSERT_EQ(game.run("wait tool Water"), "");
    EXPECT_EQ(game.car()->treatedShare(Bubble), 1);
    EXPECT_EQ(Repair::FinishedOpes, std::vector{Bubble});
    EXPECT_EQ(game.eventsSent("Repair_car"), 1);
    EXPECT_EQ(sounds().timesStarted("_Sounds/LevleUp_01"), 1);
}

TEST(SpotTools, TheGrinderBitesOnlyWhereThereIsRustAndShakesForAsLongAsItIsHeld) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Rust Scratch \n wait tool Rust step 0"), "");
    auto tool = game.tool<ComOpeBaseRust>();
    game.pressAt(fingerAt(*tool));
    game.play(0.3);
    // The finger has been down for 0.3 seconds without moving, so progress needs movement as well
    // as a press.
    EXPECT_EQ(tool->Progress(), 0) << "a resting tool does nothing";
    game.moveFinger(fingerAt(*tool, {100, 0}), 0.3);
    EXPECT_GT(tool->Progress(), 0.1f);
    EXPECT_TRUE(tool->Disc->enabled);

    // The finger goes off to a place without rust and wanders there for nine seconds. The disc
    // must stop, while the shaking goes on until the release.
    game.moveFinger(fingerAt(*tool, {100, 420}), 0.3);
    game.moveFinger(fingerAt(*tool, {-100, 420}), 9);
    EXPECT_FALSE(tool->Disc->enabled);
    EXPECT_TRUE(deviceServices().vibrating());
    EXPECT_EQ(game.car()->treatedShare(Scratch), 0);
    game.release();
    game.frames();
    EXPECT_FALSE(deviceServices().vibrating());
}

TEST(SpotTools, TheGunGoesOnFromTheGrindersViewInTheCarsColour) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1029000 Rust:1 Scratch:1 \n play tool"), "");
    vec3 close = eye();
    ASSERT_EQ(game.run("wait tool Scratch step 0 within 1.5"), "");
    // The eye may not move between the grinder's last view and the gun's first.
    EXPECT_LT(distance(eye(), close), 1e-3f);
    EXPECT_EQ(vec3(game.tool<ComOpeBaseScratch>()->ParticleSpray->colour), game.car()->bodyColour());
}

TEST(SpotTools, WithNothingToMendTheyFinishByThemselves) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 Rust Scratch Ignition"), "");
    // Both treatments are completed before their tools are played, so neither finds work. They
    // must still be entered as finished, in their order, so that Ignition can follow.
    game.car()->finishTreatment(Rust);
    game.car()->finishTreatment(Scratch);
    ASSERT_EQ(game.run("wait tool Ignition"), "");
    EXPECT_EQ(Repair::FinishedOpes, (std::vector{Rust, Scratch}));
}
