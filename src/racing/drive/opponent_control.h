#pragma once
#include "racing/drive/catch_up.h"
#include "racing/drive/line_driver.h"

namespace Rundo {
/// Drives a computer car of the real race, or the player's after the finish.
class OpponentControl : public LineDriver {
public:
    OpponentControl(Race& race, Racer& stats);

    /// Makes it the player's rival. Its car gets tyres, thrust and gearing that match his: the catch-up rule only
    /// lifts a cap, and a tuned car would drive alone.
    void SetPlayer(const Racer& player);
    void step(float seconds);

    CatchUp catchUp;
    float respawnTime = 10;
    float brakeSpeed = 50;  ///< in the brake zone that it is in
    bool brakezone = false;
    float stuckTimer = 0, reverseTimer = 0;
    float likes = 0;  ///< metres ahead of the player where this driver feels at home

private:
    void Sensors(float seconds);
    void AttemptOvertake(const CarController& other);
    float eagerness() const;
    float home() const;
    void hunt(float seconds);
    void findBrakeZone();
    float nerveForBend() const;
    float paceOnStraights() const;
    void checkStuck(float seconds);

    Race& race;
    Racer& stats;
    const Racer* playerStats = nullptr;
    CarFigures matched;          ///< the player's, with only some of what his parts add: they are to help
    float nerve = 0, dares = 1;  ///< share of the possible speed in bends: as a rule, and in this one
    float keepBehind = 0;        ///< the speed that keeps it off the car in front
    bool pressed = false, bendInView = false;
};
}
