#include "racing/drive/progress_tracker.h"

namespace Rundo {
void ProgressTracker::start(const RacingLine& circuit, const CarMotion& car) {
    progressDistance = car.distance;
    placeTarget(circuit);
}

void ProgressTracker::follow(const RacingLine& circuit, const CarMotion& car, float seconds) {
    constexpr float slack = 5;  // metres that a car may roll back without losing progress
    speed += (length(car.velocity) - speed) * flat::share(seconds);
    placeTarget(circuit);
    // Only metres along the road count: else a car at the edge would seem to be ahead, and ranks would flicker.
    RacingLine::Spot progressPoint = circuit.GetRoutePoint(progressDistance);
    float behind = dot(progressPoint.place - car.position, flat::ahead(progressPoint.yaw));
    if (behind < 0 || behind > slack) progressDistance -= behind * 0.5f;
}

void ProgressTracker::placeTarget(const RacingLine& circuit) {
    target.place = circuit.GetRoutePoint(targetDistance()).place;
    target.yaw =
        circuit.GetRoutePoint(progressDistance + lookAheadForSpeedOffset + lookAheadForSpeedFactor * speed).yaw;
}

float ProgressTracker::percent(float part, float whole) { return float(std::nearbyint(1e4 * part / whole) / 100); }
}
