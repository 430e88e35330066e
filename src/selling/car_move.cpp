#include "selling/car_move.h"
#include "car/car_handler.h"
#include "engine/space/pose.h"
#include "engine/space/walk.h"
#include <algorithm>
#include <cmath>

COMPONENT(GameCarMoveAc);

namespace {
constexpr float brakingDistance = 5, slowestPace = 0.1f, reversePace = 0.8f;
constexpr float headStart = 10;      // metres that a leaving car has driven when the next may follow
constexpr float cornerReach = 2.4f;  // metres before a corner at which steering begins
constexpr int cornerSamples = 8;
constexpr float appearDistance = 2;  // over which a car grows out of the road, for whoever has panned that far
constexpr float wheelRadius = 0.33f;
}

std::vector<vec3> GameCarMoveAc::CreatePath(vec3 tStartPos, vec3 tEndPos) {
    auto corners = findWay(tStartPos, tEndPos);
    return corners.size() > 1 ? corners : std::vector{tStartPos, tEndPos};
}

void GameCarMoveAc::drive(Leg leg) {
    legs.push_back(std::move(leg));
    if (CurCarState == idle) beginLeg();
}

Wait GameCarMoveAc::parked() {
    return until([self = Ref<GameCarMoveAc>(this)] { return !self || self->CurCarState == idle; });
}

void GameCarMoveAc::beginLeg() {
    car = node().findBelow<GameCarHandler>();
    CurPathData.Init(legs.front().points);
    EndPos = legs.front().points.back();
    CurCarState = starting;
    SetCarPos();
}

void GameCarMoveAc::ProcessCarRun() {
    if (CurCarState == starting) {
        if (legs.front().givesWay && !laneIsFree()) return;
        CurCarState = driving;
    }
    if (CurCarState != driving) return;
    float step = (speed + 2 * world().clocks.frame) * pace();
    CurPathData.MoveBySpeed(step);
    rolled += legs.front().reverses ? -step : step;
    if (car) car->spinWheels(glm::degrees(rolled / wheelRadius));
    SetCarPos();
    if (CurPathData.IsArriveEnd()) endLeg();
}

bool GameCarMoveAc::laneIsFree() {
    return std::ranges::none_of(all(), [](GameCarMoveAc* other) { return other->usesLane(); });
}

bool GameCarMoveAc::usesLane() const {
    if (CurCarState != driving) return CurCarState == starting && !legs.front().givesWay;
    return !legs.front().leavesForGood || CurPathData.CurLength < headStart;
}

void GameCarMoveAc::endLeg() {
    legs.pop_front();
    if (!legs.empty()) return beginLeg();
    CurCarState = idle;
    if (DestroySelf) node().destroy();
}

/// The share of its full speed: even acceleration from a stop, and even braking before one.
float GameCarMoveAc::pace() const {
    const Leg& leg = legs.front();
    float toStop = brakingDistance;
    if (!leg.comesFromAfar) toStop = std::min(toStop, CurPathData.CurLength);
    if (!leg.leavesForGood) toStop = std::min(toStop, CurPathData.PathLength - CurPathData.CurLength);
    return std::max(std::sqrt(toStop / brakingDistance), slowestPace) * (leg.reverses ? reversePace : 1);
}

/// The car stands at the mean of the path around it, which turns every corner into a curve.
void GameCarMoveAc::SetCarPos() {
    const Leg& leg = legs.front();
    float here = CurPathData.CurLength;
    vec3 sum{0};
    for (int i = 0; i < cornerSamples; ++i)
        sum += pointOnOrBeyond(here + cornerReach * ((2 * i + 1.0f) / cornerSamples - 1));
    setWorldPosition(&node(), CurPathData.IsArriveEnd() ? EndPos : sum / float(cornerSamples));

    vec3 nose =
        (pointOnOrBeyond(here + cornerReach) - pointOnOrBeyond(here - cornerReach)) * (leg.reverses ? -1.f : 1.f);
    setWorldAngles(&node(), {0, glm::degrees(std::atan2(-nose.z, nose.x)), 0});

    float toEdge = appearDistance;
    if (leg.comesFromAfar) toEdge = std::min(toEdge, here);
    if (leg.leavesForGood) toEdge = std::min(toEdge, CurPathData.PathLength - here);
    node().scale = vec3(std::max(toEdge / appearDistance, 0.01f));
}

vec3 GameCarMoveAc::pointOnOrBeyond(float distance) {
    float length = CurPathData.PathLength, onPath = std::clamp(distance, 0.0f, length);
    vec3 point = CurPathData.GetPoint(onPath);
    if (distance == onPath || length <= 0) return point;
    float inwards = std::min(length, 0.5f);
    vec3 inner = CurPathData.GetPoint(distance < 0 ? inwards : length - inwards);
    return point + (point - inner) * (std::abs(distance - onPath) / inwards);
}
