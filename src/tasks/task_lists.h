#pragma once
#include "core/tasks/tasks.h"

/// What the task popup lists, in which order, and what the bonus is worth.
struct TaskLists {
    static int progressOf(const GameTaskGLD& task);
    /// Puts a stored state right by its count: below the need a row runs, and a running one that has it can be claimed.
    static void repairState(const Saved<int>& state, int progress, int need);

    /// To claim, running (of both the later rows first), claimed, finished.
    static std::vector<const GameTaskGLD*> tasksInOrder();
    /// To claim; then the next goal of each kind, again and again; the claimed ones last.
    static std::vector<const GameAchievementGLD*> achievementsInOrder();
    static int achievementsReached();

    static constexpr int RewardNum = 5000, GemNum = 5;  ///< of the bonus: cash for each level, and coins
    static int tasksReached();
    static void openBonusIfEarned();
    static int bonusGold();
    static int bonusGems();
};
