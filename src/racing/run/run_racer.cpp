/*
 * Adapts a racer to the test race and turns held keys and the stick into smooth inputs for a car.
 * RunInputs keeps its values between frames and moves each by a rate times the frame's seconds, so
 * one step for each frame is expected. Only at the end of a step are they written to the car.
 */
#include "racing/run/run_racer.h"
#include "racing/drive/race.h"

using flat::share;

namespace {
constexpr float firstLapStartsAt = 60, respawnsAfter = 5;  // seconds
constexpr float sensitivity = 5, gravity = 5;              // of a key: how fast its input rises and falls
constexpr float stickDeadZone = 0.1f, slidesAbove = 60, mostHandBrake = 0.7f;
}

namespace TrackRaceGame {
void RaceStatistics::putOnGrid(const flat::Pose& slot) {
    tracker = RaceProgressTracker();
    Racer::putOnGrid(slot);
    lapTimeCounter = firstLapStartsAt;
}

float RaceStatistics::completion() const {
    return tracker.percent(tracker.progressDistance, RaceProgressTracker::lapsMeasured * race.course.line.Length());
}

void RaceStatistics::CheckForRespawn(float seconds) {
    if (finishedRace && knockedOut) return;
    bool lost = CarCtrl.tilted() || (race.rules.forceWrongwayRespawn && goingWrongway);
    // Only an unbroken spell counts: four seconds tilted, one frame upright and four more do not
    // add up to a respawn.
    reviveTimer = lost ? reviveTimer + seconds : 0;
    if (reviveTimer >= respawnsAfter) respawn();
}
}

void RunInputs::step(const DriveKeys& keys, bool brakeByKeyboard, CarController& car, float seconds) {
    float stick = keys.stick ? keys.stick->x : 0, speed = car.currentSpeed();
    steer(leftInput, keys.left, -stick, seconds);
    steer(rightInput, keys.right, stick, seconds);
    boostInput = share(boostInput + (keys.nitro ? sensitivity : -gravity) * seconds);
    // Runs before the hand brake is worked out, because it may switch UseHandBreak.
    brakeOrGo(keys, brakeByKeyboard, speed < 0.01f, seconds);
    if (UseHandBreak)
        BrakeHandInput = speed > slidesAbove ? SteerCurve.at(std::max(leftInput, rightInput))
                                             : std::clamp(BrakeHandInput - 3 * seconds, 0.0f, mostHandBrake);

    car.motorInput = throttleInput;
    car.steerInput = rightInput - leftInput;
    car.ActiveNitro = boostInput > 0.5f;
    car.brakeInput = UseHandBreak ? 0 : brakeInput;
    // In hand-brake mode the ordinary brake is released and its input goes to the hand brake,
    // added to the part that comes from steering and capped at 1.
    car.handbrakeInput = UseHandBreak ? share(brakeInput + BrakeHandInput) : 0;
}

void RunInputs::steer(float& input, bool held, float stick, float seconds) const {
    // A held key wins over the stick. It takes a third of a second from 0 to 1, and letting go
    // takes a fifth back to 0.
    input = share(held ? input + 3 * seconds : stick > stickDeadZone ? MoveDirCurve.at(stick) : input - 5 * seconds);
}

void RunInputs::brakeOrGo(const DriveKeys& keys, bool brakeByKeyboard, bool stands, float seconds) {
    bool pulledBack = keys.stick && keys.stick->y < 0, brakes = keys.brake || pulledBack;
    // The mode changes only here, so braking on the move keeps the brake it began with.
    if (stands) UseHandBreak = !brakes;
    if (pulledBack && !keys.brake) brakeInput = -keys.stick->y;
    else brakeInput = share(brakeInput + (brakes ? sensitivity : -sensitivity) * seconds);
    // No key is needed to drive: the throttle rises whenever the player does not brake.
    float throttleChange = !brakes ? 3 : keys.brake && !brakeByKeyboard ? -3 : -5;
    throttleInput = share(throttleInput + throttleChange * seconds);
}
