#pragma once
#include "core/reward_data.h"
#include "engine/data/saved.h"

/// A day of the daily rewards. The sheet names no part and no car for its lines: they are drawn and stored.
struct DailyRewardGld {
    int Id = 0;  ///< the day, 1 to 7
    std::vector<RewardData> RewardList;

    void RandomReward() const;
    std::string GetRefitName(int line) const { return drawn(line); }  ///< the part's id or the car's type
    void SetRefitName(int line, const std::string& value) const { drawn(line) = value; }
    std::string GetCarType() const;
    int GetCarColor() const { return 1; }

private:
    Saved<std::string> drawn(int line) const;
};

/// A goal and its reward.
struct MixRewardGld {
    int Type = 0;       ///< 0 a login day, 1 a level, 2 cars sold, 3 orders done; events have their own
    int Id = 0;         ///< from 0 within its table
    std::string Group;  ///< of an event's goal
    int CurNum = 0, TargetNum = 0;
    std::string TargetId;
    std::vector<RewardData> RewardList;

    std::string UniqueId() const;
    Saved<int> GainState() const { return Saved<int>(UniqueId()); }  ///< 0 until it is claimed
};
