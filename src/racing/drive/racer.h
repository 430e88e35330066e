#pragma once
#include "racing/drive/progress_tracker.h"
#include <string>

class Race;

/// "01:15:45": minutes, seconds and hundredths.
std::string formatRaceTime(float seconds);

/// One car of a race with its record: the nodes and checkpoints that it has passed, its laps and its times.
class Racer {
public:
    explicit Racer(Race& race) : race(race) {}
    virtual ~Racer() = default;

    CarController CarCtrl;
    Rundo::ProgressTracker tracker;
    bool IsPlayer = false;

    int rank = 0, lap = 1;
    float lapTimeCounter = 0, totalTimeCounter = 0, prevLapCounter = 0, bestLapCounter = 0;  ///< seconds; 0: none yet
    float speedRecord = 0;  ///< the sum of the speeds at the speed traps
    float finishSpeed = 0;  ///< m/s
    float driftPoints = 0;
    bool finishedRace = false, knockedOut = false, goingWrongway = false, passedAllNodes = false;
    size_t currentNodeNumber = 0, lastPassedNode = 0;
    std::vector<bool> passedcheckpoints;
    float ghostTime = 0;  ///< seconds for which it still passes through other cars

    bool racing() const { return !finishedRace && !knockedOut; }
    virtual bool ignoresCollisions() const { return ghostTime > 0 || knockedOut; }
    std::string totalRaceTime() const { return formatRaceTime(totalTimeCounter); }

    virtual void putOnGrid(const flat::Pose& slot);
    virtual void drive(float /*seconds*/) {}         ///< sets the inputs of its car, unless somebody else does
    void keepRecord(float seconds, float cameFrom);  ///< after the car has moved on from that distance
    void NewLap();
    virtual void FinishRace();

protected:
    virtual float completion() const = 0;
    virtual void CheckForRespawn(float seconds) = 0;
    void respawn();

    Race& race;
    float reviveTimer = 0;

private:
    void passNodes();
    void passCheckpoints(float cameFrom);
    void CalculateRaceTimes(float seconds);
    void watchDirection(float seconds);

    float wrongwayTimer = 0;
};
