#pragma once
#include "engine/core/curve.h"
#include "racing/drive/player_inputs.h"
#include "racing/drive/racer.h"

/// Looks further ahead than the tracker of the real race, and always measures against two laps.
struct RaceProgressTracker : Rundo::ProgressTracker {
    static constexpr float lapsMeasured = 2;
    RaceProgressTracker() {
        lookAheadForTargetOffset = lookAheadForSpeedOffset = 20;
        lookAheadForTargetFactor = 0.1f;
        lookAheadForSpeedFactor = 0.5f;
    }
};

namespace TrackRaceGame {
/// A racer of the test race.
class RaceStatistics : public Racer {
public:
    using Racer::Racer;

    void putOnGrid(const flat::Pose& slot) override;

private:
    float completion() const override;
    void CheckForRespawn(float seconds) override;
};
}

/// From keys to the inputs of the player's car in the test race. A car that starts from rest is in hand-brake mode:
/// braking and fast steering pull the hand brake, until the player brakes at a standstill.
struct RunInputs {
    Curve SteerCurve, MoveDirCurve;
    float throttleInput = 0, leftInput = 0, rightInput = 0, brakeInput = 0, boostInput = 1, BrakeHandInput = 0;
    bool UseHandBreak = false;

    void step(const DriveKeys& keys, bool brakeByKeyboard, CarController& car, float seconds);

private:
    void steer(float& input, bool held, float stick, float seconds) const;
    void brakeOrGo(const DriveKeys& keys, bool brakeByKeyboard, bool stands, float seconds);
};
