/*
 * Turns held keys or the joystick into gradually changing inputs for the player's car.
 * ProcessInputs first lets readKeys move the steering and brake values, then steersHard judges the
 * result, and that decides whether slowDown takes over or the throttle rises by itself. The input
 * fields carry over from frame to frame, so each call continues from the last one.
 */
#include "racing/drive/player_inputs.h"
#include "core/game_config.h"

using flat::share;

namespace {
constexpr float brakeRelease = 5, handbrakeRelease = 4, throttleRise = 100;  // a second
constexpr float stickBrakesBelow = -0.6f;
}

void PlayerInputs::ProcessInputs(const DriveKeys& keys, CarController& car, float seconds) {
    readKeys(keys, seconds);
    bool hard = steersHard();
    if (hard || brakeInput > 0) {
        slowDown(car, seconds);
    } else {
        throttleInput = share(throttleInput + seconds * throttleRise);
        handBrakeInput = share(handBrakeInput - seconds * handbrakeRelease);
    }
    // Only hard steering refills the nitro; braking on a straight does not, though it takes the
    // same slowDown path.
    if (hard && car.controllable) car.nitroCapacity = share(car.nitroCapacity + car.nitroRegenerationRate * seconds);

    car.motorInput = throttleInput;
    // Held at 0 on purpose: the brake key reaches the car as brakeHeld and through the throttle
    // and handbrake that slowDown sets.
    car.brakeInput = 0;
    car.brakeHeld = brakeInput > 0;
    car.handbrakeInput = handBrakeInput;
    car.steerInput = rightInput - leftInput;
}

void PlayerInputs::readKeys(const DriveKeys& keys, float seconds) {
    const GameConfig& config = GameConfig::Instance();
    auto follow = [seconds](float& input, bool held, float rise, float fall) {
        input = share(input + seconds * (held ? rise : -fall));
    };
    // Only the sign of the stick's x counts, so a slight tilt ramps like a held key. Left and
    // right ramp separately and cancel out when both are full.
    follow(leftInput, keys.stick ? keys.stick->x < 0 : keys.left, config.SteerAddSpeed, config.SteerReduceSpeed);
    follow(rightInput, keys.stick ? keys.stick->x > 0 : keys.right, config.SteerAddSpeed, config.SteerReduceSpeed);
    // Past the threshold the stick brakes at once, y = -0.8 giving 0.8; back above it, that fades
    // at 5 a second, in 0.16 s.
    if (keys.stick && keys.stick->y < stickBrakesBelow) brakeInput = -keys.stick->y;
    else follow(brakeInput, !keys.stick && keys.brake, config.BrakeFactor, brakeRelease);
}

bool PlayerInputs::steersHard() const {
    const GameConfig& config = GameConfig::Instance();
    float steering = rightInput - leftInput;
    // A negative SteerCurveIndex becomes a huge size_t and fails the size test, which leaves the
    // plain difference in use.
    if (size_t index = size_t(config.SteerCurveIndex); index < config.MoveDirCurve.size())
        steering = config.MoveDirCurve[index].at(rightInput) - config.MoveDirCurve[index].at(leftInput);
    return steering < config.SteerBrakeLimit.x || steering > config.SteerBrakeLimit.y;
}

void PlayerInputs::slowDown(CarController& car, float seconds) {
    const GameConfig& config = GameConfig::Instance();
    float speed = car.currentSpeed();
    throttleInput =
        glm::clamp(throttleInput - seconds * config.ThrottleFactor, config.ThrottleLimit.x, config.ThrottleLimit.y);
    handBrakeInput += seconds * (speed > config.HandbrakeSpeed ? config.HandbrakeFactor : -config.HandbrakeReduFactor);
    handBrakeInput = glm::clamp(handBrakeInput, config.HandbrakeLimit.x, config.HandbrakeLimit.y);
    if (speed > config.SteerSpeedLimit) car.velocity *= config.SteerSpeedFactor;
}
