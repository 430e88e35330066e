/*
 * Loads the goals a player works towards, daily tasks, achievements and cars to buy, along with
 * the tutorial's report events and the timed activities. The rows carry the fixed part of a goal;
 * progress is stored apart, under keys built from a row's id or car type, so changing those in a
 * sheet detaches a row from its saved state. InitGameTaskGLD also adapts the selling tasks for a
 * player who has not had the lesson on tasks yet.
 */
#include "core/tables/task_tables.h"
#include "core/store/player_prefs.h"
#include "core/tables/loading.h"

TABLE(AllGameTaskList);
TABLE(AllGameAchievementGLDList);
TABLE(AllGameCoinCarTaskGLDList);
TABLE(AllGameGuideEventGldDic);
TABLE(ActivityDic);

namespace {
/// Until the tasks' tutorial has run, selling takes just the two cars that lead up to it.
void easeFirstSellTask(std::vector<GameTaskGLD>& tasks) {
    constexpr int easedCount = 2;
    for (GameTaskGLD& task : tasks) {
        if (task.Type != GameTaskType::SellCarCount) continue;
        // The text is changed first because the search needs the old number. A task to sell 5 cars
        // has its "5" turned into "2", and then NeedCount becomes 2; the other way round, the old
        // number would be lost.
        task.Des = replaceText(task.Des, std::to_string(task.NeedCount), std::to_string(easedCount));
        task.NeedCount = easedCount;
    }
}

// clang-format off
auto readDailyTasks() {
    using Row = GameTaskGLD;
    using enum GameTaskType;
    // BuyCarCount is also the fallback, so a misspelled condition in the sheet turns into a
    // car-buying task instead of standing out.
    const SheetWords<GameTaskType> deeds{BuyCarCount, {
        {"收车数量", BuyCarCount},
        {"卖车数量", SellCarCount},
        {"整备车辆数量", RepairCarCount},
        {"处理租车事件次数", RentRandomEventCount},
        {"参加比赛次数", CompetitionCount},
        {"开箱次数", OpenBoxCount},
        {"改车数量", RefitCarCount},
        {"完成订单数量", OderMsgCount},
        {"放置收益领取次数", ClickEarningCount},
    }};
    return Sheet("Daily_tasks").read<Row>({"任务id"}, {
        {"任务id", &Row::Id, strict},
        {"任务描述", &Row::Des},
        {"任务条件", &Row::Name},
        {"任务条件", &Row::Type, deeds},
        {"任务完成数量", &Row::NeedCount},
        {"奖励知名度经验", &Row::RewardPopNum},
        {"奖励钱数量", &Row::RewardGemNum},
        {"奖励类型", &Row::RewardType, currencyWord},
    }).list();
}

auto readAchievements() {
    using Row = GameAchievementGLD;
    using enum GameAchievementType;
    // Both the 王牌车 and the Plomek wording count as GetCarKing, so such achievements share one
    // number. CollectCoinCount doubles as the fallback.
    const SheetWords<GameAchievementType> deeds{CollectCoinCount, {
        {"领取签到奖励次数", LoginRewardCount},
        {"累积观看广告", RVAllCount},
        {"累积获得现金", CollectCoinCount},
        {"累积获得高级货币", CollectGemCount},
        {"累积收车数量", BuyCarCount},
        {"累积抽配件宝箱数量", OpenBoxCount},
        {"累积处理租车随机事件数量", RentRandomEventCount},
        {"赢得比赛次数", CompetitionWinCount},
        {"累积处理订单消息数量", OderMsgCount},
        {"获得王牌车数量", GetCarKing},
        {"获得Plomek数量", GetCarKing},
    }};
    return Sheet(withTestVariant("Achievements")).read<Row>({"id"}, {
        {"id", &Row::Id, strict},
        {"组id", &Row::GroupID},
        {"成就名", &Row::Name},
        {"icon", &Row::IconPath},
        {"成就描述", &Row::Des},
        {"成就完成条件", &Row::TypeName},
        {"成就完成条件", &Row::Type, deeds},
        {"成就完成条件参数", &Row::NeedCount},
        {"成就顺序", &Row::Oder},
        {"成就奖励类型", &Row::RewardType, currencyWord},
        {"成就奖励数值", &Row::RewardNum},
    }).list();
}

auto readCarsToBuy() {
    using Row = GameCoinCarTaskGLD;
    // The id column is read twice, once for the car's type and once for the row number that
    // becomes Index.
    return Sheet("收车任务").read<Row>({"车辆id"}, {
        {"车辆id", &Row::CarType},
        {"车辆id", [](Row& task, const SheetCell& cell) { task.Index = cell.row; }},
        {"奖励钱数量", &Row::RewardGoldNum},
        {"奖励知名度经验", &Row::RewardPopNum},
    }).list();
}
}

void GameTables::InitGameTaskGLD() {
    AllGameTaskList = readDailyTasks();
    // "FtueTaskKey" is the key behind Tasks::lessonShown. It is looked at only while loading: once
    // the lesson is stored, the eased numbers stay in the table until this runs again.
    if (!ZubPlayerPrefs::HasKey("FtueTaskKey")) easeFirstSellTask(AllGameTaskList);
    AllGameAchievementGLDList = readAchievements();
    AllGameCoinCarTaskGLDList = readCarsToBuy();
}

void GameTables::InitGameGuideGLD() {
    using Row = GameGuideEventGld;
    AllGameGuideEventGldDic = Sheet("新手引导埋点").read<Row>({"eventkey"}, {
        {"eventkey", &Row::EventKey},
        {"名字", &Row::Name},
        {"顺序", &Row::level},
        {"类型", &Row::EventType},
    }).by(&Row::EventKey);
}

void GameTables::InitActivityGld() {
    using Row = ComActivity;
    // Any variant but 0 gets the sheet without races. Both times are strict columns because
    // ComActivity::isOpenAt compares against them, with both ends excluded.
    ActivityDic = Sheet(GameData::Abtest_GP_ABCTest != 0 ? "特殊活动_no_race" : "特殊活动").read<Row>({"活动名称"}, {
        {"活动名称", &Row::Id},
        {"开启时间", &Row::StartTime, strict},
        {"结束时间", &Row::EndTime, strict},
        {"等级限制", &Row::MinLevel, strict},
        {"生成入口", &Row::BtnPrefab},
        {"生成弹窗", &Row::PopPrefab},
        {"父级索引", &Row::ParentIndex, strict},
    }).by(&Row::Id);
}
// clang-format on
