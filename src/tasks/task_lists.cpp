/*
 * Works out the order, the progress and the counts that the task popup shows, straight from the
 * tables and the stored states, and keeps no data of its own. The comparisons rely on the order of
 * the states: running is lowest, then claimable, then the ones after a claim.
 */
#include "tasks/task_lists.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include <algorithm>
#include <map>

int TaskLists::progressOf(const GameTaskGLD& task) {
    int count = Tasks::GetDailyTaskCount(task.Type);
    // The lesson asks for fewer sales than the sheet.
    bool claimedInLesson =
        task.Type == GameTaskType::SellCarCount && task.State() > Tasks::claimable && Tasks::lessonShown.isStored();
    // If the sheet asks for 5 sales and the lesson's task was claimed after 2, this returns 5.
    // With 2, repairState would set the claimed task back to running.
    return claimedInLesson ? std::max(count, task.NeedCount) : count;
}

void TaskLists::repairState(const Saved<int>& state, int progress, int need) {
    // With a need of 3, a progress of 2 gives running whatever was stored. A progress of 3 lifts
    // running to claimable, while a claimed state is higher and stays.
    int sound = progress < need ? Tasks::running : std::max<int>(state, Tasks::claimable);
    if (state != sound) state = sound;
}

std::vector<const GameTaskGLD*> TaskLists::tasksInOrder() {
    std::vector<const GameTaskGLD*> tasks;
    for (const GameTaskGLD& task : GameData::AllGameTaskList)
        tasks.insert(task.State() <= Tasks::claimable ? tasks.begin() : tasks.end(), &task);
    // Rows not yet claimed were put in at the front, so they stand in reverse: running A and B
    // with claimed C give B, A, C. The stable sort keeps that order among equals, and -1 brings
    // the claimable ones ahead of running.
    std::ranges::stable_sort(tasks, {},
                             [](auto* task) { return task->State() == Tasks::claimable ? -1 : task->State().get(); });
    return tasks;
}

std::vector<const GameAchievementGLD*> TaskLists::achievementsInOrder() {
    enum Section { toClaim, toReach, done };
    std::map<GameAchievementType, int> passes;
    std::multimap<std::tuple<Section, int, int>, const GameAchievementGLD*> sorted;
    for (const GameAchievementGLD& row : GameData::AllGameAchievementGLDList) {
        // Equal keys in a multimap keep the order of insertion, so the claimed rows, like those to
        // claim, stay in table order.
        if (row.State() == Tasks::claimed) sorted.insert({{done, 0, 0}, &row});
        else if (Tasks::isOpenForClaim(row)) sorted.insert({{toClaim, 0, 0}, &row});
        else sorted.insert({{toReach, passes[row.Type]++, int(row.Type)}, &row});
    }
    std::vector<const GameAchievementGLD*> rows;
    for (auto& [place, row] : sorted) rows.push_back(row);
    return rows;
}

int TaskLists::achievementsReached() {
    return int(std::ranges::count_if(GameData::AllGameAchievementGLDList, [](auto& row) {
        // A row still stored as running counts as reached once it is open for a claim.
        return row.State() != Tasks::running || Tasks::isOpenForClaim(row);
    }));
}

int TaskLists::tasksReached() {
    return int(
        std::ranges::count_if(GameData::AllGameTaskList, [](auto& row) { return row.State() != Tasks::running; }));
}

void TaskLists::openBonusIfEarned() {
    // Only a running bonus is opened, so one that was already claimed does not come back.
    if (tasksReached() == int(GameData::AllGameTaskList.size()) && Tasks::DailyTaskGroupState == Tasks::running)
        Tasks::DailyTaskGroupState = Tasks::claimable;
}

// At level 3 this is 5000 * 3 = 15000.
int TaskLists::bonusGold() { return RewardNum * Popularity::CarPopularityLevel(); }

int TaskLists::bonusGems() { return GameData::Abtest_GP_ABCTest == 0 ? GemNum : 0; }
