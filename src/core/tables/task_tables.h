#pragma once
#include "engine/data/enum_names.h"
#include "engine/data/saved.h"

/// The deeds that daily tasks count. Their names are part of stored keys.
enum class GameTaskType {
    BuyCarCount,
    SellCarCount,
    RepairCarCount,
    RentRandomEventCount,
    CompetitionCount,
    OpenBoxCount,
    RefitCarCount,
    OderMsgCount,
    ClickEarningCount
};
ENUM_NAMES(GameTaskType, BuyCarCount, SellCarCount, RepairCarCount, RentRandomEventCount, CompetitionCount,
           OpenBoxCount, RefitCarCount, OderMsgCount, ClickEarningCount);

/// The deeds that achievements count. Their names are part of stored keys.
enum class GameAchievementType {
    LoginRewardCount,
    RVAllCount,
    CollectCoinCount,
    CollectGemCount,
    BuyCarCount,
    SellCarCount,
    OpenBoxCount,
    RentRandomEventCount,
    CompetitionWinCount,
    OderMsgCount,
    GetCarKing
};
ENUM_NAMES(GameAchievementType, LoginRewardCount, RVAllCount, CollectCoinCount, CollectGemCount, BuyCarCount,
           SellCarCount, OpenBoxCount, RentRandomEventCount, CompetitionWinCount, OderMsgCount, GetCarKing);

/// A daily task.
struct GameTaskGLD {
    int Id = 0;
    std::string Name, Des;
    GameTaskType Type{};
    int NeedCount = 0;
    int RewardPopNum = 0;
    int RewardGemNum = 0;  ///< of `RewardType`
    std::string RewardType;

    /// 0 running, 1 to be claimed, 2 claimed with a video still on offer, 3 finished.
    Saved<int> State() const { return Saved<int>("GameDailyTaskStateKey_" + std::to_string(Id)); }
    std::string GetNameKey() const { return "txt_task_name_" + std::to_string(Id); }
};

struct GameAchievementGLD {
    int Id = 0, GroupID = 0;
    std::string Name, IconPath, Des;
    GameAchievementType Type{};
    std::string TypeName;
    int NeedCount = 0, Oder = 0;
    std::string RewardType;
    int RewardNum = 0;

    /// 0 running, 1 to be claimed, 2 claimed.
    Saved<int> State() const { return Saved<int>("GameAchievementStateKey_" + std::to_string(Id)); }
    std::string GetNameKey() const { return "txt_achievement_name_" + std::to_string(Id); }
    std::string GetDesKey() const { return "txt_achievement_des_" + std::to_string(Id); }
};

/// A car to buy for a reward.
struct GameCoinCarTaskGLD {
    std::string CarType;
    int Index = 0;  ///< its row in the sheet, from 1
    int RewardGoldNum = 0, RewardPopNum = 0;

    /// 0 open, 1 bought, 2 claimed.
    Saved<int> State() const { return Saved<int>("GameCoinCarTaskStateKey_" + CarType); }
};

/// An activity that runs for a while.
struct ComActivity {
    std::string Id;
    DateTime StartTime, EndTime;
    int MinLevel = 0;
    std::string BtnPrefab, PopPrefab;
    int ParentIndex = 0;  ///< which place of the main screen holds its button

    bool isOpenAt(DateTime time) const { return StartTime < time && time < EndTime; }
};

/// How a step of the tutorial is reported.
struct GameGuideEventGld {
    std::string EventKey, Name, level, EventType;
};
