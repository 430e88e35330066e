/*
 * Drives the debug popup of cheats in a launched game and checks what its keys do to the game's
 * state. Most tests write into a text field with fill, press keys through playScript or game.tap,
 * and then read GameData or a sibling class; an empty string from playScript means that the script
 * went through. Keys are grouped under tabs, so a script taps the tab before it taps a key there.
 * Two tests at the end of the helpers' range stand apart: the frame counter and the monkey's
 * search for leftovers build their own games.
 */
#include "core/game_config.h"
#include "core/game_data.h"
#include "core/market/market.h"
#include "core/messages/messages.h"
#include "core/scene_id.h"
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
// The game has to be launched before the popup can be opened in it, and every test then starts
// with the panel showing.
struct CheatPanel : testing::Test {
    void SetUp() override {
        game.launch();
        panel = openPopup("_Popup/GameStartPopup");
        ASSERT_TRUE(game.popupOpen("GameStartPopup"));
    }
    // Sets the value of the text field below the named node directly, without going through
    // touches or typing.
    void fill(const std::string& field, const std::string& value) {
        panel->findNode(field)->findBelow<TextField>()->value = value;
    }

    LaunchedGame game;
    // Turns false once the popup's node is gone, which a test below uses to see the panel close.
    Ref<Node> panel;
};
}

TEST_F(CheatPanel, AddsOnlyPlainNumbersAndShiftsTheClock) {
    // Read once before the loop: the first entry adds 1000, and the refused ones after it must
    // leave both the balance and the shown sum at that.
    float before = ZubKeys::GetCurrency("Gold");
    for (auto typed : {"1000", "nan", "inf", "0x10", "1e99", ""}) {
        fill("AddGoldText", typed);
        ASSERT_EQ(playScript(game, "tap AddCoin \n wait 0.2 \n expect value AddCoinSum = 1000"), "") << typed;
        EXPECT_EQ(ZubKeys::GetCurrency("Gold"), before + 1000) << typed;
    }
    // One day and two hours are 86400 + 7200 = 93600 seconds.
    fill("DayText", "1");
    fill("HourText", "2");
    ASSERT_EQ(playScript(game, "tap ClockTab \n tap SetTimeOffset \n tap ChangeFtue"), "");
    EXPECT_EQ(GameData::TimeOffset, 93600);

    GameData::CurFtueStep = 90001;
    EXPECT_EQ(playScript(game, "tap FtueToggle \n tap OkBtn \n expect value CurFtueStep = 100000"), "");
}

TEST_F(CheatPanel, FillsTheShelfOfPartsAndJumpsToTuningWithACarThatIsNotKept) {
    GameData::SetPartAmount("20001", 2);
    // Amounts stay between 0 and 999999, and each step goes on from the last: 2 - 5 gives 0, the
    // largest int then gives 999999, and taking away 999996 leaves 3.
    for (auto [typed, owned] : {std::pair{"-5", 0}, {"2147483647", 999999}, {"-999996", 3}}) {
        fill("AddRefitText", typed);
        ASSERT_EQ(playScript(game, "tap AddRefit \n wait 0.2"), "");
        EXPECT_EQ(GameData::GetPartAmount("20001"), owned);
    }
    fill("CarIdText", "1020000");
    EXPECT_EQ(playScript(game, "tap JumpTab \n tap GoRefitBtn \n tap GameRefitUiItem_2 \n tap BtnBuyYes \n"
                               "expect fitted 30002 \n tap BtnOk \n wait not scene Repair"),
              "");
    // The car was made for the visit to the tuning room alone and must not end up among the
    // player's saved cars.
    EXPECT_TRUE(GameData::SaveData->AllCarDic.empty());
}

TEST_F(CheatPanel, JumpsIntoTheWorkshopWithTheChosenRepairs) {
    // No car type is called 7, so the key logs the id and the room stays as it is. The Bubble
    // toggle tapped here stays on for the second attempt.
    fill("CarIdText", "7");
    ASSERT_EQ(playScript(game, "tap JumpTab \n tap Bubble \n tap GoRepairBtn \n expect log \"[7]\" \n wait 0.2"), "");
    EXPECT_TRUE(GameManager::inScene(SceneId::CarsSell));

    fill("CarIdText", "1001000");
    ASSERT_EQ(
        playScript(game, "tap GoRepairBtn \n wait scene Repair \n wait 0.3 \n expect value DebugOpeToggleOn0 = 1"), "");
    EXPECT_EQ(GameData::CurCar->AllOpeList.size(), 2u);
    // The panel closes itself after the jump, within a second of game time.
    EXPECT_TRUE(game.playUntil([&] { return !panel; }, 1));
}

TEST_F(CheatPanel, HasAKeyForEveryCommand) {
    // No tab is tapped first, so the keys must exist from the opening on, whichever tab is
    // showing. EXPECT lets one run name every key that is missing.
    for (auto key : {"AddCoin",
                     "AddGem",
                     "AddPopularity",
                     "AddRvTicket",
                     "AddCardBroken",
                     "AddCardRepair",
                     "AddCard5Star",
                     "AddFiveStarCarBtn",
                     "AddRefit",
                     "AddMessage",
                     "RmMessage",
                     "CleanMessage",
                     "AddAllMessage",
                     "AddDialogOrder",
                     "AddWinNum",
                     "AddFireworks",
                     "UpdateModelWorkerProgress",
                     "UnLockAllCarKing",
                     "GoRepairBtn",
                     "GoRefitBtn",
                     "GoRunBtn",
                     "GoBuyCarBtn",
                     "CarSpace1",
                     "SetCarRaceLevel",
                     "ChangeFtue",
                     "AbtestChange",
                     "SetTimeOffset",
                     "PageAdDuration",
                     "RaceSteer",
                     "RmTexture",
                     "ShakeOne",
                     "ClearEarnBtn",
                     "ClearCostBtn",
                     "OpenMessageAndCars",
                     "CloseMessageAndCars",
                     "OkBtn"})
        EXPECT_TRUE(panel->findNode(key)) << key;
}

TEST_F(CheatPanel, AddsAndRemovesChats) {
    ASSERT_EQ(playScript(game, "tap ChatTab \n tap AddAllMessage \n tap AddDialogOrder"), "");
    EXPECT_TRUE(Messages::isListed("S_Fat"));
    EXPECT_EQ(GameData::MixOrderFinishNum, 1);
    fill("RmDialogText", "S_Fat");
    fill("AddDialogText", "none");
    ASSERT_EQ(playScript(game, "tap RmMessage \n tap AddMessage \n expect log \"no chat\""), "");
    // Both halves must be false: S_Fat has gone, while the other chats are still listed and the
    // unknown name has not cleared them.
    EXPECT_FALSE(Messages::isListed("S_Fat") || GameData::MessageItemList.empty());
    ASSERT_EQ(playScript(game, "tap CleanMessage"), "");
    EXPECT_TRUE(GameData::MessageItemList.empty());
}

TEST_F(CheatPanel, TakesOnlyTheFourGroupsAndOnlyAnIconsName) {
    ASSERT_EQ(playScript(game, "tap ServiceTab"), "");
    for (auto name : {"ico_1_2.png", "photo.png", "../ico_1_2.png"}) savedFiles().write(name, "x");
    // The valid group comes first, so the refused e and ab must leave c standing. Of the icons
    // just ico_1_2 is deleted; photo is no icon's name, and the third holds a path.
    for (auto [group, icon] : {std::pair("c", "photo"), {"e", "../ico_1_2"}, {"ab", "ico_1_2"}}) {
        fill("AbtestText", group);
        fill("RvDurationText", icon);
        ASSERT_EQ(playScript(game, "tap AbtestChange \n tap RmTexture \n wait 0.2"), "");
    }
    EXPECT_EQ(GameData::AbtestValue.get(), "c");
    EXPECT_EQ(savedFiles().list(".png"), (std::vector<std::string>{"../ico_1_2.png", "photo.png"}));

    fill("PageAdsDurationText", "45");
    fill("CarSpaceTxt", "2");
    fill("ChangeCarSpaceTxt", "5");
    int told = 0;
    // Packs both arguments into one number, so that swapped ones would show: offer 2 with 5 stars
    // gives 25, the reverse 52.
    Market::SetCarStarAc.add(panel.get(), [&](int offer, int stars) { told = offer * 10 + stars; });
    ASSERT_EQ(playScript(game, "tap PageAdDuration \n tap JumpTab \n tap CarSpace1"), "");
    EXPECT_EQ(GameManager::PageAdsDuration(), 45);
    EXPECT_EQ(told, 25);
}

TEST_F(CheatPanel, OnlyTheEighthQuickTapStartsTheCrashTest) {
    ASSERT_EQ(playScript(game, "tap ToolTab"), "");
    auto key = panel->findNode("CrashBtn")->find<Touchable>();
    key->node().show();
    // Waits long enough for an earlier row of taps to lapse, then taps every half second and tells
    // whether touches are now locked.
    auto locksAfter = [&](int taps) {
        game.play(0.9);
        for (; taps > 0; --taps) {
            key->tap();
            game.play(0.5);
        }
        return !ui::takesTouches();
    };
    EXPECT_FALSE(locksAfter(7));
    // Fourteen taps have been made by now, but the pause between the rows starts the count again.
    EXPECT_FALSE(locksAfter(7));
    EXPECT_TRUE(locksAfter(8));
    // With the half second played after the eighth tap this makes 5.2 seconds, by which time the
    // lock must be lifted.
    game.play(4.7);
    EXPECT_TRUE(ui::takesTouches());
}

TEST(FrameCounter, ShowsTheMeanRateInGameTime) {
    const struct {
        float rate, scale;
        const char* shown;
    } cases[] = {{60, 1, "60"}, {60, 0.5f, "30"}, {60, 0, "00"}, {7.9f, 1, "07"}, {900, 1, "300"}};
    // The rate is multiplied by the clock's scale, cut to a whole number and padded to two digits:
    // 60 at half speed shows 30, and 7.9 shows 07. The display stops at 300.
    for (auto& each : cases) {
        TestGame game;
        game.addFile("Counter.xml", R"(<Box><Text name="Rate" code="ComFPSCounter"/></Box>)");
        createTemplate("Counter");
        game.frames(2);
        world().clocks.scale = each.scale;
        Display::refreshed(0);
        // Feeds about one second of pictures, for example 60 of 1/60 second each.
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
    // A new game for each case keeps one case's damage out of the next.
    for (auto& each : cases) {
        LaunchedGame game;
        game.launch();
        each.spoil();
        std::string failure = playScript(game, "monkey 1");
        // With input locked the monkey may give up because no touch gets through, before it
        // compares anything; that counts as noticing too.
        bool blocked = world().inputLocks > 0 && failure.find("no touch has been taken") != failure.npos;
        EXPECT_TRUE(blocked || failure.find(each.words) != failure.npos) << failure;
    }
}

TEST_F(CheatPanel, SetsOnlyEvenHigherRaceLevelsAndTheSteering) {
    ASSERT_EQ(playScript(game, "tap RaceTab"), "");
    // Odd, lower and empty entries leave the level at 6; 8 is even and higher, so it is taken.
    for (auto [typed, reached] : {std::pair{"6", 6}, {"7", 6}, {"4", 6}, {"", 6}, {"8", 8}}) {
        fill("CarRaceLevel", typed);
        ASSERT_EQ(playScript(game, "tap SetCarRaceLevel \n wait 0.2"), "");
        EXPECT_EQ(GameData::GetLevelId(), reached) << typed;
    }
    fill("RaceSteerLimitText", "-0.5");
    ASSERT_EQ(playScript(game, "tap RaceSteer \n tap AddWinNum"), "");
    // The one number typed gives both ends of the range, mirrored around zero.
    EXPECT_EQ(GameConfig::Instance().SteerBrakeLimit, vec2(-0.5f, 0.5f));
    EXPECT_EQ(GameConfig::Instance().SteerAddSpeed, 7);
    EXPECT_EQ(Tasks::GetAchievementNum(GameAchievementType::CompetitionWinCount), 10);
}

TEST_F(CheatPanel, GivesACarOfFiveStarsAndEachKingCarOnce) {
    auto& cars = GameData::SaveData->AllCarDic;
    fill("FiveStarCarIdText", "1012000");
    ASSERT_TRUE(game.tap("AddFiveStarCarBtn"));
    ASSERT_EQ(cars.size(), 1u);
    EXPECT_EQ(cars.begin()->second->Stars(), 5);

    // The second round must add nothing, as the king cars are owned by then. The 1 is the
    // five-star car from above.
    for (int round = 0; round < 2; ++round) {
        game.play(0.2);
        ASSERT_TRUE(game.tap("UnLockAllCarKing"));
        EXPECT_EQ(cars.size(), 1 + GameData::AllCarKingTypeDic.size() - 3)
            << "all but the three of five different cars";
    }
}
