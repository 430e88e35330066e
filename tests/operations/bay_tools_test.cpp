/*
 * Plays the six tools of the engine bay on the real repair room and checks what a player sees,
 * what a finger may do and what state the bay is left in. Scripts choose the car and its
 * operations and wait for a tool's step; the tests then measure nodes, progress and sounds
 * directly. Steps matter because a tool takes a gesture only in the step meant for it. The helpers
 * read the car and the camera that are current at the call, so a car has to be in the room first.
 */
#include "core/scene_id.h"
#include "operations/bay/air_filter.h"
#include "operations/bay/battery.h"
#include "operations/bay/fluids.h"
#include "operations/bay/oil_filter.h"
#include "support/repair_game.h"
#include <gtest/gtest.h>

namespace {
// Names are parted by single spaces, as the repair script reads them and as splitText cuts them
// below.
const std::string allSix = "AddOil AddElectricity ChangeAirChip ChangeOilChip GlassWater AntiFreeze";

// Projects a node through the room's camera to the point where a finger would touch it. The result
// holds only until the camera or the node moves.
vec2 pointOf(const Node* part) {
    return ui::pointAt(ui::placeAt(RepairGame::room()->MainCam->toScreen(worldPosition(part))));
}

// Asked for anew at each call, because every repair script may put another car in the room; a
// reference kept from before would belong to the old one.
GameOpeEngineHandler& bay() { return *RepairGame::car()->EngineHandler; }

/// Every node of the bay with its pose, but for the worn filters, which nobody sees again.
std::string poseOfBay() {
    std::string pose;
    for (auto& part : bay().EngineRoot->descendants()) {
        // ElectricProgress is left out as well, so a change to it does not show in the comparison.
        if (part->name.ends_with("_Old") || part->name == "ElectricProgress") continue;
        pose += part->name;
        // Rounding hides tiny drifts: a position of 0.1234 becomes 123, and angles are kept to
        // whole degrees. Larger differences change the text.
        for (vec3 value : {part->position * 1000.f, part->angles, part->scale * 100.f})
            pose += formatText(" {0},{1},{2}", std::lround(value.x), std::lround(value.y), std::lround(value.z));
        pose += "\n";
    }
    return pose;
}

/// On the screen, and behind no part of the car's body.
bool inSight(const Node* part) {
    vec3 eye = worldPosition(&RepairGame::room()->MainCam->node()), way = worldPosition(part) - eye;
    vec2 point = pointOf(part);
    // clamp returns the point unchanged only if it lies at least 100 from each edge; on a width of
    // 768 that is 100 to 668. The ray ends at the part, so bodywork behind it does not count.
    return point == clamp(point, vec2(100), ui::screen().size - 100.f) &&
           !RepairGame::car()->raycast({eye, normalize(way)}, length(way));
}

std::vector<std::string> typesWithEngine() {
    std::vector<std::string> types;
    // A CarType of 0 marks the cars whose engine bay can be worked on; the last test takes all the
    // others.
    for (const auto& [type, configuration] : GameData::AllCarConfigurationDic)
        if (configuration.CarType == 0) types.push_back(type);
    return types;
}

class BayToolsOnAllCars : public testing::TestWithParam<size_t> {
public:
    // Splits the cars among four tests that can run apart: share 1 takes cars 1, 5, 9 and so on.
    static constexpr size_t shares = 4;
};
}

TEST_P(BayToolsOnAllCars, EachCanBeSeenAndEndsAtEveryPace) {
    const std::string paces[] = {"fast", "fast choppy", "", "fast", "slow choppy"};
    RepairGame game;
    game.launch();
    auto types = typesWithEngine();
    // An empty or shortened table would let the loop pass without having tested anything.
    ASSERT_GT(types.size(), 30u);
    for (size_t index = GetParam(); index < types.size(); index += shares) {
        SCOPED_TRACE(types[index]);
        auto play = [&](const std::string& next) {
            // Finishes the tool in hand and waits for the next one to begin, so a tool that never
            // ends fails here. The pace goes by the car's index, car 6 getting entry 1; as 4 and 5
            // share no factor, each share meets all five entries.
            return game.run("play tool " + paces[index % std::size(paces)] + "\n wait tool " + next + " step 0");
        };
        // The second AddOil gives the sixth tool a successor whose start can be waited for.
        ASSERT_EQ(game.run("repair " + types[index] + " " + allSix + " AddOil \n wait tool AddOil step 0"), "");
        EXPECT_TRUE(inSight(bay().oilCover));
        ASSERT_EQ(play("AddElectricity"), "");
        auto charger = game.tool<ComOpeBaseAddElectricity>();
        for (auto& clip : {charger->ClipTrans_1, charger->ClipTrans_2}) {
            EXPECT_TRUE(inSight(clip->Grip));
            EXPECT_TRUE(inSight(&clip->node()));
            EXPECT_TRUE(inSight(clip->Terminal));
        }
        ASSERT_EQ(play("ChangeAirChip"), "");
        EXPECT_TRUE(inSight(game.tool<ComOpeBaseChangeAirChip>()->CoverCollider));
        ASSERT_EQ(game.run("tap CoverCollider \n wait tool ChangeAirChip step 2 \n drag AirChip_Old Bin in 0.1"), "");
        // Looks at the worn filter a moment after the quick drag, while it should still be visible
        // on its way into the bin.
        game.play(0.25);
        EXPECT_TRUE(inSight(bay().AirChipModels[0])) << "over the bin";
        ASSERT_EQ(play("ChangeOilChip"), "");
        EXPECT_TRUE(inSight(bay().OilChipModels[0]));
        ASSERT_EQ(play("GlassWater"), "");
        EXPECT_TRUE(inSight(bay().GlassWaterCover));
        EXPECT_TRUE(inSight(game.tool<PouringTool>()->Bottle));
        ASSERT_EQ(play("AntiFreeze"), "");
        EXPECT_TRUE(inSight(bay().AntiFreezeCover));
        ASSERT_EQ(play("AddOil"), "");
    }
}
// The end of the range is not included, so the parameters are 0 to 3.
INSTANTIATE_TEST_SUITE_P(, BayToolsOnAllCars, testing::Range<size_t>(0, BayToolsOnAllCars::shares));

TEST(BayTools, TheBonnetOpensOnceAndTheBayIsLeftAsItWasFound) {
    RepairGame game;
    // Ignition follows the six so that the room goes on after the last of them and the bay can be
    // seen closing.
    ASSERT_EQ(game.run("repair 1022000 " + allSix + " Ignition \n wait 0.5"), "");
    std::string before = poseOfBay();
    for (int count = 0; count < 6; ++count) {
        ASSERT_EQ(game.run("play tool"), "");
        // Between two tools the bay has to stay open; a bonnet shut and opened again would have
        // started its sound.
        EXPECT_TRUE(bay().active());
        EXPECT_EQ(sounds().timesStarted("_Sounds/Closehood"), 0);
    }
    ASSERT_EQ(game.run("wait tool Ignition \n expect nothing missing"), "");
    EXPECT_EQ(game.car()->ModHood->angles.x, 0);
    EXPECT_EQ(poseOfBay(), before);
    EXPECT_TRUE(bay().OilChipModels[1]->shown() && bay().AirChipModels[1]->shown());
    EXPECT_EQ(game.eventsSent("Repair_car"), 6);
    EXPECT_EQ(Repair::FinishedOpes.size(), 6u);
}

TEST(BayTools, ASkipInTheMiddleOfAnyLeavesNothingBehind) {
    RepairGame game;
    game.launch(SceneId::CarsSell, RepairGame::tutorialOver, [] { LoadedGame::reachLevel(3); });
    for (std::string tool : splitText(allSix, ' ')) {
        SCOPED_TRACE(tool);
        ASSERT_EQ(game.run("repair 1001000 " + tool + " Ignition \n wait 0.5"), "");
        std::string before = poseOfBay();
        std::string time = tool == "AddOil" ? "5" : "2";
        // Breaks the tool off partway, with caps, bottles or clips out of place, which is the
        // state that a skip has to tidy up.
        ASSERT_EQ(game.run("wait tool " + tool + " step 0 \n play tool for " + time), "");
        ASSERT_TRUE(game.room()->canSkip());
        // Reports the video as watched without playing one, so the skip takes effect in the middle
        // of the gesture.
        game.room()->OnSkipRvResEvent(GameRepairRoomManager::SkipPayment::video);
        game.play(0.6);
        EXPECT_EQ(poseOfBay(), before);
        EXPECT_FALSE(sounds().audible("_Sounds/daoyou") || sounds().audible("_Sounds/chongdian"));
        // The play that was broken off may have left the finger down, which would disturb the next
        // tool.
        game.release();
    }
    EXPECT_EQ(game.faults(), 0);
}

TEST(BayTools, OnlyTheRightWayRoundTurnsAFilter) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1003000 ChangeOilChip \n wait tool ChangeOilChip step 0 \n wait 0.5"), "");
    auto tool = game.tool<ComOpeBaseChangeOilChip>();
    float seat = bay().OilChipModels[0]->position.y;
    auto circle = [&](std::string turns) { return game.run("circle OilChip_Old radius 200 turns " + turns + " in 2"); };
    auto ring = tool->FilterRing->OpeUiHandler;
    // The knob's offset from the middle of the ring: near 200 to the right after a quarter turn,
    // near 200 below after a half.
    auto knob = [&] { return ui::placeOf(&ring->ImagePress->node()) - ui::placeOf(&ring->CoverProgressBar->node()); };

    // Two and a quarter turns the wrong way leave the filter's angle at 0, yet the knob ends on
    // the right with the finger.
    ASSERT_EQ(circle("2.25"), "");
    EXPECT_EQ(tool->FilterRing->DragRotateAngle, 0);
    EXPECT_GT(knob().x, 190) << "it keeps to the finger whichever way that goes";
    ASSERT_EQ(circle("-1.5"), "");
    EXPECT_LT(knob().y, -190);
    // A turn the wrong way takes nothing back: the one and a half turns before it still stand, 1.5
    // * 360 = 540.
    ASSERT_EQ(circle("1"), "");
    EXPECT_NEAR(tool->FilterRing->DragRotateAngle, 540, 15);
    EXPECT_NEAR(bay().OilChipModels[0]->position.y - seat, 0.0175f, 0.001f);
    // Half of the way out is a quarter of the whole job, since taking the old filter off counts
    // for one half.
    EXPECT_NEAR(tool->CurProgressBar->FillPercent, 0.25f, 0.01f);

    // Together 1.5 + 1.45 = 2.95 turns, just short of the end. The ring must still show a gap; the
    // next 0.3 completes it.
    ASSERT_EQ(circle("-1.45"), "");
    EXPECT_TRUE(tool->FilterRing->turning());
    EXPECT_LT(ring->ProgressFillImage->fill, 0.92f) << "what looks closed must be done";
    ASSERT_EQ(circle("-0.3"), "");
    ASSERT_EQ(game.run("wait tool ChangeOilChip step 2 \n circle OilChip_New radius 200 turns -1 in 1"), "");
    // The new filter goes on the other way round, so the turn that loosened the old one adds
    // nothing to the 0.5.
    EXPECT_EQ(tool->CurProgressBar->FillPercent, 0.5f);
    EXPECT_EQ(game.run("finish repair"), "");
}

TEST(BayTools, ASpilledPourStartsAgainWithANewPress) {
    RepairGame game;
    game.launch();
    // The number is the step in which the tool pours. AntiFreeze comes to it only after its cap
    // has been turned off.
    for (auto [name, step] : {std::pair("GlassWater", 0), std::pair("AntiFreeze", 2)}) {
        SCOPED_TRACE(name);
        ASSERT_EQ(game.run(formatText("repair 1007000 {0} \n wait tool {0} step 0", name)), "");
        if (step == 2) ASSERT_EQ(game.run("circle AntiFreezeCover radius 200 turns -3.2 in 1"), "");
        auto tool = game.tool<PouringTool>();
        ASSERT_TRUE(game.playUntil([&] { return tool->CurStep == step; }));

        game.pressAt({384, 700});
        game.play(0.8);
        EXPECT_TRUE(sounds().audible("_Sounds/daoyou"));
        EXPECT_FALSE(game.sees("LET GO!"));
        // The warning appears between 0.8 and 1.35 after the press, before the spill, so the
        // player has time to let go.
        game.play(0.55);
        EXPECT_TRUE(game.sees("LET GO!"));
        ASSERT_TRUE(game.playUntil([&] { return tool->CurStep == PouringTool::spilledStep; }, 2));
        // The finger stays down throughout. After the spill the tool has to return to its pouring
        // step and wait there, upright and silent, until a new press.
        game.play(3);
        EXPECT_EQ(tool->CurStep, step);
        EXPECT_EQ(tool->pour.marker() + tool->Bottle->angles.z, 0) << "the finger is down from before";
        EXPECT_TRUE(tool->HandTipAnim->active());
        EXPECT_FALSE(sounds().audible("_Sounds/daoyou"));
        game.release();
        EXPECT_EQ(game.run("finish repair"), "");
    }
}

TEST(BayTools, AClipBitesOnlyItsOwnTerminalAndTheChargeIsKeptBetweenHolds) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1001000 AddElectricity \n wait tool AddElectricity step 0"), "");
    auto tool = game.tool<ComOpeBaseAddElectricity>();
    auto red = tool->ClipTrans_1, black = tool->ClipTrans_2;
    // A clip is held from below so that the finger does not cover it; each target therefore lies
    // OffsetScreenY away from the terminal itself.
    vec2 belowByAFinger(0, tool->OffsetScreenY), waiting = pointOf(red->Grip);

    // The red clip is taken to the black one's terminal. It must not attach and has to return to
    // where it waited.
    game.drag(waiting, pointOf(black->Terminal) + belowByAFinger);
    game.play(0.3);
    EXPECT_FALSE(red->attached);
    EXPECT_LT(distance(pointOf(red->Grip), waiting), 1);

    for (auto& clip : {black, red}) {
        vec2 from = pointOf(clip->Grip), to = pointOf(clip->Terminal) + belowByAFinger;
        // A factor of 1.8 overshoots: for a way of 100 the finger ends at 180. Within 0.05 it
        // passes the terminal between frames, and the clip still has to catch.
        game.drag(from, mix(from, to, 1.8f), 0.05);
        EXPECT_TRUE(clip->attached) << "a flick right across the terminal";
    }
    ASSERT_EQ(game.run("hold ElectricLeftBtn for 1.2 \n wait 1"), "");
    // Holding for 1.2 gives 0.6, so the charge grows by 0.5 a second and is kept while nothing is
    // held. Another 0.9 on the other button adds 0.45, which is enough to finish.
    EXPECT_NEAR(tool->CurPercent, 0.6f, 0.03f);
    EXPECT_FALSE(sounds().audible("_Sounds/chongdian"));
    ASSERT_EQ(game.run("hold ElectricRightBtn for 0.9"), "");
    EXPECT_TRUE(tool->SelfOpe->IsFinished);
    EXPECT_TRUE(bay().ElectricProgress->active());
}

TEST(BayTools, AnAirFilterMovesOnlyUnderAFingerThatTookIt) {
    RepairGame game;
    ASSERT_EQ(game.run("repair 1031000 ChangeAirChip \n wait tool ChangeAirChip step 0"), "");
    auto tool = game.tool<ComOpeBaseChangeAirChip>();
    auto worn = bay().AirChipModels[0], fresh = bay().AirChipModels[1];
    game.tapAt({384, 250});
    game.pressAt(pointOf(tool->CoverCollider));
    // A press alone does not open the lid, however long it lasts; the step moves on after the
    // release.
    game.play(1);
    EXPECT_EQ(tool->CurStep, tool->lidShut);
    game.release();
    ASSERT_TRUE(game.playUntil([&] { return tool->CurStep == tool->draggingOut; }));

    vec2 waiting = pointOf(worn);
    // The first drag starts beside the filter and passes it without taking it. The second takes it
    // but stops short of the bin, so it goes back to its place.
    game.drag({700, 900}, {384, 1100});
    game.drag(waiting, waiting + vec2(0, 150));
    game.play(0.3);
    EXPECT_LT(distance(pointOf(worn), waiting), 1);

    game.pressAt(waiting);
    // The finger stays down while the old filter falls and the new one appears, so the next move
    // is made by a finger that never took the new one.
    game.moveFinger({384, 1340}, 0.05);
    ASSERT_TRUE(game.playUntil([&] { return tool->CurStep == tool->draggingIn; }));
    waiting = pointOf(fresh);
    game.moveFinger({384, 700}, 0.3);
    game.release();
    EXPECT_EQ(pointOf(fresh), waiting) << "that finger had taken the old one";
    EXPECT_EQ(game.run("finish repair"), "");
}

TEST(BayTools, OnACarWithoutABayTheyCountAsDone) {
    RepairGame game;
    game.launch();
    for (const auto& [type, configuration] : GameData::AllCarConfigurationDic) {
        // Cars with a bay are left to the tests above. On the rest the six have no engine to work
        // on, and the repair has to finish without a single gesture.
        if (configuration.CarType == 0) continue;
        ASSERT_EQ(game.run("repair " + type + " " + allSix + " \n finish repair"), "");
        EXPECT_TRUE(GameData::CurCar->IsClear()) << type;
    }
}
