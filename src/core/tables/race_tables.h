#pragma once
#include "core/reward_data.h"
#include <optional>

/// A computer driver's car: the ranges from which its performance is drawn.
struct AiCarConfiguration {
    int CarId = 0;
    std::string Type;          ///< its own id, whose third piece is `CarId`
    std::string model, paint;  ///< the car type that it looks like; "#RRGGBB"
    std::vector<std::string> RaceLevels;
    int GearNum = 0, EngineTorque = 0;
    float NitroTimeMin = 0, NitroTimeMax = 0;
    int NitroAddedSpeedMin = 0, NitroAddedSpeedMax = 0, TopSpeedMin = 0, TopSpeedMax = 0;
    float AccTimeMin = 0, AccTimeMax = 0;
};

enum class RaceLevelType { None = -1, RewardLevel, AllCarLevel, SpecifyCarLevel };

/// A level of the race ladder.
struct RaceLevel {
    RaceLevelType m_RaceLevelType = RaceLevelType::None;
    int LevelId = 0, NextLevelId = 0, ShowLevelId = 0;
    int UnlockLevel = 0;       ///< of popularity
    int DriverNumber = 0;      ///< wins that complete it
    int WinRank = 0;           ///< the worst place that counts as a win
    std::string SpecifyLevel;  ///< the car class that it asks for
    float Difficulty = 0;      ///< the rivals' extra speed
    int WinTime = 0;           ///< seconds for three stars
    int GemNum = 0, RaceLap = 0;
    std::optional<RewardData> m_RewardData;  ///< of a reward level
};
