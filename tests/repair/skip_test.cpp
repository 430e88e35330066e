/*
 * Plays repairs from the boot on and checks what a skip costs, when it is offered and what it
 * leaves behind. The quick tests tap the key on offer and then compare currencies, popups and
 * sounds. The slow one calls the skip in the middle of a tool and compares the car with one that
 * the scene has built anew. They share startAtLevel, which sets level, cards and gems before the
 * repair begins, so that the offer is made from those numbers.
 */
#include "core/scene_id.h"
#include "core/tables/progress_tables.h"
#include "framework/game/game_manager.h"
#include "support/repair_game.h"
#include <gtest/gtest.h>

namespace {
/// Leaves the game in the frame in which the first tool is made.
void startAtLevel(RepairGame& game, int level, float cards, float gems, std::string tools = "Bubble Water") {
    ASSERT_EQ(game.run("boot"), "");

    // The level follows from popularity, so the sum that the table names for that level is stored
    // instead of the level itself.
    ZubKeys::SetCurrency("Popularity", float(GameData::AllPopularityLvDic.at(level).CarPopularity));
    ZubKeys::SetCurrency("CardRepair", cards);
    ZubKeys::SetCurrency("Gem", gems);
    ASSERT_EQ(game.run("repair 1001000 " + tools + " Ignition"), "");
    // Waits for the first tool to exist, since the skip is tested against a tool at work.
    ASSERT_TRUE(game.playUntil([&] { return bool(game.room()->CurOpeBase); }));
}

/// Of all that tools move on the outside.
std::vector<vec3> posesOfParts(const GameCarHandler& car) {
    // The results are compared index by index, so the order must be the same for both cars;
    // positions and directions can share the list because only their distance counts.
    return {worldPosition(car.ModBody), worldPosition(car.ModBumper), forwardOf(car.ModHood),
            forwardOf(car.CarModelRoot), worldPosition(car.CreateRoot_WheelHub[0]->child(0))};
}
}

TEST(RepairSkip, TakesTheBestPayOnceAndFinishesEverything) {
    struct Case {
        float cards, gems;
        std::string key;
        float cardsLeft, gemsLeft;
    };
    // The cases go down the order of payment. One card is taken although 100 gems are there; 7
    // gems become 4, so the price is 3; exactly 3 are enough; with 2 the video is offered and the
    // gems stay.
    for (const Case& pay : {Case{2, 100, "CardBtn", 1, 100}, Case{0, 7, "GemBtn", 0, 4}, Case{0, 3, "GemBtn", 0, 0},
                            Case{0, 2, "SkipVideoBtn", 0, 2}}) {
        SCOPED_TRACE(pay.key);
        RepairGame game;
        startAtLevel(game, 3, pay.cards, pay.gems);
        game.play(0.3);
        ASSERT_TRUE(game.tap(pay.key));
        game.play(0.12);
        ZubEvents::handleUiButtonEvent(pay.key);  // a second tap, while the bar slides away
        EXPECT_TRUE(GameData::CurCar->IsClear());
        EXPECT_FALSE(game.room()->CurOpeBase);
        EXPECT_EQ(ui::isVisible("GameMixCardUsePopup"), pay.key == "CardBtn");
        ASSERT_EQ(game.run("wait reachable EndRepairBtn within 30"), "");
        EXPECT_EQ(ZubKeys::GetCurrency("CardRepair"), pay.cardsLeft);
        EXPECT_EQ(ZubKeys::GetCurrency("Gem"), pay.gemsLeft);
        // Started once in spite of two taps, which shows that the second tap did not run the skip
        // again.
        EXPECT_EQ(sounds().timesStarted("_Sounds/sahua"), 1);
        EXPECT_TRUE(Repair::FinishedOpes.empty());
    }
}

TEST(RepairSkip, IsNotOfferedBeforeLevelThreeNorForTheIgnition) {
    {
        RepairGame game;
        startAtLevel(game, 2, 0, 10);
        EXPECT_EQ(game.run("wait 1 \n expect not reachable GemBtn"), "");
    }
    RepairGame game;
    startAtLevel(game, 3, 0, 10);
    // Plays both default tools, so that the ignition is the tool in hand; gems would still
    // suffice, yet the key has to be gone.
    EXPECT_EQ(game.run("wait reachable GemBtn \n play tool fast \n play tool fast \n wait tool Ignition \n wait 0.3 \n"
                       "expect not reachable GemBtn"),
              "");
}

TEST(SlowRepairSkip, LeavesAWholeCarAndAnEmptyScreenAtAnyMomentOfAnyTool) {
    // Thirteen tools at six moments make 78 games, each with a single tool before the ignition.
    for (std::string tool : {"Bubble", "Water", "SheetMetal", "Rust", "Scratch", "ChangeBumper", "ChangeWheel",
                             "AddOil", "GlassWater", "ChangeAirChip", "ChangeOilChip", "AddElectricity", "AntiFreeze"})
        for (double moment : {0.4, 1.5, 3.0, 4.5, 6.0, 8.0}) {
            SCOPED_TRACE(formatText("{0} after {1} s", tool, moment));
            RepairGame game;
            startAtLevel(game, 3, 0, 10, tool);
            ASSERT_EQ(game.run(formatText("play tool for {0}", moment)), "");
            // Called directly, so the test does not depend on a key being reachable at this
            // moment.
            game.room()->OnSkipRvResEvent(GameRepairRoomManager::SkipPayment::video);
            ASSERT_EQ(game.run("wait shown GameEvaluatePopup"), "");
            // A tool cut short must not stay behind under the camera, nor keep touches blocked.
            EXPECT_FALSE(game.room()->MainCam->node().findBelow<ComOpeBase>());
            EXPECT_TRUE(ui::takesTouches());
            // Taken before the scene is entered again, because the car is replaced there.
            auto skipped = posesOfParts(*game.car());

            GameManager::EnterScene(SceneId::Repair);  // builds the finished car anew
            game.finishLoading();
            game.play(1);
            auto whole = posesOfParts(*game.car());
            for (size_t part = 0; part < whole.size(); ++part)
                EXPECT_LT(distance(skipped[part], whole[part]), 0.005) << part;
        }
}
