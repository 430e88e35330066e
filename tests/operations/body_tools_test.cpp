// What holds for all tools on the body.
#include "core/tables/car_tables.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"
#include "support/repair_game.h"
#include <gtest/gtest.h>

namespace {
using enum OpeType;
constexpr int rosterShares = 8;  ///< so that tests can run side by side

// The keys are copied into strings, so the list does not depend on the local game, which is gone
// when the function returns.
std::vector<std::string> allCarTypes() {
    LoadedGame game;
    std::vector<std::string> types;
    for (const auto& [type, configuration] : GameData::AllCarConfigurationDic) types.push_back(type);
    return types;
}

// The shares must be exactly 1 and the dents exactly 0, because a tool has to bring its work to
// the very end and not merely close to it. A wheel counts as mounted when it is the first child of
// its hub and sits at the hub's origin.
void expectWholeBody(GameCarHandler& car) {
    for (OpeType type : {Water, Rust, Scratch}) EXPECT_EQ(car.treatedShare(type), 1) << nameOf(type);
    for (int dent : {0, 1, 2}) EXPECT_EQ(car.PaintHandlerBody->getBlendShapeWeight(dent), 0);
    for (Node* hub : car.CreateRoot_WheelHub) {
        EXPECT_EQ(hub->child(0)->name, "Wheel");
        EXPECT_EQ(hub->child(0)->position, vec3(0));
    }
    // A car without a bumper handler ends here, as the lines below read through that pointer.
    if (!car.PaintHandlerBumper) return;
    EXPECT_EQ(car.PaintHandlerBumper->getBlendShapeWeight(0), 0);
    EXPECT_EQ(car.ModBumper->angles, vec3(0));
}

class BodyToolsOnTheRoster : public testing::TestWithParam<int> {};
}

// The parameter is the first index of a share and the loop steps by the number of shares, so each
// car falls into exactly one share: share 3 takes cars 3, 11, 19 and so on. A share that starts
// beyond the list does nothing.
TEST_P(BodyToolsOnTheRoster, EachEndsOnEveryCar) {
    const char* paces[] = {"fast", "slow", "fast choppy", "", "slow choppy"};
    auto types = allCarTypes();
    for (size_t index = GetParam(); index < types.size(); index += rosterShares) {
        // The divisors 3, 4 and 5 have no common factor, so neighbouring cars get different mixes
        // of dent, wheel and pace. Car 14 gets dent 2, wheel 2 and the pace "slow choppy".
        std::string script = formatText("repair {0} Bubble Water ChangeBumper SheetMetal:{1} Rust:{1} Scratch:{1} "
                                        "ChangeWheel:{2} \n finish repair {3}",
                                        types[index], index % 3, index % 4, paces[index % std::size(paces)]);
        SCOPED_TRACE(script);
        RepairGame game;
        ASSERT_EQ(game.run(script), "");
        // Seven is the number of jobs named before Ignition would come, from Bubble to
        // ChangeWheel. A human powered car may do with two.
        EXPECT_GE(Repair::FinishedOpes.size(), game.car()->isHumanPowered() ? 2u : 7u);
        expectWholeBody(*game.car());
    }
}
INSTANTIATE_TEST_SUITE_P(Slow, BodyToolsOnTheRoster, testing::Range(0, rosterShares));

TEST(BodyTools, ASkipInTheMiddleOfTheWorkLeavesAWholeCarAndNothingElse) {
    const std::pair<const char*, float> moments[] = {{"Bubble Water", 8},  {"Rust Scratch", 2.5f}, {"SheetMetal", 1.9f},
                                                     {"ChangeBumper", 4},  {"ChangeBumper", 7},    {"ChangeWheel", 5},
                                                     {"ChangeWheel", 6.6f}};
    for (auto [work, seconds] : moments) {
        SCOPED_TRACE(formatText("{0} after {1} s", work, seconds));
        RepairGame game;
        ASSERT_EQ(game.run("boot"), "");
        ZubKeys::SetCurrency(ZubKeys::PopKey, float(GameData::AllPopularityLvDic.at(3).CarPopularity));
        ASSERT_EQ(game.run(formatText("repair 1001000 {0} Ignition", work)), "");
        auto room = game.room();
        // Seat and number of bodies are taken before the work begins, so that after the skip a
        // part left lying about or a displaced bumper shows as a difference.
        vec3 seat = game.car()->ModBumper->position;
        size_t bodies = room->node().findAll<Body>().size();
        // The seconds of the table count from the start of the work, not from the tool's coming
        // in.
        ASSERT_TRUE(game.playUntil([&] { return room->CurOpeBase && room->CurOpeBase->started(); }, 20));
        ASSERT_EQ(game.run(formatText("play tool for {0}", seconds)), "");
        ASSERT_TRUE(room->canSkip());
        // The skip comes while the tool is still at work, and the second after it gives the room
        // time to clear up.
        room->OnSkipRvResEvent(GameRepairRoomManager::SkipPayment::card);
        game.play(1);
        expectWholeBody(*game.car());
        EXPECT_EQ(game.car()->ModBumper->position, seat);
        EXPECT_EQ(room->node().findAll<Body>().size(), bodies);
        EXPECT_EQ(game.run("expect gone ComHandTip and not sound _Sounds/paopao and not sound _Sounds/chuxiu"), "");
        EXPECT_EQ(game.faults(), 0);
    }
}
