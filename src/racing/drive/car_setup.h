#pragma once
#include <array>

struct FrictionCurve {
    float extremumSlip, extremumValue, asymptoteSlip, asymptoteValue, stiffness;

    float hold() const { return (0.7f * extremumValue + 0.3f * asymptoteValue) * stiffness; }
};

struct WheelSetup {
    float mass = 40, dampingRate = 1;
    float suspensionDistance = 0.2f, spring = 40000, damper = 2000, targetPosition = 0.5f;
    FrictionCurve forwardFriction{0.4f, 1, 0.8f, 0.5f, 2};
    FrictionCurve sidewaysFriction{0.2f, 1, 0.5f, 0.75f, 1};
};

/// What a mechanic can set. With these values a car drives as its sheet says; every other value acts by its ratio to
/// the one here. docs/racing.md tells on what.
struct CarSetup {
    int gearCount = 6;
    float brakeTorque = 2000, downForce = 25;
    float minRpm = 900, maxRpm = 7000;
    float absThreshold = 0.35f, tcsStrength = 0.5f, espThreshold = 0.5f, espStrength = 0.25f;
    float mass = 1000, drag = 0.01f, angularDrag = 0.5f;
    float steerAngle = 45, highSpeedSteerAngle = 10, highSpeedSteerAt = 120;
    std::array<WheelSetup, 4> wheels;

    // Factors, 1 for the usual car, and bounded so that any values can be driven. Speeds are km/h.
    float thrustFactor(float speed) const;
    float brakeFactor() const;
    float gripFactor(float speed) const;
    float lockFactor() const;
    float turnFactor(float speed) const;
    float answerFactor() const;
    float slideFactor() const;
    float straightenFactor() const;
    float softness() const;  ///< of the springs
    float damping() const;
    float extraDrag() const;   ///< share of the speed that is lost in a second
    float rideHeight() const;  ///< metres above the usual
};
