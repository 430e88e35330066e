/*
 * Exercises three timed events: the launcher's charges and prizes, the refuelling record and the
 * winter chats. Each test makes its own LoadedGame, sets statics or writes a file's text, calls
 * the event's functions and reads the outcome back from statics, the key store or saved files. The
 * file tests also feed in damaged text and expect usable data in return.
 */
#include "core/activities/fireworks.h"
#include "core/activities/refuel.h"
#include "core/activities/winter.h"
#include "core/cars/king_cars.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>
#include <map>

namespace {
TEST(FireworkRules, ChargesComeBackByTheMinuteAndOnlyAFullLauncherRestartsTheClock) {
    const struct {
        int charges, secondsAgo, spent, chargesAfter, secondsLeft;
    } cases[] = {{2, 600, 0, 5, 0}, {3, 59, 1, 2, 1}, {5, 59, 1, 4, 60}, {0, 130, 0, 2, 50}, {1, -30, 0, 1, 60}};
    // A charge takes 60 seconds. From 0 charges, 130 seconds give 2 and leave 50 to wait; 2
    // charges after 600 seconds stop at 5 with no wait. Spending from 3 keeps the running minute
    // (1 second left), while spending from a full 5 starts a new one (60). A start time 30 seconds
    // in the future counts as now.
    for (auto each : cases) {
        LoadedGame game;
        GameData::CurFireworks = each.charges;
        GameData::FireworksDateTime = GameData::NowTime() - each.secondsAgo;
        Fireworks::AddFireworks(-each.spent);
        EXPECT_EQ(Fireworks::refill().secondsLeft, each.secondsLeft) << each.charges;
        EXPECT_EQ(GameData::CurFireworks, each.chargesAfter) << each.charges;
    }
}

TEST(FireworkRules, TheEightyEighthLaunchAloneBringsTheCarAndNoCash) {
    LoadedGame game;
    std::map<int, int> drops;
    for (int launch = 1; launch <= 300; ++launch) {
        EXPECT_EQ(Fireworks::launch(), launch == 88);
        // These ten extra draws stay out of the tally, so drops still holds one entry per launch,
        // 300 in all.
        for (int again = 0; again < 10 && launch == 88; ++again) EXPECT_EQ(Fireworks::dropCash(), 0);
        ++drops[Fireworks::dropCash()];
    }
    EXPECT_EQ(drops.size(), 4u);
    EXPECT_NEAR(drops[0], 150, 30);
    // Holds only if the save starts without Gold and dropCash itself credits what it returns.
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 88 * drops[88] + 888 * drops[888] + 8888 * drops[8888]);
    ASSERT_EQ(GameData::SaveData->AllCarDic.size(), 1u);
    CarPtr car = GameData::SaveData->AllCarDic.begin()->second;
    EXPECT_EQ(std::tuple(car->Type, car->TrumpIndex, car->IsRefit), std::tuple("1035000", 0, true));
}

TEST(FireworkRules, EachKindComesTwiceBeforeAnyComesAThirdTime) {
    LoadedGame game;
    std::map<int, int> seen;
    for (int round = 1; round <= 2; ++round) {
        // Fourteen draws are two full sets of 7 kinds. The counts must be exact after each round,
        // which independent random draws would not give.
        for (int draw = 0; draw < 14; ++draw) ++seen[Fireworks::drawFirework(7)];
        for (int kind = 0; kind < 7; ++kind) EXPECT_EQ(seen[kind], 2 * round);
    }
}

TEST(RefuelFile, ACutOffDriveEndsAndNonsenseIsMadeHarmless) {
    using enum RefuelEvent::CarState;
    // Fields left out read as 0. An unknown state such as 77 falls back to PrepareCar, a
    // percentage is clamped to 0..100 (900 becomes 100, -5 becomes 0) and a colour to 0..4.
    const struct {
        const char* file;
        RefuelEvent::CarState state;
        int percent, colour;
    } cases[] = {{R"({"CurState":10,"CarColor":2})", WaitTap, 0, 2},
                 {R"({"CurState":30})", InStation, 0, 0},
                 {R"({"CurState":35,"OilPercent":42})", InStation, 42, 0},
                 {R"({"CurState":40})", PrepareCar, 0, 0},
                 {R"({"CurState":77,"OilPercent":900,"CarColor":9})", PrepareCar, 100, 4},
                 {R"({"CurState":20,"OilPercent":-5,"CarColor":-1})", WaitTap, 0, 0}};
    LoadedGame game;
    ZubKeys::SetPower(RefuelEvent::PowerKey, 1);
    for (auto each : cases) {
        savedFiles().write(RefuelEvent::recordFile, each.file);
        auto record = RefuelEvent::readRecord();
        EXPECT_EQ(std::tuple(record.CurState, record.OilPercent, record.CarColor),
                  std::tuple(each.state, each.percent, each.colour))
            << each.file;
    }
    EXPECT_EQ(ZubKeys::GetPower(RefuelEvent::PowerKey), 1);
}

TEST(RefuelFile, AnUnreadableOneIsKeptAsideAndTheCountStays) {
    LoadedGame game;
    RefuelEvent::WorkerCallNum = 30;
    savedFiles().write(RefuelEvent::recordFile, R"({"CurState":3)");
    int colour = RefuelEvent::readRecord().CarColor;
    // The broken text is kept unchanged under a numbered name, and a fresh default record takes
    // its place on disk.
    EXPECT_EQ(game.savedFile("20220501lcrec.unreadable-1.rec"), R"({"CurState":3)");
    EXPECT_EQ(game.savedFile("20220501lcrec.rec"),
              R"({"CurState":0,"CoolDownTime":"01/01/0001 00:00:00","OilPercent":0,"CarColor":)" +
                  std::to_string(colour) + R"(,"FtueStep":0})");
    EXPECT_EQ(ZubKeys::GetPower(RefuelEvent::PowerKey), 5);
    EXPECT_EQ(RefuelEvent::WorkerCallNum, 30);
}

TEST(WinterFile, ItsChatsAreMadeOnceAndNeverRewindTheOrderNumbers) {
    LoadedGame game;
    int before = MessageItem::CurMessageIndex;
    auto made = WinterEvent::readMessages();
    ASSERT_EQ(made.size(), 4u);
    EXPECT_EQ(MessageItem::CurMessageIndex, before + 4);
    EXPECT_TRUE(GameData::MessageItemList.empty());
    made[2]->State = 1;
    WinterEvent::writeMessages(made);

    // Moves the counter past the stored chats. A second read that reset it from the file, or made
    // the chats again, would miss before + 24.
    MessageItem::CurMessageIndex += 20;
    auto read = WinterEvent::readMessages();
    EXPECT_EQ(MessageItem::CurMessageIndex, before + 24);
    EXPECT_EQ(MessageItem::listText(read), MessageItem::listText(made));
    EXPECT_FALSE(read[0]->IsNew);
}

TEST(WinterFile, OneWithoutChatsUnlocksNothing) {
    for (const char* text : {"[{\"Index\":", "[]", "[null]", "{}", R"([{"DialogGroup":"Q_Gone"}])"}) {
        LoadedGame game;
        savedFiles().write(WinterEvent::MessageRecFile, text);
        EXPECT_EQ(WinterEvent::readMessages().size(), 4u) << text;
        EXPECT_EQ(game.savedFile("olpcmrf80.unreadable-1.rec"), text);
    }
}
}
