// Every car of the roster through every operation that it may get, played with real touches.
#include "core/scene_id.h"
#include "support/repair_game.h"
#include <gtest/gtest.h>

namespace {
constexpr int shares = 4;  // of the roster, so that they can run side by side

/// The places of the wound and the wheel go round with `variant`.
std::string allOperations(const CarConfiguration& car, int variant) {
    std::string bay = "AddOil GlassWater ChangeAirChip ChangeOilChip AddElectricity AntiFreeze";
    // Variant 5, for example, puts the body work at place 2 and the wheel at place 1. Cars that do
    // not run on fuel get an empty string for the bay.
    return formatText("Bubble Water SheetMetal:{0} Rust:{0} Scratch:{0} ChangeBumper {1} ChangeWheel:{2} Ignition",
                      variant % 3, car.CarType == CarConfiguration::Fuel ? bay : "", variant % 4);
}

std::vector<CarConfiguration> roster() {
    LoadedGame books;
    // Holds copies, because the loaded game and its tables end with this function, before a
    // RepairGame starts its own.
    std::vector<CarConfiguration> cars;
    for (auto& [type, car] : GameData::AllCarConfigurationDic) cars.push_back(car);
    return cars;
}

void expectRepaired(const CarConfiguration& car, int variant, const std::string& pace) {
    std::string script = "repair " + car.Type + " " + allOperations(car, variant) + "\n finish repair " + pace;
    SCOPED_TRACE(script);
    RepairGame game;
    ASSERT_EQ(game.run(script + "\n wait shown GameEvaluatePopup"), "");
    EXPECT_TRUE(GameData::CurCar->IsClear());
    // Human-powered cars may finish fewer operations than they list, so the count is not compared
    // for them.
    if (car.CarType != CarConfiguration::HumanPowered)
        EXPECT_EQ(Repair::FinishedOpes.size(), GameData::CurCar->AllOpeList.size()) << "a tool refused the car";
    EXPECT_EQ(game.eventsSent("Repair_car"), std::ssize(Repair::FinishedOpes));
}

class Roster : public testing::TestWithParam<int> {};
}

TEST_P(Roster, EveryCarTakesEveryOperation) {
    const char* paces[] = {"", "fast", "slow choppy", "fast choppy", "slow"};
    auto cars = roster();
    ASSERT_GT(cars.size(), 30u);
    // Share 1 takes cars 1, 5, 9 and so on; car 5 gets variant 2 and pace 0. Steps of four through
    // five paces meet all of them within five cars, and more than 30 cars give each share at least
    // seven.
    for (int index = GetParam(); index < std::ssize(cars); index += shares)
        expectRepaired(cars[index], index / shares + GetParam(), paces[index % std::size(paces)]);
}
INSTANTIATE_TEST_SUITE_P(Slow, Roster, testing::Range(0, shares));

TEST(WholeRepair, AllToolsFollowOneAnother) { expectRepaired(roster().front(), 1, "fast"); }

TEST(WholeRepair, PlacesThatNoCarHasStopNothing) {
    // No place, one too high and one below zero. With the odd colour and operation type below, the
    // repair must still run through to the evaluation.
    for (std::vector<int> places : {std::vector<int>{}, {7}, {-1}}) {
        RepairGame game;
        game.launch(SceneId::Repair, RepairGame::tutorialOver, [&] {
            using enum OpeType;
            GameData::CurCar = LoadedGame::ownCar();
            GameData::CurCar->ColorIndex = 99;
            for (OpeType type : {Water, SheetMetal, Rust, Scratch, ChangeWheel, OpeType(77)})
                GameData::CurCar->AllOpeList.push_back(std::make_shared<OpeData>(OpeData{type, 99, false, places}));
        });
        EXPECT_EQ(game.run("finish repair fast \n wait shown GameEvaluatePopup"), "");
    }
}
