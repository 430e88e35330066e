/*
 * Turns what a mechanic sets into factors that scale how a car drives. Each is found by comparing
 * the setup with a default-built one, so an untouched car gets 1 from the factors and 0 from
 * `extraDrag` and `rideHeight`. The first wheel stands for all four.
 */
#include "racing/drive/car_setup.h"
#include "racing/drive/flat.h"

namespace {
constexpr CarSetup usual;
constexpr WheelSetup usualWheel;
constexpr float launchEnds = 40;  // km/h

// Negative or extreme settings stay drivable: a brake torque of 0 still counts as 0.1 of the
// usual, and 20000 as 5 times.
float bounded(float factor) { return std::clamp(factor, 0.1f, 5.0f); }
float ratio(float value, float usualValue) { return bounded(value / usualValue); }
float wholeMass(const CarSetup& setup) { return setup.mass + 4 * setup.wheels[0].mass; }
}

float CarSetup::thrustFactor(float speed) const {
    float traction = std::sqrt(ratio(wheels[0].forwardFriction.hold(), usualWheel.forwardFriction.hold()));
    float launch = speed < launchEnds ? 1 + 0.4f * (tcsStrength - usual.tcsStrength) : 1;
    return bounded(traction * launch / ratio(wholeMass(*this), wholeMass(usual)));
}

float CarSetup::brakeFactor() const {
    return ratio(brakeTorque, usual.brakeTorque) * bounded(1 + 0.5f * (usual.absThreshold - absThreshold));
}

float CarSetup::gripFactor(float speed) const {
    // At 200 km/h a down force of 125 gives 1 + 100 * 200 / 100000 = 1.2; at a standstill it
    // changes nothing.
    float pressed = 1 + (downForce - usual.downForce) * speed / 100000;
    return ratio(wheels[0].sidewaysFriction.hold(), usualWheel.sidewaysFriction.hold()) * bounded(pressed);
}

float CarSetup::lockFactor() const { return ratio(steerAngle, usual.steerAngle); }

// Fades from full lock to the high-speed angle, half of each at 60 km/h when `highSpeedSteerAt` is
// 120. The floor of 1 prevents a division by zero.
float CarSetup::turnFactor(float speed) const {
    return glm::mix(lockFactor(), ratio(highSpeedSteerAngle, usual.highSpeedSteerAngle),
                    flat::share(speed / std::max(highSpeedSteerAt, 1.0f)));
}

float CarSetup::answerFactor() const { return 1 / ratio(1 + angularDrag, 1 + usual.angularDrag); }

float CarSetup::slideFactor() const {
    return ratio(wheels[0].sidewaysFriction.asymptoteSlip + espThreshold,
                 usualWheel.sidewaysFriction.asymptoteSlip + usual.espThreshold);
}

float CarSetup::straightenFactor() const { return bounded(1 + espStrength - usual.espStrength); }

float CarSetup::softness() const {
    return bounded(ratio(wheels[0].suspensionDistance, usualWheel.suspensionDistance) /
                   ratio(wheels[0].spring, usualWheel.spring));
}

float CarSetup::damping() const { return ratio(wheels[0].damper, usualWheel.damper); }

float CarSetup::extraDrag() const {
    return std::clamp(drag - usual.drag + 0.005f * (wheels[0].dampingRate - usualWheel.dampingRate), -0.02f, 5.0f);
}

float CarSetup::rideHeight() const {
    return std::clamp((usualWheel.targetPosition - wheels[0].targetPosition) * wheels[0].suspensionDistance, -0.1f,
                      0.3f);
}
