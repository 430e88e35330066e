#include "racing/drive/opponent_control.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "engine/core/world.h"
#include "racing/drive/race.h"

using namespace flat;

/// Tuned with `gasket --race-table`.
namespace {
constexpr float usualNerve = 0.85f, nerveSpread = 0.03f;  // share of the speed that the tyres hold in a bend
constexpr float nerveByDifficulty = 0.002f, nerveByNitro = 0.0024f, nerveByEagerness = 0.16f;
constexpr float usualPace = 0.98f;  // share of the player's top speed on a straight
constexpr float paceByDifficulty = 0.002f, paceByNitro = 0.35f, paceByEagerness = 0.14f;
constexpr float huntReach = 25;                            // metres from his home at which a driver gives all
constexpr float closesUpFrom = 0.45f, huntsUntil = 0.65f;  // shares of the race
constexpr float lastHome = 0.2f, chase = 0.8f;
// Extra grip, as shares: of who is behind his place, until the run to the flag; there, by the player's form.
constexpr float mostLift = 0.55f, lastLift = 0.7f, lastDrop = 1.5f, lastCalm = 0.1f, leastExtraGrip = -0.5f;
constexpr float usualFirsts = 0.57f, firstsSpread = 0.3f;  // share of first places at which neither side is helped
constexpr float lastReach = 10;                            // metres ahead of the player that a strong driver fights for
constexpr float lastWait = 0.5f, waitsFrom = 15, waitsUntil = 55;  // metres ahead at which the others wait for him
constexpr float lostFrom = 50, lostUntil = 130;  // metres behind a driver's home: whoever is lost is waited for
constexpr float matchedSpeed = 0.6f, matchedNitro = 0.4f, matchedGrip = 0.6f;  // of what the player's parts add
constexpr float thrustLead = 1.1f;
constexpr float mistakes = 0.07f;  // a bend, twice as many under pressure
constexpr float plainNitro = 28;   // km/h that the nitro of the first car adds
constexpr float noLimit = 1e4f, lapOfHonour = 115;
constexpr float standing = 3, reversesAfter = 3, reversesFor = 3;

bool happens(float chance) { return world().random.share() < chance; }
float spread(float most) { return world().random.between(-most, most); }
}

namespace Rundo {
OpponentControl::OpponentControl(Race& race, Racer& stats) : race(race), stats(stats) {
    steerSensitivity = 0.045f;
    avoidanceSensitivity = 0.25f;
    maxWanderDistance = 2.2f;
    sidewayDistance = 3;
    cautionSpeed = 0.85f;  // the brake zones do the rest
    SetDifficulty(difficulty);
    RandomizeAIBehaviour();
    nerve = usualNerve + spread(nerveSpread);
}

void OpponentControl::SetPlayer(const Racer& player) {
    playerStats = &player;
    CarController& car = stats.CarCtrl;
    const CarController& his = player.CarCtrl;
    car.enableNitro = false;
    matched = his.figures;
    matched.topSpeed -= matched.fromParts.topSpeed * (1 - matchedSpeed);
    matched.nitroAddedSpeed -= matched.fromParts.nitroAddedSpeed * (1 - matchedNitro);
    matched.handling -= matched.fromParts.handling * (1 - matchedGrip);
    car.figures.handling = matched.handling;
    car.thrust = std::max(car.thrust, his.thrust * thrustLead);
    car.metresPerUnit = his.metresPerUnit * std::max(matched.topSpeed / car.topspeedCache, 1.0f);
}

void OpponentControl::step(float seconds) {
    CarController& car = stats.CarCtrl;
    if (playerStats) {
        catchUp.apply(car, playerStats->CarCtrl, playerStats->rank - stats.rank);
        hunt(seconds);
    }
    Sensors(seconds);
    findBrakeZone();
    NavigateAI(stats, brakezone ? brakeSpeed : car.topSpeed, race.time);
    if (race.raceStarted && stats.racing()) checkStuck(seconds);
    else reverse = false;
}

/// Finds a slower car in front and picks the side with more room; keeps a hand's breadth from cars beside it.
void OpponentControl::Sensors(float seconds) {
    const CarController& car = stats.CarCtrl;
    avoidanceSteer = 0;
    keepBehind = noLimit;
    pressed = somethingFront = somethingLeft = somethingRight = false;
    if (aiState == AiState::Overtaking && (overtakeCounter += seconds) > maxOvertakeTime) EndOvertake();

    for (auto& racer : race.racers) {
        const CarController& other = racer->CarCtrl;
        vec2 gap = other.position - car.position;
        if (&other == &car || dot(gap, gap) > forwardDistance * forwardDistance || racer->ignoresCollisions()) continue;
        float forward = dot(gap, ahead(car.yaw)), side = other.offset - car.offset;
        float itsSpeed = dot(other.velocity, ahead(car.yaw)) / car.metresPerUnit;
        pressed |= forward < -4;
        if (std::abs(forward) < 4.5f && std::abs(side) < sidewayDistance) {
            (side > 0 ? somethingRight : somethingLeft) = true;
            avoidanceSteer -= avoidanceSensitivity * sideOf(side) * (1 - std::abs(side) / sidewayDistance);
        }
        if (forward < 3 || std::abs(side) > forwardLateralDistance + 0.7f) continue;
        somethingFront = true;
        if (forward < angleDistance - 1 && std::abs(side) < forwardLateralDistance + 0.2f)
            keepBehind = std::min(keepBehind, itsSpeed + (forward - 6) * 4);
        if (itsSpeed < car.currentSpeed() + 3 && aiState != AiState::Overtaking) AttemptOvertake(other);
    }
}

void OpponentControl::AttemptOvertake(const CarController& other) {
    aiState = AiState::Overtaking;
    overtakeCounter = maxOvertakeTime * world().random.between(0.3f, 0.7f);
    avoidOffset = std::clamp(other.offset - sideOf(other.offset) * 2.1f * overtakeStrength, -5.0f, 5.0f);
}

/// From -2 to 1. For most of the race each driver keeps to his own place near the player, and the field closes up;
/// on the run to the flag only those behind still push.
float OpponentControl::eagerness() const {
    if (!playerStats || !playerStats->racing()) return 0;
    float lead = stats.tracker.progressDistance - playerStats->tracker.progressDistance;
    float done = playerStats->tracker.raceCompletion / 100;
    if (done > huntsUntil) return chase * share(-lead / huntReach);
    return eitherWay((home() - lead) / huntReach) - share((lead - home() - lostFrom) / (lostUntil - lostFrom));
}

/// Metres ahead of the player.
float OpponentControl::home() const {
    float done = playerStats->tracker.raceCompletion / 100;
    return likes * glm::mix(1.0f, lastHome, share((done - closesUpFrom) / (huntsUntil - closesUpFrom)));
}

/// A cap on straights alone keeps no race close: a driver who falls behind his place gains grip until he is back there.
/// On the run to the flag the rivals are as strong as the player has been of late.
void OpponentControl::hunt(float seconds) {
    float lead = stats.tracker.progressDistance - playerStats->tracker.progressDistance, wanted = 0;
    if (playerStats->tracker.raceCompletion < 100 * huntsUntil) {
        wanted = mostLift * share((home() - lead) / huntReach);
    } else if (playerStats->racing()) {
        float form = eitherWay((Races::recentFirsts() - usualFirsts) / firstsSpread);
        wanted = form > 0 ? form * lastLift * share((lastReach - lead) / huntReach) : form * lastDrop;
        wanted -= lastCalm + lastWait * share((lead - waitsFrom) / (waitsUntil - waitsFrom));
    }
    float& grip = stats.CarCtrl.extraGrip;
    grip += (std::max(wanted, leastExtraGrip) - grip) * share(seconds);
}

/// A brake zone lies wherever the driver wants less than the cap: at a bend, behind a car, or well ahead of the player.
void OpponentControl::findBrakeZone() {
    constexpr float knockedOutSpeed = 50, gentlestBend = 0.01f, secondsAhead = 0.7f;
    const CarController& car = stats.CarCtrl;
    float bend = 0;
    for (float further = 0; further <= length(car.velocity) * secondsAhead; further += 5)
        bend = std::max(bend, std::abs(race.course.line.GetRoutePoint(car.distance + further).curvature));
    if (bend > gentlestBend && !bendInView) dares = nerveForBend();
    bendInView = bend > gentlestBend;

    brakeSpeed = std::min({bendInView ? car.bendSpeed(bend) * dares : noLimit, paceOnStraights(),
                           std::max(keepBehind, 0.0f), stats.knockedOut ? knockedOutSpeed : noLimit});
    brakezone = brakeSpeed < car.topSpeed;
}

/// People judge each bend anew. Now and then they brake much too early or too late, more often with somebody in the
/// mirror. What the player gains by nitro, which rivals never fire, they make up for here.
float OpponentControl::nerveForBend() const {
    if (!playerStats) return nerve;
    float judged = nerve + GameData::Difficulty * nerveByDifficulty + eagerness() * nerveByEagerness + spread(0.06f) +
                   (matched.nitroAddedSpeed - plainNitro) * nerveByNitro;
    if (happens(pressed ? 2 * mistakes : mistakes)) judged *= happens(0.5f) ? 0.75f : 1.3f;
    return judged;
}

/// A long run of wins lifts the cap beyond any car of the class; a driver uses only so much of it.
float OpponentControl::paceOnStraights() const {
    if (!playerStats) return stats.finishedRace ? lapOfHonour : noLimit;
    const CarController& his = playerStats->CarCtrl;
    float pace = usualPace + GameData::Difficulty * paceByDifficulty + eagerness() * paceByEagerness;
    return (matched.topSpeed + matched.nitroAddedSpeed * paceByNitro) * pace * his.metresPerUnit /
           stats.CarCtrl.metresPerUnit;
}

void OpponentControl::checkStuck(float seconds) {
    if (reverse && (reverseTimer += seconds) >= reversesFor) reverse = false;
    stuckTimer = stats.CarCtrl.currentSpeed() > standing ? 0 : stuckTimer + seconds;
    if (stuckTimer >= respawnTime) {
        stuckTimer = 0;
        reverse = false;
        race.RespawnRacer(stats, stats.lastPassedNode, Race::ghostSeconds);
    } else if (stuckTimer >= reversesAfter && !reverse && somethingFront) {
        reverse = true;
        reverseTimer = 0;
    }
}
}
