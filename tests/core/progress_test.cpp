/*
 * Checks what an update and a start do to stored progress, and how race results open levels. The
 * update tests write an older version and popularity into a stored game before InitGame runs,
 * since that call does the conversion. The race tests feed finishing ranks to UpdateRaceNum and
 * read the counters after each one.
 */
#include "core/analytics.h"
#include "core/tables/progress_tables.h"
#include "core/tables/task_tables.h"
#include "engine/device/services.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
/// A save of an earlier version under a sheet whose every level starts at 1000 times its number and spans 1000.
void prepareUpdate(StoredGame& game, const std::string& version, int level, float popularity, int build = 100) {
    std::string levels = "展示等级文字,知名度数,升级所需经验\n";
    // Level 3, for example, becomes the row 3,3000,1000: it starts at 3000 and ends where level 4
    // begins.
    for (int each = 1; each <= 15; ++each) levels += formatText("{0},{0}000,1000\n", each);
    game.addSheet("知名度等级", levels);
    game.addFile("AppPlatformConfig.json", formatText(R"({"VersionCode":{0}})", build));
    GameData::GameVersion = version;
    ZubPlayerPrefs::SetInt("GamePopCurLevelKey", level);
    ZubKeys::SetCurrency(ZubKeys::PopKey, popularity);
}
}

TEST(Update, MovesPopularityOntoTheNewCurveAndOffersItsGift) {
    struct Case {
        const char* version;
        int build, level;
        float before, after;
        int gift;
    };
    // Popularity has to land inside the saved level on the new curve: 1000 at level 3 rises to its
    // start, 3000, and 300000 at level 14 falls to 14999, one short of level 15. The last level
    // has no next one and keeps its 77. From 0.8.1 the number stays as it is but the gift is still
    // offered, so the two are decided separately.
    for (Case each : {Case{"0.9.0", 100, 3, 2000, 3290, 1},
                      {"0.9.0", 100, 1, 0, 1000, 0},
                      {"0.7.0", 100, 3, 1000, 3000, 0},
                      {"0.9.0", 99, 3, 5000, 4000, 0},
                      {"0.9.0", 100, 14, 300000, 14999, 1},
                      {"0.9.0", 100, 15, 77, 77, 1},
                      {"0.8.1", 100, 3, 2000, 2000, 1},
                      {"0.6.0", 69, 3, 2000, 2000, 0}}) {
        StoredGame game;
        prepareUpdate(game, each.version, each.level, each.before, each.build);
        GameData::InitGame();
        SCOPED_TRACE(formatText("{0}, level {1}", each.version, each.level));
        EXPECT_EQ(ZubKeys::GetCurrency(ZubKeys::PopKey), each.after);
        EXPECT_EQ(GameData::GiveGoldenLandoverState, each.gift);
        EXPECT_EQ(GameData::BundleCode, each.build);
        EXPECT_EQ(GameData::GameVersion.get(), deviceServices().version);
    }
}

TEST(Update, ASecondOneLeavesPopularityAlone) {
    StoredGame game;
    prepareUpdate(game, "0.9.0", 3, 2000);
    GameData::InitGame();
    game.forgetBooks();
    // The version changes again, but the 3290 is already on the new curve, and converting it twice
    // would spoil it.
    deviceServices().version = "2.0.0";
    GameData::InitGame();
    EXPECT_EQ(ZubKeys::GetCurrency(ZubKeys::PopKey), 3290);
}

TEST(StartUp, HoldsBackRaceFuelUntilItsTutorialAndKeepsTheInstallTime) {
    LoadedGame game;
    DateTime installed = game.now;
    EXPECT_EQ(ZubKeys::GetPower("DriveOil"), 0);
    // Twenty years ahead of the game's date, so no refill falls due before the race tutorial.
    EXPECT_EQ(ZubKeys::GetPowerDateTime("DriveOil"), DateTime::of(2044, 3, 5, 12));

    GameData::Ftue_CarRace = 10;
    ZubKeys::SetPower("DriveOil", 6);
    game.now = game.now + days;
    game.forgetBooks();
    // A later start must neither empty the fuel again, now that the tutorial is under way, nor
    // replace the install time with the new day.
    GameData::InitGame();
    EXPECT_EQ(ZubKeys::GetPower("DriveOil"), 6);
    EXPECT_EQ(GameData::InstallTime.get(), installed);
}

TEST(RaceLadder, EnoughWinsOpenTheNextLevelOnce) {
    LoadedGame game;
    Living listener;
    int completions = 0;
    Analytics::hasBackEnds = true;
    Analytics::sent.add(&listener, [&](auto& event) { completions += event.name == "Race_Challenge_Level_completed"; });
    GameData::UpdateRaceNum(3);
    EXPECT_EQ(GameData::GetWinNums(), 1);

    GameData::CurLevelId = 0;
    GameData::NextLevelId = 1;
    GameData::UnlockRaceNum = 3;
    GameData::WinRank = 2;
    // Each row holds the rank and then the wins at level 0, the news flag and the level expected
    // after that race. With WinRank 2 a second place counts and a third does not, so the fourth
    // race brings the third win and opens level 1. The fifth adds nothing to level 0 and must not
    // report its completion again.
    const int races[][4] = {{1, 1, 1, 0}, {3, 1, 1, 0}, {2, 2, 1, 0}, {2, 3, 0, 1}, {1, 3, 0, 1}};
    for (auto [rank, wins, hasNews, level] : races) {
        GameData::UpdateRaceNum(rank);
        EXPECT_EQ(GameData::levelRaceNum(0).get(), wins);
        EXPECT_EQ(GameData::NewRaceNum, hasNews);
        EXPECT_EQ(GameData::GetLevelId(), level);
    }
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(GameData::GetWinNums(), 4);
}

TEST(RaceLadder, LabourDayCountsOnlyWonCompetitionsWithinItsDates) {
    LoadedGame game;
    GameData::RaceCarType = "Competition";
    // Won before the activity exists, so it does not count.
    GameData::UpdateRaceNum(1);
    GameData::ActivityDic["20220501车神劳模"] = {.StartTime = game.now - days, .EndTime = game.now + days};
    GameData::UpdateRaceNum(2);
    GameData::UpdateRaceNum(1);
    // Now exactly EndTime, which is already outside. Of the four races only the win before this
    // line counts.
    game.now = game.now + days;
    GameData::UpdateRaceNum(1);
    EXPECT_EQ(GameData::GetModelWorkerRaceNum(), 1);
    EXPECT_NEAR(GameData::GetModelWorkerProgress(), 10, 3);
}
