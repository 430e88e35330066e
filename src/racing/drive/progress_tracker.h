#pragma once
#include "racing/drive/car_controller.h"

namespace Rundo {
/// How far a car has come along the racing line, and the point ahead of it that a driver aims at.
class ProgressTracker {
public:
    float lookAheadForTargetOffset = 6, lookAheadForTargetFactor = 0.35f;  ///< metres; seconds
    float lookAheadForSpeedOffset = 10, lookAheadForSpeedFactor = 0.55f;

    flat::Pose target;           ///< turned as the road is further on
    float progressDistance = 0;  ///< over all laps
    float raceCompletion = 0;    ///< percent
    float speed = 0;             ///< m/s, smoothed

    void start(const RacingLine& circuit, const CarMotion& car);
    void follow(const RacingLine& circuit, const CarMotion& car, float seconds);
    float targetDistance() const {
        return progressDistance + lookAheadForTargetOffset + lookAheadForTargetFactor * speed;
    }
    static float percent(float part, float whole);  ///< with two decimals, halves to the even one

private:
    void placeTarget(const RacingLine& circuit);
};
}
