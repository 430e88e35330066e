/*
 * Steers a computer car from two loops: the physics step navigates and fires nitro, while a
 * routine senses ten times a second after a first second of waiting. The sensors leave their
 * findings in flags, avoidanceSteer and the overtaking state, and Overtake and Nitro run on over
 * later frames. drive must be called before the first physics step, which uses the racer and the
 * race.
 */
#include "racing/run/ai_player.h"
#include "racing/drive/race.h"

COMPONENT(RaceAiPlayer);

namespace {
constexpr float nitroLasts = 5, passedBy = 5, outOfReach = 20;
}

void RaceAiPlayer::drive(Racer& racer, const Race& inRace) {
    RaceTracker = &racer;
    race = &inRace;
    // Starting from the car's place keeps the first step from counting triggers that lie behind
    // it.
    lastDistance = racer.CarCtrl.distance;
}

void RaceAiPlayer::onFirstFrame() {
    SetDifficulty(difficulty);
    RandomizeAIBehaviour();
    keepSensing();
}

void RaceAiPlayer::onPhysicsStep() {
    CarController& car = RaceTracker->CarCtrl;
    node().find<Collider>()->layer = RaceTracker->ignoresCollisions() ? ignoreCollisionLayer : 0;
    if (!EnableRace) return;
    NavigateAI(*RaceTracker, car.topSpeed, race->time);
    float cameFrom = std::exchange(lastDistance, car.distance);
    for (float trigger : race->course.nitroTriggers)
        if (race->course.line.passes(cameFrom, car.distance, trigger) && world().random.share() <= nitroProbability)
            Nitro(nitroLasts);
    car.ActiveNitro = boosts;
    car.nitroCapacity = 1;
}

Routine RaceAiPlayer::keepSensing() {
    co_await seconds(1);
    for (;;) {
        Sensors();
        co_await seconds(0.1);
    }
}

std::optional<Ref<Node>> RaceAiPlayer::feel(float aside, float degrees, float length) const {
    vec3 direction = worldTurn(&node()) * turnOf({0, degrees, 0}) * vec3(0, 0, 1);
    auto hit = castRay({toWorld(&node(), {aside, sensorHeight, 0}), direction}, length);
    if (!hit) return {};
    // Anything hit blocks the ray, but a computer car on the ignore layer yields null like a wall,
    // so it is not overtaken.
    bool counts = hit->collider->layer != ignoreCollisionLayer && hit->collider->node().find<RaceAiPlayer>();
    return Ref<Node>(counts ? &hit->collider->node() : nullptr);
}

void RaceAiPlayer::Sensors() {
    avoidanceSteer = 0;
    somethingLeft = somethingRight = false;
    auto inFront = feel(0, 0, forwardDistance);
    if (inFront && *inFront) Overtake(*inFront);
    somethingFront = inFront || feel(forwardLateralDistance, 0, forwardDistance) ||
                     feel(-forwardLateralDistance, 0, forwardDistance);

    const vec2 sideRays[] = {{30, angleDistance}, {-30, angleDistance}, {90, sidewayDistance}, {-90, sidewayDistance}};
    for (vec2 ray : sideRays) {
        auto met = feel(0, ray.x, ray.y);
        if (met) (ray.x > 0 ? somethingRight : somethingLeft) = true;
        // Assigned, not summed, so the last ray that meets a computer car decides: with cars met
        // at both 30 and -90 degrees, -90 sets the steering.
        if (met && *met) avoidanceSteer = -0.5f * flat::sideOf(ray.x) * avoidanceSensitivity;
    }
}

void RaceAiPlayer::onCollision(Node* otherCar) {
    if (otherCar->find<RaceAiPlayer>() && std::abs(bearingOf(otherCar)) < 90) Overtake(otherCar);
}

float RaceAiPlayer::bearingOf(const Node* other) const {
    return glm::degrees(flat::yawOf(flat::of(toLocal(&node(), worldPosition(other)))));
}

Routine RaceAiPlayer::Overtake(Ref<Node> other) {
    overtakeTarget = other;
    // The running routine takes up the new target when it next resumes, and its time goes on
    // counting.
    if (aiState == AiState::Overtaking) co_return;
    aiState = AiState::Overtaking;
    while (overtakeTarget && (overtakeCounter += world().clocks.frame) <= maxOvertakeTime) {
        float bearing = bearingOf(overtakeTarget), away = distance(node().position, overtakeTarget->position);
        avoidOffset = bearing >= 0 ? -overtakeStrength : overtakeStrength;
        // At a bearing of 120 degrees the loop goes on at a distance of 4 and ends at 6; with the
        // other car ahead it ends beyond 20.
        if ((std::abs(bearing) > 90 && away > passedBy) || away > outOfReach) break;
        co_await nextFrame();
    }
    EndOvertake();
}

Routine RaceAiPlayer::Nitro(float time) {
    if (boosts || somethingFront) co_return;
    boosts = true;
    co_await seconds(time);
    boosts = false;
}
