#pragma once
#include "core/records.h"
#include "core/tables/race_tables.h"

/// The rules of the lobby: which levels are open, what their prizes do, and which cars may race.
struct Ladder {
    static constexpr const char* marketPrize = "UnlockCar";  ///< the kind of prize that opens a car's market
    /// Of a node on the map. A prize that waits makes it one higher.
    enum State { locked, passed, current, currentWithPrize };

    static bool isRace(const RaceLevel& level);
    static bool isReward(const RaceLevel& level) { return level.m_RaceLevelType == RaceLevelType::RewardLevel; }
    static bool waitsForWins(const RaceLevel& level);
    static void passWonLevel();  ///< the reached one may ask for fewer wins than when they were counted
    static std::string winningPlaces(const RaceLevel& level);  ///< in words
    static bool isOpen(const RaceLevel& level, int reached);
    static State stateOf(const RaceLevel& level, int reached);
    static bool wasJustOpened(const RaceLevel& level, int reached);  ///< by the step to `reached`

    static bool offersPrize(const RaceLevel& level);   ///< not when the player has it already, however he got it
    static CarPtr claimPrize(const RaceLevel& level);  ///< once; the car, if it was one
    static CarPtr UnLockCar(const std::string& pType, int pTrumpType);

    static bool fitsClass(const CarData& car, const std::string& carClass);  ///< any car fits the empty class
    static std::vector<CarPtr> eligibleCars(const std::string& carClass);    ///< those that fit first, the best first
    static const CurGLD* marketFor(const std::string& carClass);             ///< where to look for one
};
