#include "selling/car_move.h"
#include "car/car_handler.h"
#include "engine/space/pose.h"
#include "engine/space/walk.h"
#include "framework/sound/sound_manager.h"
#include <algorithm>
#include <cmath>

COMPONENT(GameCarMoveAc);

namespace {
constexpr float brakingDistance = 5, slowestPace = 0.1f, reversePace = 0.8f;
constexpr float cornerReach = 3.2f;  // metres before a corner at which steering begins
constexpr int cornerSamples = 8;
constexpr float appearDistance = 2;  // over which a car grows out of the road, for whoever pans there as it sets off
constexpr float wheelRadius = 0.33f;

vec3 pointOnOrBeyond(GamePathData& path, float distance) {
    float length = path.PathLength, onPath = std::clamp(distance, 0.0f, length);
    vec3 point = path.GetPoint(onPath);
    if (distance == onPath || length <= 0) return point;
    float inwards = std::min(length, 0.5f);
    vec3 inner = path.GetPoint(distance < 0 ? inwards : length - inwards);
    return point + (point - inner) * (std::abs(distance - onPath) / inwards);
}

/// The mean of the path around it, which turns every corner into a curve.
vec3 placeOn(GamePathData& path) {
    if (path.IsArriveEnd()) return path.CurPathVecs.back();
    vec3 sum{0};
    for (int i = 0; i < cornerSamples; ++i)
        sum += pointOnOrBeyond(path, path.CurLength + cornerReach * ((2 * i + 1.0f) / cornerSamples - 1));
    return sum / float(cornerSamples);
}

/// Along the path there, whichever way the car faces.
vec3 directionOn(GamePathData& path) {
    return pointOnOrBeyond(path, path.CurLength + cornerReach) - pointOnOrBeyond(path, path.CurLength - cornerReach);
}

/// The share of its full speed: even acceleration from a stop, and even braking before one.
float paceOn(const GamePathData& path, const GameCarMoveAc::Leg& leg) {
    float toStop = brakingDistance;
    if (!leg.comesFromAfar) toStop = std::min(toStop, path.CurLength);
    if (!leg.leavesForGood) toStop = std::min(toStop, path.PathLength - path.CurLength);
    return std::max(std::sqrt(toStop / brakingDistance), slowestPace) * (leg.reverses ? reversePace : 1);
}
}

std::vector<vec3> GameCarMoveAc::CreatePath(vec3 tStartPos, vec3 tEndPos) {
    auto corners = findWay(tStartPos, tEndPos);
    return corners.size() > 1 ? corners : std::vector{tStartPos, tEndPos};
}

void GameCarMoveAc::drive(Leg leg) {
    legs.push_back(std::move(leg));
    if (CurCarState == idle) beginLeg();
    foresee(legs.back());
}

Wait GameCarMoveAc::parked() {
    return until([self = Ref<GameCarMoveAc>(this)] { return !self || self->CurCarState == idle; });
}

void GameCarMoveAc::foresee(const Leg& leg) {
    if (car) journey.size = {car->Shape().bounds.size().z, car->Shape().bounds.size().x};
    for (GamePathData path(leg.points); !path.IsArriveEnd(); path.CurLength += frameStep() * paceOn(path, leg))
        journey.add(placeOn(path), directionOn(path));
}

void GameCarMoveAc::beginLeg() {
    car = node().findBelow<GameCarHandler>();
    CurPathData.Init(legs.front().points);
    EndPos = legs.front().points.back();
    if (CurCarState == idle) CurCarState = starting;
    SetCarPos();
}

void GameCarMoveAc::ProcessCarRun() {
    if (CurCarState == idle || !journey.advance()) return;
    if (CurCarState == starting) playSound("_Sounds/car");
    CurCarState = driving;
    float step = frameStep() * paceOn(CurPathData, legs.front());
    CurPathData.MoveBySpeed(step);
    const float forwards = legs.front().reverses ? -step : step, yawBefore = yaw;
    SetCarPos();
    if (car) turnWheels(forwards, std::remainder(yaw - yawBefore, 360.f));
    if (CurPathData.IsArriveEnd()) endLeg();
}

void GameCarMoveAc::endLeg() {
    legs.pop_front();
    if (!legs.empty()) return beginLeg();
    CurCarState = idle;
    journey.clear();
    if (DestroySelf) node().destroy();
}

void GameCarMoveAc::SetCarPos() {
    const Leg& leg = legs.front();
    setWorldPosition(&node(), placeOn(CurPathData));
    vec3 nose = directionOn(CurPathData) * (leg.reverses ? -1.f : 1.f);
    yaw = glm::degrees(std::atan2(-nose.z, nose.x));
    setWorldAngles(&node(), {0, yaw, 0});
    node().scale = vec3(leg.comesFromAfar ? std::clamp(CurPathData.CurLength / appearDistance, 0.01f, 1.f) : 1);
}

/// The front wheels point along the curve that the car drives, as far as a hand turns the steering wheel in time.
void GameCarMoveAc::turnWheels(float forwards, float turned) {
    constexpr float wheelbase = 2.6f, mostSteer = 32, share = 0.2f;
    rolled += forwards;
    car->spinWheels(glm::degrees(rolled / wheelRadius));
    const float wanted = glm::degrees(std::atan(wheelbase * glm::radians(turned) / forwards));
    steer += (std::clamp(wanted, -mostSteer, mostSteer) - steer) * share;
    car->steerWheels(steer);
}

float GameCarMoveAc::frameStep() const { return speed + 2 * float(World::frameLength); }
