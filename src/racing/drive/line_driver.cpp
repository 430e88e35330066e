/*
 * Steers a car towards a point ahead of it and works the pedals to reach a wanted speed.
 * NavigateAI turns the target pose into a signed throttle and a steering value, which FeedInput
 * splits into the car's inputs. It reads reverse, aiState, avoidOffset and avoidanceSteer as it
 * finds them, so what a derived driver sets there counts from the next call on.
 */
#include "racing/drive/line_driver.h"
#include "engine/core/world.h"
#include <glm/gtc/noise.hpp>

using namespace flat;

void LineDriver::SetDifficulty(AiDifficulty level) {
    struct Habits {
        float sensitivity;
        vec2 wander, nitro;
    };
    static constexpr Habits table[] = {
        {0.5f, {0.5f, 0.75f}, {0, 0.25f}}, {0.8f, {0.1f, 0.25f}, {0.25f, 0.75f}}, {1, {0, 0}, {0.5f, 1}}};
    if (level == AiDifficulty::Custom) return;
    // Custom has no row, hence the return above. Easy is 1 in the enum, so Hard reads row 3 - 1 =
    // 2.
    const Habits& habits = table[int(level) - int(AiDifficulty::Easy)];
    difficulty = level;
    accelerationSensitivity = brakeSensitivity = habits.sensitivity;
    accelerationWander = world().random.between(habits.wander.x, habits.wander.y);
    nitroProbability = world().random.between(habits.nitro.x, habits.nitro.y);
}

void LineDriver::RandomizeAIBehaviour() {
    // Drawn even when randomBehaviour is off: noise() uses it as second coordinate, and drivers
    // that shared it would wander alike.
    randomValue = world().random.between(0, 100);
    if (!randomBehaviour) return;
    wanderRate = world().random.between(0.01f, 0.25f);
    accelerationFluctationRate = world().random.between(0.1f, 1);
}

float LineDriver::noise(float place) const { return share(0.5f + 0.7f * glm::perlin(vec2(place, randomValue))); }

void LineDriver::NavigateAI(Racer& racer, float topSpeed, float time) {
    CarController& car = racer.CarCtrl;
    const Pose& target = racer.tracker.target;
    float speed = car.currentSpeed();

    float aproachingAngle = degreesBetween(target.yaw, car.yaw), spinningAngle = std::abs(car.turning) * cautionAmount;
    // 22.5 degrees against a cautionAngle of 45 give 0.5; with cautionSpeed 0.3, a top speed of
    // 100 then becomes 65. A cautionAngle of 0 turns caution off and avoids the division.
    cautionRequired = cautionAngle == 0 ? 0 : share(std::max(spinningAngle, aproachingAngle) / cautionAngle);
    requiredSpeed = glm::mix(topSpeed, topSpeed * cautionSpeed, cautionRequired);
    throttle =
        eitherWay((requiredSpeed - speed) * (requiredSpeed < speed ? brakeSensitivity : accelerationSensitivity));
    throttle *= 1 - accelerationWander + noise(time * accelerationFluctationRate) * accelerationWander;

    float offset =
        aiState == AiState::Overtaking ? avoidOffset : maxWanderDistance * (2 * noise(time * wanderRate) - 1);
    vec2 steerVector = target.place + right(target.yaw) * offset - car.position;
    float targetAngle = glm::degrees(shortest(yawOf(steerVector) - car.yaw));
    newSteer = eitherWay(targetAngle * steerSensitivity) * (speed < 0 ? -1 : 1);
    FeedInput(car);
}

void LineDriver::FeedInput(CarController& car) const {
    car.reverseGear = reverse;
    // The sign of throttle picks the pedal: -0.4 gives motor 0 and brake 0.4.
    car.motorInput = reverse ? 0 : share(throttle);
    car.brakeInput = reverse ? 1 : share(-throttle);
    car.handbrakeInput = 0;
    car.steerInput = (reverse ? -newSteer : newSteer) + 2 * avoidanceSteer;
}

void LineDriver::EndOvertake() {
    aiState = AiState::FollowingPath;
    overtakeCounter = 0;
}
