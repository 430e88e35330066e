/*
 * Launches the game with activity rows written for each test and checks when their keys appear,
 * where they hang and what a tap opens. The rows and the key and popup files have to be in place
 * before launch(). After that the tests move the clock or the level and let the game run until it
 * has noticed. The last test needs no launch and checks the date line alone.
 */
#include "core/activities/activities.h"
#include "core/selling/sell_yard.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
class ActivityKeys : public testing::Test, public LaunchedGame {
protected:
    void launchWith(const std::string& rows) {
        addSheet("特殊活动", "活动名称,开启时间,结束时间,等级限制,生成入口,生成弹窗,父级索引\n" + rows);
        addFile("FairKey.xml", R"(<Tile icon="gift" text="Fair"/>)");
        addFile("FairPopup.xml", R"(<Popup title="Fair"/>)");
        launch();
    }
    // Looked up anew on each call, since the key comes and goes; null while there is none.
    Node* key() { return GameManager::Instance->node().findNode("FairKey"); }
};

TEST_F(ActivityKeys, AKeyIsThereExactlyWhileItsRowRuns) {
    launchWith("fair,2024/03/06 00:00:00,2024/03/08 00:00:00,2,FairKey,FairPopup,1\n");
    const struct {
        int level, day;
        bool hasKey;
    } moments[] = {{2, 5, false}, {1, 6, false}, {2, 6, true}, {2, 7, true}, {2, 8, false}, {2, 7, true}};
    // The row needs level 2 and runs from the 6th to midnight before the 8th, so noon on the 8th
    // is too late. The last moment goes back to the 7th: the key must return, and the checks after
    // the loop need it.
    for (auto [level, day, hasKey] : moments) {
        SellYard::CurLevel = level;
        now = DateTime::of(2024, 3, day, 12);
        play(1.1);
        EXPECT_EQ(key() != nullptr, hasKey) << "level " << level << ", day " << day;
    }
    EXPECT_EQ(key()->parent()->name, "BtnRoots[1]");
    ASSERT_TRUE(tap("FairKey"));
    EXPECT_TRUE(popupOpen("FairPopup"));

    DateTime moment = GameData::NowTime();
    EXPECT_TRUE(Activities::isRunning({.StartTime = moment - 1, .EndTime = moment + 1}));
    // Both ends are excluded: an activity runs only while start < now < end.
    EXPECT_FALSE(Activities::isRunning({.StartTime = moment, .EndTime = moment + 1}));
    EXPECT_FALSE(Activities::isRunning({.StartTime = moment - 1, .EndTime = moment}));
}

TEST_F(ActivityKeys, FaultyRowsCostOnlyTheirOwnKey) {
    logs::Capture log;
    launchWith("astray,2020/01/01,2099/01/01,1,FairKey,FairPopup,7\n"
               "lost,2020/01/01,2099/01/01,1,NoSuchKey,FairPopup,1\n"
               "mute,2020/01/01,2099/01/01,1,FairKey,,0\n");
    // "astray" names FairKey too, but its parent index 7 has no place, so the key found must be
    // that of "mute" at index 0.
    EXPECT_EQ(key()->parent()->name, "BtnRoots[0]");
    ASSERT_TRUE(tap("FairKey"));
    frames(2);
    EXPECT_FALSE(ZubDialogManager::hasPopup());
    EXPECT_TRUE(log.has("astray"));
    // The first and the last mention are the same one, so the row is reported once.
    EXPECT_EQ(log.text.find("astray"), log.text.rfind("astray"));
    EXPECT_EQ(faults(), 0);
}

TEST(ActivityDates, AreToldUpToTheLastDayAndOnlyOfWindowsWithinAYear) {
    LoadedGame game;
    const struct {
        DateTime end;
        const char* line;
    } cases[] = {{DateTime::of(2026, 5, 6), "4/30 – 5/5"},
                 {DateTime::of(2026, 6, 1), "4/30 – 5/31"},
                 {DateTime::of(2026, 6, 1) - 1, "4/30 – 5/31"},
                 {DateTime::of(2027, 5, 1), ""}};
    // An end at midnight on 5/6 makes 5/5 the last day. From 2026/4/30 to 2027/5/1 are 366 days,
    // which is over a year and gives no line.
    for (auto [end, line] : cases) {
        GameData::ActivityDic["fair"] = {.StartTime = DateTime::of(2026, 4, 30), .EndTime = end};
        EXPECT_EQ(Activities::dateLine("fair"), line);
    }
}
}
