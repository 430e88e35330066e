// What a player with human hands meets and earns. For a longer look, with every find, all sums, the dull days, and how
// far he is from the economy's model:
//     CAREER_VISITS=90 CAREER_PACE=clumsy build/unit_tests --gtest_filter='SlowVisits.*'
//     CAREER_VISITS=30 CAREER_MINUTES=10 CAREER_HOURS=24 build/unit_tests --gtest_filter='SlowVisits.*'
#include "engine/data/files.h"
#include "support/career.h"
#include "support/diary.h"
#include <gtest/gtest.h>

namespace {
constexpr double minute = 60, longestGap = 7 * minute;
constexpr int visitsInFirstHour = 3;

/// The economy's model tells how far such a player gets, prints both, and judges.
void compareWithModel(const Diary& diary, const std::string& hands) {
    std::fflush(stdout);
    FILE* model =
        popen(("python3 -B '" + programFolder() + "/../content/scripts/simulate.py' --career " + hands).c_str(), "w");
    auto tell = [&](const Diary::LevelReached& reached) {
        std::fprintf(model, "%d %f %f\n", reached.level, reached.played / 3600, reached.sales);
    };
    std::ranges::for_each(diary.levelsReached, tell);
    tell(diary.wayToNextLevel());
    EXPECT_EQ(pclose(model), 0) << "the career strays from the economy's model";
}

TEST(SlowVisits, BringSomethingNewEverySevenMinutesOfTheFirstHour) {
    const char* pace = std::getenv("CAREER_PACE");
    bool isClumsy = pace && std::string(pace) == "clumsy";
    Career career(careerOption("CAREER_SEED", 1));
    career.pace = isClumsy ? Trader::clumsy : Trader::quick;
    Diary diary(career);
    int visits = careerOption("CAREER_VISITS", visitsInFirstHour);
    double visit = careerOption("CAREER_MINUTES", 20) * minute;
    diary.isLoud = visits > visitsInFirstHour;
    for (int done = 1; done <= visits; ++done) {
        auto leaves = [&] {
            if (career.secondsPlayed < done * visit) return false;
            world().appPaused(true);  // from now on his absence pays
            return true;
        };
        ASSERT_EQ(career.playUntil(leaves), "");
        career.saved.clock = career.saved.clock + careerOption("CAREER_HOURS", 8) * hours;
    }
    if (diary.isLoud) {
        diary.printSums();
        diary.printDullDays();
        compareWithModel(diary, isClumsy ? "clumsy" : "quick");
    }
    EXPECT_LE(diary.longestGap(0, visitsInFirstHour * visit), longestGap);
}
}
