/*
 * Loads the daily rewards and the goals for logins, level-ups, sold cars and orders. The daily
 * sheet names only kinds of reward; RandomReward then settles which part or car a line gives and
 * keeps it under a key of day and line. That draw needs PartDataAllDic filled before. The goals
 * come from sections of one sheet, which readGoals turns into tables of the same form.
 */
#include "core/tables/reward_tables.h"
#include "core/cars/part_data.h"
#include "core/tables/loading.h"
#include "engine/core/world.h"

TABLE(AllDailyRewardDic);
TABLE(MixLoginRewardDic);
TABLE(MixLoginCycleDic);
TABLE(MixLevelUpRewardDic);
TABLE(MixChallengeRewardDic);
TABLE(MixOrderRewardDic);

namespace {
void readDayLines(DailyRewardGld& day, const SheetCell& cell) {
    // Order is the place among the lines kept, from 0: if the second line is blank, the third gets
    // Order 1. It therefore equals the index in RewardList that RandomReward uses.
    for (std::string line : {"1", "2", "3"})
        if (const std::string& word = cell.beside("奖励类型" + line).text; !word.empty())
            day.RewardList.push_back({.AssetType = currencyWord(word),
                                      .Order = int(day.RewardList.size()),
                                      .AssetAmount = cell.beside("奖励数值" + line).asStrictInt()});
}

void GetMixRewardList(MixRewardGld& goal, const SheetCell& cell) {
    for (std::string ending : {"_1", "_2", "_3"}) {
        std::string typeTitle = "奖励类型" + ending;
        // Sections can have fewer reward columns than three, so the column is looked for before
        // its cell is read.
        if (!cell.sheet.hasColumn(typeTitle) || cell.beside(typeTitle).text.empty()) continue;
        RewardData& reward = goal.RewardList.emplace_back();
        reward.AssetType = currencyWord(cell.beside(typeTitle).text);
        reward.AssetAmount = cell.beside("奖励数值" + ending).asStrictInt();
        readRewardPartOrCar(reward, cell, ending);
    }
}

OrderedMap<int, MixRewardGld> readGoals(Sheet& sheet, const std::string& title, int type,
                                        std::vector<SheetColumn<MixRewardGld>> targets = {}) {
    targets.emplace_back(title, GetMixRewardList);
    // The sheet is shared and moved to the section here, so this must come before the read. Ids
    // count from 0 in each section.
    sheet.goToSection(title);
    OrderedMap<int, MixRewardGld> goals;
    for (MixRewardGld& goal : sheet.read({title}, targets).list()) {
        goal.Type = type;
        goal.Id = int(goals.size());
        goals[goal.Id] = goal;
    }
    return goals;
}
}

void GameTables::InitDailyRewardGld() {
    using Row = DailyRewardGld;
    AllDailyRewardDic =
        Sheet("每日登陆").read<Row>({"天数"}, {{"天数", &Row::Id, strict}, {"天数", readDayLines}}).byRowNumber();
    // Draws only while no day has been set yet; later launches keep the parts drawn before.
    if (GameData::CurDay >= 0) return;
    GameData::CurDay = 0;
    RefreshDailyReward();
}

void GameTables::RefreshDailyReward() {
    for (auto& [number, day] : AllDailyRewardDic) day.RandomReward();
}

void GameTables::InitMixReward() {
    using Row = MixRewardGld;
    int test = GameData::Abtest_GP_ABCTest;
    Sheet sheet(test == 1 ? "七日登录_B" : test == 2 ? "七日登录_C" : "七日登录");
    MixLoginRewardDic = readGoals(sheet, "天数", 0);
    MixLoginCycleDic = readGoals(sheet, "每周登录", 0);
    MixLevelUpRewardDic = readGoals(sheet, "冲级奖励等级", 1, {{"冲级奖励等级", &Row::TargetNum, strict}});
    MixChallengeRewardDic =
        readGoals(sheet, "卖车挑战", 2, {{"卖车挑战", &Row::TargetId}, {"卖出数量", &Row::TargetNum, strict}});
    MixOrderRewardDic = readGoals(sheet, "订单累计数量", 3, {{"订单累计数量", &Row::TargetNum, strict}});
}

void DailyRewardGld::RandomReward() const {
    // The pool is made anew for each day, so a part can return on another day but not twice on the
    // same one.
    std::vector<std::string> parts;
    for (auto& [id, part] : GameData::PartDataAllDic)
        if (part->isTuningPart()) parts.push_back(id);

    for (int line = 0; line < int(RewardList.size()); ++line) {
        if (RewardList[line].AssetType == ZubKeys::CarKey) SetRefitName(line, GetCarType());
        if (RewardList[line].AssetType != ZubKeys::RefitKey || parts.empty()) continue;
        // The upper bound must be exclusive, as begin() plus the size would be past the last part.
        // Once the pool is empty, the lines left get no new part.
        auto part = parts.begin() + world().random.whole(0, int(parts.size()));
        SetRefitName(line, *part);
        parts.erase(part);
    }
}

std::string DailyRewardGld::GetCarType() const {
    // Days 0 to 2, 3 to 5 and 6 to 7 each share a car, so day 4 gives "1002000"; other days give
    // none.
    if (Id < 0 || Id > 7) return "";
    return Id <= 2 ? "1008000" : Id <= 5 ? "1002000" : "1021000";
}

Saved<std::string> DailyRewardGld::drawn(int line) const {
    return Saved<std::string>(formatText("DailyRefit_{0}_{1}", Id, line));
}

std::string MixRewardGld::UniqueId() const {
    // A Group replaces the type's number: without one, type 1 and Id 0 give "MixReward_1_0".
    return formatText("MixReward_{0}_{1}", Group.empty() ? std::to_string(Type) : Group, Id);
}
