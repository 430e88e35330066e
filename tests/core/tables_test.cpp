/*
 * Checks how spreadsheet tables become the lookup tables that GameData holds. Each test hands over
 * small sheets as comma-separated text through addSheet, runs the matching GameData::Init
 * functions and then reads the resulting maps and lists. A sheet has to be added before its loader
 * runs, or there is nothing to load. The tables are static, so a second Init call within a test
 * meets what the first one left; the tests of tasks and daily rewards use this to show what a
 * reload changes and what it keeps.
 */
#include "core/popularity.h"
#include "core/tables/dialog_tables.h"
#include "core/tables/race_tables.h"
#include "core/tables/reward_tables.h"
#include "core/tables/shop_tables.h"
#include "core/tables/task_tables.h"
#include "support/loaded_game.h"
#include <gtest/gtest.h>

class Tables : public testing::Test, public LoadedGame {};

TEST_F(Tables, MarketLevelsAreNumberedByChapterAndPlace) {
    // The rows stand out of order. Sorted by chapter and place they are b 1, a 2, d 3 and d 4, and
    // chapter 0 goes behind the others, which makes c 5.
    addSheet("关卡配置表", "大关卡,小关卡,车型id\n3,9,d\n1,2,a\n1,1,b\n0,5,c\n2,1,d");
    GameData::InitCurGLD();
    // Car d has two rows; the lookup by type keeps its earlier level, 3 and not 4.
    for (auto [type, index] : {std::pair{"a", 2}, {"b", 1}, {"c", 5}, {"d", 3}}) {
        EXPECT_EQ(GameData::CurCarTypeGldDic.at(type).index, index);
        EXPECT_EQ(GameData::AllCurGLDOder.at(index).CarTypeID, type);
    }
    // Within a chapter the sheet's order stays, so a with index 2 comes before b.
    EXPECT_EQ(GameData::AllCurGLDDic.at(1)[0].index, 2);
    EXPECT_EQ(GameData::AllCurGLDDic.at(3).size(), 1u);
    EXPECT_TRUE(GameData::CurCarTypeGldDic.at("a").IsUnlock());
    EXPECT_FALSE(GameData::CurCarTypeGldDic.at("d").IsUnlock());
}

TEST_F(Tables, ConditionsReadPercentsRangesAndAColumnPerCar) {
    // The quotes keep a range's comma inside its cell. The column titled 1003000 is a car type and
    // holds that car's weight.
    std::string titles = "车况星级,利润浮动值,年限,公里数,1003000", row = "2,15%,\"[3,8]\",\"[0, 9]\",40";
    for (int chapter = 1; chapter <= 15; ++chapter) {
        titles += formatText(",Lv{0}", chapter);
        row += formatText(",-{0}%", chapter);
    }
    addSheet("车况星级", titles + "\n" + row);
    GameData::InitCurGLD();
    const CarStar& star = GameData::AllCarStarGldDic.at(2);
    EXPECT_EQ(star.Profit, 15);
    EXPECT_EQ(star.YearsRange(), (std::vector{3, 8}));
    EXPECT_EQ(star.levelProfitDic().at("5"), -5);
    EXPECT_EQ(toJson(star.levelWeightDic()), R"({"1003000":40})");
    // Without a range in the sheet the result is an empty list, so callers must check before
    // taking its two ends.
    EXPECT_TRUE(CarStar{.Star = 9}.KmRange().empty());
}

TEST_F(Tables, TheLevelFollowsThePopularity) {
    // Operations are read to the right, past the titled column, up to the first blank cell: level
    // 1 gets a and b, level 2 nothing, as its c stands behind a blank.
    addSheet("知名度等级", "展示等级文字,知名度数,升级所需经验,整备项组合1,,\n1,10,90,a,b\n2,100,50,,c\n3,lots,1,d");
    GameData::InitCarConfigurationGLD();
    // Below the lowest threshold, here 10, there is no level, and callers get a null pointer.
    EXPECT_EQ(Popularity::GetCurPopGldByValue(9), nullptr);
    EXPECT_EQ(Popularity::GetCurPopGldByValue(99.5f)->OpeList, (std::vector<std::string>{"a", "b"}));
    EXPECT_TRUE(Popularity::GetCurPopGldByValue(100)->OpeList.empty());
    // A million is far beyond level 2's threshold of 100, yet level 3 is not reached, as its
    // threshold is no number. Progress stops at the 50 points that level 2 asks for.
    ZubKeys::SetCurrency(ZubKeys::PopKey, 1e6f);
    EXPECT_EQ(Popularity::CarPopularityLevel(), 2);
    EXPECT_EQ(Popularity::GetCurPopGld()->progressAt(1e6f), 50);
}

TEST_F(Tables, DialogsSkipRemarksAndEndAtTheirMark) {
    addSheet("故事对话_en", "对话id,对话类型,顺序,选项1,选项1跳转id,选项2,选项2跳转id\n"
                            "g,归属组名,\"a,b\",,first,,after\n[note],对话\nfirst,unknown,,,,按钮跳转,next\n"
                            "r,随机文本\nr,随机文本\nEOF\nlate,对话");
    GameData::InitDialogGld();
    const DialogGroup& group = GameData::DialogGroupDic.at("g");
    // A group row uses the jump cells for its first and last dialog, and the order cell for its
    // customers.
    EXPECT_TRUE(group.IsStory && group.StartDialog == "first" && group.EndDiaglog == "after");
    EXPECT_EQ(group.CustomerArray.size(), 2u);
    const DialogLine& line = GameData::DialogLineDic.at("first");
    // A type that is not known falls back to plain text.
    EXPECT_EQ(line.Type, DialogType::ShowText);
    // The blank first option is left out, so the second one becomes entry 0.
    EXPECT_EQ(line.SelectList.at(0).Id() + " " + line.SelectList.at(0).Content, "first_0 next");
    EXPECT_EQ(GameData::RandomLineDic.at("r").size(), 2u);
    EXPECT_FALSE(GameData::DialogLineDic.has("[note]") || GameData::DialogLineDic.has("late"));
}

TEST_F(Tables, SellingIsEasedUntilTheTaskTutorial) {
    // Until FtueTaskKey is set, the selling task is cut from 3 to 2 in its text as well as its
    // count. Task 2 has another condition and keeps its 3.
    addSheet("Daily_tasks", "任务id,任务描述,任务条件,任务完成数量\n1,卖出3辆车,卖车数量,3\n2,,收车数量,3");
    GameData::InitGameTaskGLD();
    EXPECT_EQ(GameData::AllGameTaskList[0].Des, "卖出2辆车");
    EXPECT_EQ(GameData::AllGameTaskList[0].NeedCount, 2);
    EXPECT_EQ(GameData::AllGameTaskList[1].NeedCount, 3);
    ZubPlayerPrefs::SetInt("FtueTaskKey", 1);
    // The easing is applied while loading, so the key takes effect with the next load, which
    // replaces the list instead of adding to it.
    GameData::InitGameTaskGLD();
    EXPECT_EQ(GameData::AllGameTaskList[0].NeedCount, 3);
}

TEST_F(Tables, RewardLinesNameAPartOrACar) {
    // The reward type decides which id counts: the part row takes p and ignores c and 7. A car
    // without a king id gets the order -1.
    addSheet(
        "礼包表",
        "礼包id,奖励类型,奖励数值,随机权重,配件id,车辆id,王牌id\n1,配件,1,100,p,c,7\n2,钱,5,100,,,\n1,车辆,1,100,,c,");
    addSheet("比赛关卡表",
             "关卡ID,关卡类型,奖励类型_1,车辆id_1,奖励数值_1,王牌id_1\n1,奖励关卡,解锁车辆,c,1,7\n2,other,钱,,1,");
    GameData::InitGameStoreGLD();
    GameData::InitRaceLevel();
    EXPECT_EQ(toJson(GameData::AllGameGiftGLDDic.at(1).GiftList),
              R"([{"AssetType":"RefitKey","Order":0,"AssetId":"p","AssetAmount":1},)"
              R"({"AssetType":"Car","Order":-1,"AssetId":"c","AssetAmount":1}])");
    EXPECT_EQ(toJson(GameData::AllRaceLevelDic.at(1).m_RewardData.value()),
              R"({"AssetType":"UnlockCar","Order":7,"AssetId":"c","AssetAmount":1})");
    // Level 2 names a reward too, but its type is not that of a reward level.
    EXPECT_FALSE(GameData::AllRaceLevelDic.at(2).m_RewardData);
}

TEST_F(Tables, GoalsComeFromStackedSectionsWithTheirOwnColumns) {
    // The second section has its amount before its type, so columns must be looked up in the
    // section's own title row.
    addSheet("七日登录", "天数,奖励类型_1,奖励数值_1\n1,金币,5\n\n"
                         "卖车挑战,卖出数量,奖励数值_2,奖励类型_2\na,3,9,宝箱\nb,4,,\n,5,1,钱\nc,6,1,钱");
    GameData::InitMixReward();
    EXPECT_EQ(GameData::MixLoginRewardDic.at(0).RewardList.at(0).AssetType, "Gem");
    EXPECT_TRUE(GameData::MixLoginCycleDic.empty());
    // The row with a blank first cell ends the section, so c behind it is not read either.
    ASSERT_EQ(GameData::MixChallengeRewardDic.size(), 2u);
    EXPECT_EQ(GameData::MixChallengeRewardDic.at(0).RewardList.at(0).AssetAmount, 9);
    EXPECT_EQ(GameData::MixChallengeRewardDic.at(1).TargetNum, 4);
    EXPECT_EQ(GameData::MixChallengeRewardDic.at(1).UniqueId(), "MixReward_2_1");
}

TEST_F(Tables, DailyRewardsAreDrawnOnceAtTheirFirstLoad) {
    addSheet("改装配件配置", "配件id,配件星级\nplain,0\na,1\nb,2");
    addSheet("每日登陆",
             "天数,奖励类型1,奖励数值1,奖励类型2,奖励数值2,奖励类型3,奖励数值3\n3,配件,1,,,配件,1\n6,车辆,1,,,,");
    GameData::InitRefitGld();
    GameData::InitDailyRewardGld();
    auto& loaded = GameData::AllDailyRewardDic;
    // The two parts may come in either order, hence the sets. They differ, and the part of star 0
    // is not among them.
    EXPECT_EQ((std::set{loaded.at(1).GetRefitName(0), loaded.at(1).GetRefitName(1)}),
              (std::set<std::string>{"a", "b"}));
    EXPECT_EQ(loaded.at(2).GetRefitName(0), "1021000");
    // A name set after the first load outlives the second, so loading again must not draw anew.
    loaded.at(1).SetRefitName(0, "kept");
    GameData::InitDailyRewardGld();
    EXPECT_EQ(loaded.at(1).GetRefitName(0), "kept");
}
