#include "core/game_config.h"
#include "core/game_data.h"
#include "core/tables/task_tables.h"
#include "core/tasks/tasks.h"
#include "engine/device/display.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "framework/widgets/ui_layer.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
struct CheatPanel : testing::Test {
    void SetUp() override {
        game.launch();
        panel = openPopup("_Popup/GameStartPopup");
        ASSERT_TRUE(game.popupOpen("GameStartPopup"));
    }
    void fill(const std::string& field, const std::string& value) {
        panel->findNode(field)->findBelow<TextField>()->value = value;
    }

    LaunchedGame game;
    Ref<Node> panel;
};
}

TEST_F(CheatPanel, AddsOnlyPlainNumbersAndShiftsTheClock) {
    float before = ZubKeys::GetCurrency("Gold");
    for (auto typed : {"1000", "nan", "inf", "0x10", "1e99", ""}) {
        fill("AddGoldText", typed);
        ASSERT_EQ(playScript(game, "tap AddCoin \n wait 0.2 \n expect value AddCoinSum = 1000"), "") << typed;
        EXPECT_EQ(ZubKeys::GetCurrency("Gold"), before + 1000) << typed;
    }
    fill("DayText", "1");
    fill("HourText", "2");
    ASSERT_EQ(playScript(game, "tap ClockTab \n tap SetTimeOffset \n tap ChangeFtue"), "");
    EXPECT_EQ(GameData::TimeOffset, 93600);

    GameData::CurFtueStep = 90001;
    EXPECT_EQ(playScript(game, "tap FtueToggle \n tap OkBtn \n expect value CurFtueStep = 100000"), "");
}

TEST_F(CheatPanel, FillsTheShelfOfPartsAndJumpsToTuningWithACarThatIsNotKept) {
    GameData::SetPartAmount("20001", 2);
    for (auto [typed, owned] : {std::pair{"-5", 0}, {"2147483647", 999999}, {"-999996", 3}}) {
        fill("AddRefitText", typed);
        ASSERT_EQ(playScript(game, "tap AddRefit \n wait 0.2"), "");
        EXPECT_EQ(GameData::GetPartAmount("20001"), owned);
    }
    fill("CarIdText", "1020000");
    EXPECT_EQ(playScript(game, "tap JumpTab \n tap GoRefitBtn \n tap GameRefitUiItem_2 \n tap BtnBuyYes \n"
                               "expect fitted 30002 \n tap BtnOk \n wait not scene Repair"),
              "");
    EXPECT_TRUE(GameData::SaveData->AllCarDic.empty());
}

TEST_F(CheatPanel, JumpsIntoTheWorkshopWithTheChosenRepairs) {
    fill("CarIdText", "7");
    ASSERT_EQ(playScript(game, "tap JumpTab \n tap Bubble \n tap GoRepairBtn \n expect log \"[7]\" \n wait 0.2"), "");
    EXPECT_TRUE(GameManager::inScene(SceneId::CarsSell));

    fill("CarIdText", "1001000");
    ASSERT_EQ(playScript(game, "tap GoRepairBtn \n wait scene Repair \n expect value DebugOpeToggleOn0 = 1"), "");
    EXPECT_EQ(GameData::CurCar->AllOpeList.size(), 2u);
    EXPECT_FALSE(panel);
}

TEST(FrameCounter, ShowsTheMeanRateInGameTime) {
    const struct {
        float rate, scale;
        const char* shown;
    } cases[] = {{60, 1, "60"}, {60, 0.5f, "30"}, {60, 0, "00"}, {7.9f, 1, "07"}, {900, 1, "300"}};
    for (auto& each : cases) {
        TestGame game;
        game.addFile("Counter.xml", R"(<Box><Text name="Rate" code="ComFPSCounter"/></Box>)");
        createTemplate("Counter");
        game.frames(2);
        world().clocks.scale = each.scale;
        Display::refreshed(0);
        for (int picture = 0; picture < each.rate; ++picture) Display::refreshed(1 / each.rate);
        EXPECT_EQ(game.text("Rate"), each.shown);
    }
}

TEST(SlowMonkey, NoticesWhatIsLeftBehind) {
    const struct {
        void (*spoil)();
        const char* words;
    } cases[] = {{[] { ++world().inputLocks; }, "input locks"},
                 {[] { ZubUiLayer::SetAsTopLayerByGroup("TopCenter", 90); }, "layers differ"},
                 {[] { ZubDialogManager::uiParent()->addChild("Crumb"); }, "Crumb is left over"}};
    for (auto& each : cases) {
        LaunchedGame game;
        game.launch();
        each.spoil();
        std::string failure = playScript(game, "monkey 1");
        bool blocked = world().inputLocks > 0 && failure.find("no touch has been taken") != failure.npos;
        EXPECT_TRUE(blocked || failure.find(each.words) != failure.npos) << failure;
    }
}

TEST_F(CheatPanel, SetsOnlyEvenHigherRaceLevelsAndTheSteering) {
    ASSERT_EQ(playScript(game, "tap RaceTab"), "");
    for (auto [typed, reached] : {std::pair{"6", 6}, {"7", 6}, {"4", 6}, {"", 6}, {"8", 8}}) {
        fill("CarRaceLevel", typed);
        ASSERT_EQ(playScript(game, "tap SetCarRaceLevel \n wait 0.2"), "");
        EXPECT_EQ(GameData::GetLevelId(), reached) << typed;
    }
    fill("RaceSteerLimitText", "-0.5");
    ASSERT_EQ(playScript(game, "tap RaceSteer \n tap AddWinNum"), "");
    EXPECT_EQ(GameConfig::Instance().SteerBrakeLimit, vec2(-0.5f, 0.5f));
    EXPECT_EQ(GameConfig::Instance().SteerAddSpeed, 7);
    EXPECT_EQ(Tasks::GetAchievementNum(GameAchievementType::CompetitionWinCount), 10);
}
