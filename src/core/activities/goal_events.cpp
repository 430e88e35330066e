/*
 * Defines the goals of two events and decides which of them are reached, claimed or missed. The
 * theme event adds up its counts over its whole length, while the May event keeps counts for one
 * day, which `RefreshDate` clears when a later day begins. In both, `isDue` compares `progress`
 * with the goal's target.
 */
#include "core/activities/goal_events.h"
#include "core/activities/activities.h"
#include "core/clock_ahead.h"
#include "core/zub_keys.h"

namespace {
RewardData cash(int amount) { return {.AssetType = ZubKeys::GoldKey, .AssetAmount = amount}; }

MixRewardGld themeGoal(int type, int id, const RewardData& prize) {
    return {.Type = type, .Id = id, .TargetNum = 2, .RewardList = {prize}};
}

MixRewardGld dailyGoal(const char* group, int prize) {
    return {.Id = 1, .Group = group, .TargetNum = 5, .RewardList = {cash(prize)}};
}

MixRewardGld wallpaperOfDay(int day) {
    RewardData wallpaper{.AssetType = ZubKeys::DialogSkinKey, .Order = day, .AssetAmount = 1};
    return {.Id = day, .Group = MayDayEvent::dayGroup, .TargetNum = 1, .RewardList = {wallpaper}};
}

// Takes the row without a check, so the sheet of activities must have been read before any date of
// this event is asked for.
DateTime firstDay() { return GameData::ActivityDic.at(Activities::mayDay).StartTime.date(); }
}

const std::vector<MixRewardGld> ThemeEvent::MixGldList{
    themeGoal(carsBought, 10001, cash(22222)),
    themeGoal(ordersDone, 10002, cash(22222)),
    themeGoal(daysVisited, 10003, {.AssetType = ZubKeys::CarKey, .Order = -1, .AssetId = "1002000", .AssetAmount = 1}),
};

void ThemeEvent::countToday() {
    // Several visits on one day count once, since `LoginTime` holds the day last counted.
    if (hasBegunToday(LoginTime)) return;
    LoginTime = GameData::Today();
    LoginNum += 1;
    RefreshUiAc();
}

int ThemeEvent::progress(const MixRewardGld& goal) {
    return goal.Type == carsBought ? GainCarNum : goal.Type == ordersDone ? DialogNum : LoginNum;
}

const std::vector<MixRewardGld> MayDayEvent::MixGldList{
    dailyGoal(buyGroup, 51000), dailyGoal(raceGroup, 510000),
    wallpaperOfDay(1),          wallpaperOfDay(2),
    wallpaperOfDay(3),          wallpaperOfDay(4),
    wallpaperOfDay(5),
};

void MayDayEvent::RefreshDate() {
    int day = int((GameData::Today() - firstDay()) / days);
    // With 6 stored and today being day 2, this gives 3: the counts then last through day 3 and
    // are cleared on day 4.
    if (DateOffset > day + 1) DateOffset = day + 1;  // the clock was ahead
    if (day <= DateOffset) return;
    DateOffset = day;
    RvNum = GainCarNum = CarRaceNum = 0;
}

int MayDayEvent::progress(const MixRewardGld& goal) {
    // The wallpapers are measured by `RvNum`.
    return goal.Group == buyGroup ? GainCarNum : goal.Group == raceGroup ? CarRaceNum : RvNum;
}

bool MayDayEvent::isDue(const MixRewardGld& goal) {
    // A wallpaper can be due on its own date only; afterwards `isMissed` reports it.
    if (goal.Group == dayGroup && dateOf(goal) != GameData::Today()) return false;
    return progress(goal) >= goal.TargetNum && !isClaimed(goal);
}

// Ids start at 1, so wallpaper 3 belongs to the date two days after the first.
DateTime MayDayEvent::dateOf(const MixRewardGld& day) { return firstDay() + (day.Id - 1) * days; }

bool MayDayEvent::isMissed(const MixRewardGld& day) {
    return day.Group == dayGroup && dateOf(day) < GameData::Today() && !isClaimed(day);
}
