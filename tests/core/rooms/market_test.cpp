/*
 * Checks how the market draws stars, kilometres and price factors, how it turns dates into time
 * stamps, and which level card is preselected or marked as new. The draws are random, so the tests
 * either narrow a range to one value or repeat a draw until its full set of results shows. The
 * level tests swap in a small table of five levels, which has to be loaded before any level is
 * visited or opened.
 */
#include "core/market/market.h"
#include "core/market/market_levels.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>
#include <set>

TEST(Market, KilometresAreCutToAStepThatGrowsWithThem) {
    LoadedGame game;
    struct Case {
        std::vector<int> range;
        int km;
    };
    // Equal bounds take the chance out of the draw, leaving only the rounding: 57 drops to 50, 950
    // to 900 and 1999 to 1000. A range with a single entry gives 0.
    for (auto [range, km] : {Case{{5, 5}, 0}, {{57, 57}, 50}, {{950, 950}, 900}, {{1999, 1999}, 1000}, {{700}, 0}}) {
        GameData::CarStarKmRangeDic[3] = range;
        EXPECT_EQ(Market::GetRandomCarStar(3, -1, -1)->Km, km);
    }
    // An argument of -1 asks for a draw, while 0 is a real value: the car keeps 0 km and 7 years
    // as passed.
    auto given = Market::GetRandomCarStar(5, 0, 7);
    EXPECT_EQ(std::tuple(given->Star, given->Km, given->Years), std::tuple(5, 0, 7));
    EXPECT_EQ(given->Weight, GameData::AllCarStarGldDic.at(5).Weight);
}

TEST(Market, StarsFollowTheWeightsOfTheLevelAndStayBelowFiveInTheTutorial) {
    LoadedGame game;
    Market::CurLevel = "1003000";
    // The comparison yields 1 or 0, so stars 2 and 5 are equally likely and the others cannot be
    // drawn.
    for (auto& [star, weights] : GameData::CarStarLevelWeightDic) weights["1003000"] = star == 2 || star == 5;
    auto drawnStars = [] {
        std::set<int> stars;
        // With two equal weights, a hundred draws miss one of the stars with a chance of about 2
        // in 2^100.
        for (int draw = 0; draw < 100; ++draw) stars.insert(Market::GetRandomCarStar(0, -1, -1)->Star);
        return stars;
    };
    // Up to step 90000 a drawn five is lowered to four, which is why 4 appears although its weight
    // is 0. One step later the five stands.
    GameData::CurFtueStep = 90000;
    EXPECT_EQ(drawnStars(), (std::set{2, 4}));
    GameData::CurFtueStep = 90001;
    EXPECT_EQ(drawnStars(), (std::set{2, 5}));
    Market::CurLevel = "no such car";
    EXPECT_EQ(drawnStars(), std::set{0});
}

TEST(Market, MissingRowsGiveNeutralDraws) {
    LoadedGame game;
    GameData::AllCommonParamDic.clear();
    GameData::AllCarAttritionList.clear();
    // A factor of 1 leaves a price as it is, so a missing row does not turn prices into 0.
    EXPECT_EQ(Market::CommonParamRange(CommonParamType::BuyCarPriceRange), 1);
    EXPECT_EQ(Market::CarAttritionindex(), 0);
}

TEST(Market, TimeStampsCountFromUniversalTime) {
    const char* zone = std::getenv("TZ");
    // The value is copied because setenv may invalidate the pointer that getenv returned.
    std::string before = zone ? zone : "";
    setenv("TZ", "EAST-8", 1);
    // In POSIX notation EAST-8 lies eight hours ahead of universal time, so 08:00:05 local time on
    // 2 January is 00:00:05 there: one day and five seconds after the epoch.
    EXPECT_EQ(Market::DateTimeToTimeStamp(DateTime::of(1970, 1, 2, 8, 0, 5)), days + 5);
    if (zone) setenv("TZ", before.c_str(), 1);
    else unsetenv("TZ");
    tzset();
}

namespace {
/// Two levels in chapter 1, then one for gems, one for a video and a free one in chapter 2.
void useFiveLevels(LoadedGame& game) {
    // The fourth column numbers the levels from 1 to 5; visit uses these numbers.
    game.addSheet("关卡配置表", "小关卡,大关卡,关卡价格,解锁排序,大关名称,小关名称,车型id,解锁方式,解锁消耗\n"
                                "1,1,10,1,,,1001000,,0\n2,1,10,2,,,1003000,,0\n1,2,10,3,,,1004000,金币解锁,5\n"
                                "2,2,10,4,,,1002000,RV解锁,0\n3,2,10,5,,,1009000,,0\n");
    GameData::InitCurGLD();
}

void visit(std::initializer_list<int> levels) {
    for (int level : levels) MarketLevels::SetNew(level, false);
}
}

TEST(MarketLevels, CardsOpenOnTheFirstNewLevelThatCostsNoGems) {
    LoadedGame game;
    useFiveLevels(game);
    // SetNowIndexCur leaves its choice in lastSelectLevel, which counts from 0: a result of 3
    // means level 4.
    auto startCard = [] {
        MarketLevels::SetNowIndexCur();
        return MarketLevels::lastSelectLevel.get();
    };
    visit({1, 2});
    MarketLevels::lastSelectLevel = 1;
    EXPECT_EQ(startCard(), 1) << "nothing new is within reach";
    game.reachLevel(2);
    // Levels 3, 4 and 5 are new now. Level 3 costs gems, so level 4 is chosen, at index 3. Once 4
    // and 5 are visited, the gem level is the only new one and is taken after all, at index 2.
    EXPECT_EQ(startCard(), 3);
    visit({4, 5});
    EXPECT_EQ(startCard(), 2);
}

TEST(MarketLevels, OnlyANewLevelThatCanBeEnteredLightsTheRedPoint) {
    LoadedGame game;
    useFiveLevels(game);
    EXPECT_FALSE(MarketLevels::hasNewLevel()) << "never at level 1";
    game.reachLevel(5);  // beyond the last chapter
    EXPECT_TRUE(MarketLevels::hasNewLevel());
    // Levels 3 and 4 are still new but locked, so they do not count. Unlocking level 4 brings the
    // point back.
    visit({1, 2, 5});
    EXPECT_FALSE(MarketLevels::hasNewLevel());

    MarketLevels::unlockByVideo(GameData::CurCarTypeGldDic.at("1002000"));
    EXPECT_TRUE(MarketLevels::hasNewLevel());
    // An unlocked level is stored as 0; the default of -1 tells that apart from a key that was
    // never written.
    EXPECT_EQ(keyStore().getInt("CurIsUnLockKey_4", -1), 0);
}
