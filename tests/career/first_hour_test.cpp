// What a player with human hands meets and earns. For a longer look, with every find and all sums:
//     CAREER_VISITS=90 CAREER_PACE=clumsy build/unit_tests --gtest_filter='SlowVisits.*'
#include "support/career.h"
#include "support/diary.h"
#include <gtest/gtest.h>

namespace {
constexpr double minute = 60, visit = 20 * minute, longestGap = 7 * minute;
constexpr int visitsInFirstHour = 3, hoursBetweenVisits = 8;

int option(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? parseInt(value).value_or(usual) : usual;
}

TEST(SlowVisits, BringSomethingNewEverySevenMinutesOfTheFirstHour) {
    const char* pace = std::getenv("CAREER_PACE");
    Career career(option("CAREER_SEED", 1));
    career.pace = pace && std::string(pace) == "clumsy" ? Trader::clumsy : Trader::quick;
    Diary diary(career);
    int visits = option("CAREER_VISITS", visitsInFirstHour);
    diary.isLoud = visits > visitsInFirstHour;
    for (int done = 1; done <= visits; ++done) {
        ASSERT_EQ(career.playUntil([&] { return career.secondsPlayed >= done * visit; }), "");
        career.saved.clock = career.saved.clock + hoursBetweenVisits * hours;
    }
    if (diary.isLoud) diary.printSums();
    EXPECT_LE(diary.longestGap(0, visitsInFirstHour * visit), longestGap);
}
}
