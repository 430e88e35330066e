// The money loop over weeks, through kills, clock jumps and random taps. For longer, or with other luck:
//     CAREER_SEED=$RANDOM CAREER_DAYS=365 build/unit_tests --gtest_filter='SlowCareer.*'
#include "core/game_data.h"
#include "core/market/market_visit.h"
#include "core/popularity.h"
#include "core/scene_id.h"
#include "framework/game/game_manager.h"
#include "support/career.h"
#include "support/diary.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

namespace {
constexpr int tutorialOver = 100000;

void playForWeeks(Career& career) {
    // A higher value spreads the troubles out: with 3, the share of mischief falls from 0.06 to
    // 0.02 and kills come 270 instead of 90 seconds apart. It is a divisor, so it must not be
    // zero. Clock jumps do not follow it; they have CAREER_JUMPS.
    auto calm = float(careerOption("CAREER_CALM", 1));
    career.troubles = {.mischief = 0.06f / calm,
                       .secondsBetweenBackKeys = 30 * calm,
                       .secondsBetweenKills = 90 * calm,
                       .secondsBetweenClockJumps = float(careerOption("CAREER_JUMPS", 30))};
    career.skipShare = 0.6f;
    Diary diary(career);
    // Any value of CAREER_DAYS makes the diary loud, even the default 14.
    diary.isLoud = std::getenv("CAREER_DAYS");
    // Counted on the career's clock, which jumps and is not the time played.
    DateTime end = career.saved.clock + careerOption("CAREER_DAYS", 14) * days;
    int level = 0;
    std::string wrong = career.playUntil([&] {
        // Read while the game runs, so that the last value is at hand for the report after play
        // has ended.
        level = Popularity::CarPopularityLevel();
        // With bad luck the clock jumps through the weeks before the tutorial is over.
        return world().clocks.device() > end && (career.auditor.sold > 1 || career.secondsPlayed > 1800);
    });

    const Auditor& books = career.auditor;
    std::printf("%.0f min in %d launches: level %d, %d cars bought, %d sold, %d orders; Gold changed for",
                career.secondsPlayed / 60, career.launches, level, books.bought, books.sold, books.holdings().orders);
    for (auto& [reason, times] : books.reasons) std::printf(" %s (%d)", reason.c_str(), times);
    std::puts("");
    if (diary.isLoud) diary.printSums();
    // Checked only after the report is printed, so that a failed run still shows its books.
    EXPECT_EQ(wrong, "");
    // A run that ended because of the 1800 seconds, with fewer than two sales, fails here.
    EXPECT_GT(books.sold, 1);
}

// Changes the running game's data, so it is called from `atFirstLaunch`; later launches go on from
// what was saved.
void beginAsOldHand(int level, float gold) {
    GameData::CurFtueStep = tutorialOver;
    ZubKeys::SetCurrency(ZubKeys::GoldKey, gold);
    LoadedGame::reachLevel(level);
}

TEST(SlowCareer, ANewPlayerLosesAndDoublesNothing) {
    Career career(careerOption("CAREER_SEED", 1));
    playForWeeks(career);
}

TEST(SlowCareer, AnOldHandLosesAndDoublesNothing) {
    Career career(careerOption("CAREER_SEED", 1));
    career.atFirstLaunch = [] {
        beginAsOldHand(careerOption("CAREER_LEVEL", 7), 1500000);
        GameData::UpdateLevelId(0, careerOption("CAREER_RACE", 0));
    };
    playForWeeks(career);
}

// The first run stops in the market with a deposit staked; the runs after it start from the files
// that this leaves.
TEST(Career, AKillInTheMarketGivesDepositAndCardBack) {
    const std::string type = "1001000";
    auto cards = [&] { return ZubKeys::GetCurrency(ZubKeys::Card5StarCarKey, type); };
    Career career(1);
    career.atFirstLaunch = [&] {
        beginAsOldHand(3, 150000);
        ZubKeys::SetCurrency(ZubKeys::Card5StarCarKey, type, 1);
    };
    ASSERT_EQ(career.playUntil([] { return GameManager::sceneStands(SceneId::BuyScene); }), "");
    // Gold and stake together are what the player owns. The next check makes sure that part of it
    // really is staked, as otherwise there would be nothing to give back.
    float owned = career.auditor.holdings().gold + career.auditor.holdings().stake;
    ASSERT_LT(career.auditor.holdings().gold, owned);

    // The first launch must give the deposit and the card back, the second must not give them
    // again.
    for (int launch = 0; launch < 2; ++launch) {
        float cardsHeld = 0;
        // The condition notes the cards while the game is up and then yields true through the
        // comma, so play stops at its first check.
        ASSERT_EQ(career.playUntil([&] { return cardsHeld = cards(), true; }), "");
        EXPECT_EQ(career.auditor.holdings().gold, owned);
        EXPECT_EQ(cardsHeld, 1);
    }
}
}
