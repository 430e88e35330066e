#pragma once
#include "core/records.h"
#include "core/reward_data.h"
#include "engine/core/world.h"
#include <vector>

/// How a race is ordered through the race fields of `GameData`, and what its result is worth.
struct Races {
    struct Stars {
        int earned = 0, best = 0;  ///< by this race; by earlier ones
        bool anyNew() const { return earned > best; }
    };
    static constexpr const char* lobby = "GameDriveCarSelectPopup";
    static inline ClassWide<bool> lobbyOpensOnFun;  ///< a note for its next opening: not the map, but the race for fun
    static constexpr int popularityLevel = 3;       ///< from which on there are races
    static constexpr int mostStars = 3;
    /// Values of `GameData::Ftue_CarRace`.
    enum LessonStep { beforeFirstRace = 0, afterFirstRace = 10, lessonOver = 20 };

    static void setLevel(const RaceLevel* level);  ///< null: a race that counts for no level
    static void setCar(const CarPtr& car);
    /// A race from outside the lobby, as a chat orders it: nothing of the lobby's last choice is left in it.
    static void orderPlainRace(const CarPtr& car);
    static bool isChallenge();
    static bool isWin(int rank);  ///< of the race that is set
    static float recentFirsts();  ///< share of first places of late: each race counts 15 %

    static const RaceLevel& ratedLevel();  ///< whose time and coins hold for the race that is set
    static std::vector<RewardData> rollStarRewards(const RaceLevel& level);
    static int hundredths(float seconds);  ///< all that the player sees of a time, and so all that counts
    static int starsFor(int rank, float seconds, const RaceLevel& level);
    static std::vector<RewardData> rewardsFor(const Stars& stars);             ///< of the new ones
    static void payStars(const std::vector<RewardData>& rewards, int factor);  ///< stores them and tells no screen
    /// Once, as the player crosses the line: stars, rewards, win, order and event all count from this frame on.
    static Stars bookResult(int rank, float seconds);
    static void UpdateRaceData(int rank, int stars);
    /// The race that is set was ordered, and has been finished at least once: the customer pays, whatever comes after.
    static bool orderIsDone();
};
