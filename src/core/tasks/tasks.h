#pragma once
#include "core/tables/task_tables.h"
#include "core/tasks/car_sale.h"
#include "engine/core/event.h"

/// What the player has done today and ever. It counts in every scene, whether a screen listens or not.
struct Tasks {
    enum State { running, claimable, claimed, finished };  ///< of a row; `claimed` still offers the extra video

    // What the rooms report.
    static void UpdateDailyTaskAc(GameTaskType type);
    static void UpdateAchievementAc(GameAchievementType type);
    static void UpdateDailyTaskTimeAc();  ///< begins a new day, if one has come: tasks and video quotas

    static int GetDailyTaskCount(GameTaskType type);
    static void SetDailyTaskNum(GameTaskType type, int count);
    static int GetAchievementNum(GameAchievementType type);
    static void SetAchievementNum(GameAchievementType type, int count);
    static inline const Saved<int> DailyTaskGroupState{"DailyTaskGroupStateKey"};  ///< of the bonus for doing all tasks

    static bool isOpenForClaim(const GameTaskGLD& task);
    static bool isOpenForClaim(const GameAchievementGLD& achievement);
    static bool hasTaskToClaim();
    static bool hasAchievementToClaim();
    static inline Event<> countedAc;          ///< the red point may have to come on
    static inline Event<> UpdateTaskStateAc;  ///< it may have to come on or go out
    static inline Event<> startFtueAc;        ///< the lesson on daily tasks is due; at most once a launch
    static inline const Saved<int> lessonShown{"FtueTaskKey"};

    // The buttons beside the tasks'.
    static bool EnableCarKing();
    static void setEnableCarKing(bool enable);
    static inline Event<> UpdateCarKingBtn, UpdateCoinCarTaskBtn;

    static inline CarSale CarSaleTask;
    static inline Event<> saleEndedAc;                     ///< its time was up
    static void SetSaletTask(const MessageItem& message);  ///< starts the discount order that the chat offered
};
