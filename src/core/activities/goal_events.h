#pragma once
#include "core/tables/reward_tables.h"
#include "engine/core/event.h"

// The two events that are lists of goals. Their controllers count; what is counted and due stands here.

inline bool isClaimed(const MixRewardGld& goal) { return goal.GainState() > 0; }

/// "Two of everything": three goals, counted over the whole event.
struct ThemeEvent {
    enum GoalType { carsBought = 11, ordersDone, daysVisited };
    static const std::vector<MixRewardGld> MixGldList;

    static inline const Saved<int> GainCarNum{"Activiy20220222GainCar"}, DialogNum{"Activiy20220222Dialog"},
        LoginNum{"Activiy20220222Login"};
    static inline const Saved<DateTime> LoginTime{"Activiy20220222TimeKey"};  ///< the day last counted
    static inline Event<> RefreshUiAc;                                        ///< a new day has been counted

    static void countToday();
    static int progress(const MixRewardGld& goal);
    static bool isDue(const MixRewardGld& goal) { return progress(goal) >= goal.TargetNum && !isClaimed(goal); }
};

/// "Busy week": two goals that must be reached within one day, and a wallpaper for each of its first five days.
struct MayDayEvent {
    static constexpr const char *buyGroup = "2022050101", *raceGroup = "2022050102", *dayGroup = "2022050103";
    static constexpr const char* RvKey = "五一皮肤补领";  ///< the video that makes up for a missed day
    static const std::vector<MixRewardGld> MixGldList;

    static inline const Saved<int> GainCarNum{"Activiy20220501TaskGainCar"}, CarRaceNum{"Activiy20220501TaskCarRace"},
        RvNum{"Activiy20220501TaskRv"};
    static inline const Saved<int> DateOffset{"Activiy20220501TaskDate"};  ///< the day that these count, from 0
    static inline Event<> RefreshUiAc;                                     ///< a goal has been claimed

    static void RefreshDate();  ///< a new day counts from nothing
    static int progress(const MixRewardGld& goal);
    static bool isDue(const MixRewardGld& goal);

    static DateTime dateOf(const MixRewardGld& day);
    static bool isMissed(const MixRewardGld& day);  ///< over, and not claimed
};
