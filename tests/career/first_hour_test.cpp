// What a player with human hands meets and earns. For a longer look, with every find, all sums and the dull days:
//     CAREER_VISITS=90 CAREER_PACE=clumsy build/unit_tests --gtest_filter='SlowVisits.*'
//     CAREER_VISITS=30 CAREER_MINUTES=10 CAREER_HOURS=24 build/unit_tests --gtest_filter='SlowVisits.*'
#include "support/career.h"
#include "support/diary.h"
#include <gtest/gtest.h>

namespace {
constexpr double minute = 60, longestGap = 7 * minute;
constexpr int visitsInFirstHour = 3;

TEST(SlowVisits, BringSomethingNewEverySevenMinutesOfTheFirstHour) {
    const char* pace = std::getenv("CAREER_PACE");
    Career career(careerOption("CAREER_SEED", 1));
    career.pace = pace && std::string(pace) == "clumsy" ? Trader::clumsy : Trader::quick;
    Diary diary(career);
    int visits = careerOption("CAREER_VISITS", visitsInFirstHour);
    double visit = careerOption("CAREER_MINUTES", 20) * minute;
    diary.isLoud = visits > visitsInFirstHour;
    for (int done = 1; done <= visits; ++done) {
        ASSERT_EQ(career.playUntil([&] { return career.secondsPlayed >= done * visit; }), "");
        career.saved.clock = career.saved.clock + careerOption("CAREER_HOURS", 8) * hours;
    }
    if (diary.isLoud) {
        diary.printSums();
        diary.printDullDays();
    }
    EXPECT_LE(diary.longestGap(0, visitsInFirstHour * visit), longestGap);
}
}
