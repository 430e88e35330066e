/*
 * Keeps one racer's record: nodes, checkpoints, laps, times, drift points and direction. putOnGrid
 * sets the starting state, and Race::step then calls keepRecord after each move of the car, with
 * the distance from before it. Inside, the tracker moves first because the nodes are tested
 * against its target, and a lap counts only once the nodes are done. Finishing merely notes the
 * racer with the race, which reports it later.
 */
#include "racing/drive/racer.h"
#include "core/racing/races.h"
#include "engine/data/text.h"
#include "racing/drive/race.h"

namespace {
constexpr float registerDistance = 10;
}

std::string formatRaceTime(float seconds) {
    int hundredths = Races::hundredths(seconds);
    // 8345 hundredths become 01:23:45: 8345 / 6000 = 1, 83 % 60 = 23, and 45 remain.
    return formatText("{0:D2}:{1:D2}:{2:D2}", hundredths / 6000, hundredths / 100 % 60, hundredths % 100);
}

void Racer::putOnGrid(const flat::Pose& slot) {
    const RacingLine& line = race.course.line;
    // A slot just before the line gets a small negative distance: 980 on a lap of 1000 becomes
    // -20, not nearly a lap's lead. The tracker starts from this distance, so the car is placed
    // first.
    CarCtrl.place(slot, std::remainder(line.distanceOf(slot.place), line.Length()));
    tracker.start(line, CarCtrl);
    passedcheckpoints.assign(race.course.checkpoints.size(), false);
    if (race.rules.timerType == TimerType::CountDown) lapTimeCounter = race.rules.timeAllowed;
    // The grid stands beyond the first nodes: whoever waited for those would drive a lap more.
    auto next = std::ranges::lower_bound(line.nodeDistances, tracker.targetDistance());
    // When the target lies beyond the last node, lower_bound returns the end and the modulo wraps
    // it to node 0.
    currentNodeNumber = size_t(next - line.nodeDistances.begin()) % line.nodeDistances.size();
}

void Racer::keepRecord(float seconds, float cameFrom) {
    const Course& course = race.course;
    ghostTime -= seconds;
    tracker.follow(course.line, CarCtrl, seconds);
    passNodes();
    if (race.raceStarted && racing()) {
        CalculateRaceTimes(seconds);
        passCheckpoints(cameFrom);
        // A slide of 0.2 at 30 m/s earns 0.2 * 30 * 100 = 600 points in a second.
        constexpr float leastDrift = 0.08f, pointsPerMetre = 100;
        if (float slide = std::abs(CarCtrl.slide()); slide > leastDrift && !CarCtrl.onGrass())
            driftPoints += slide * length(CarCtrl.velocity) * seconds * pointsPerMetre;
    }
    // Asks racing() again because the clock above may have ended his race. Requiring all nodes
    // keeps a car that rolls back and forth over the line from collecting laps.
    if (passedAllNodes && racing() && course.line.passes(cameFrom, CarCtrl.distance, course.finish)) NewLap();
    if (!knockedOut) tracker.raceCompletion = completion();
    watchDirection(seconds);
    CheckForRespawn(seconds);
}

void Racer::passNodes() {
    const RacingLine& line = race.course.line;
    size_t count = line.nodeDistances.size();
    glm::vec2 node = line.GetRoutePoint(line.nodeDistances[currentNodeNumber]).place;
    if (distance(node, tracker.target.place) > registerDistance) return;
    passedAllNodes |= currentNodeNumber == count - 1;
    // Stores the node before the one just reached: the target runs ahead of the car, so the car
    // itself may not be there yet. Adding count keeps the unsigned index from going below 0; with
    // 10 nodes, node 0 gives 9.
    lastPassedNode = (currentNodeNumber + count - 1) % count;
    currentNodeNumber = (currentNodeNumber + 1) % count;
}

void Racer::passCheckpoints(float cameFrom) {
    for (size_t index = 0; index < passedcheckpoints.size(); ++index) {
        const Course::Gate& gate = race.course.checkpoints[index];
        if (passedcheckpoints[index] || !race.rules.counts(gate.type) ||
            !race.course.line.passes(cameFrom, CarCtrl.distance, gate.distance))
            continue;
        passedcheckpoints[index] = true;
        race.onCheckpoint(*this, gate);
    }
}

void Racer::CalculateRaceTimes(float seconds) {
    totalTimeCounter += seconds;
    if (race.rules.timerType == TimerType::CountUp) {
        lapTimeCounter += seconds;
        return;
    }
    lapTimeCounter = std::max(lapTimeCounter - seconds, 0.0f);
    // At zero only Drift and Checkpoints act; in other race types the clock just stays at 0.
    if (lapTimeCounter > 0) return;
    if (race.rules.raceType == RaceType::Drift) FinishRace();
    if (race.rules.raceType == RaceType::Checkpoints) race.KnockoutRacer(*this);
}

void Racer::NewLap() {
    const RaceRules& rules = race.rules;
    prevLapCounter = lapTimeCounter;
    if (rules.timerType == TimerType::CountUp) {
        // A best lap of 0 means that none has been set yet.
        if (bestLapCounter == 0 || prevLapCounter < bestLapCounter) bestLapCounter = prevLapCounter;
        lapTimeCounter = 0;
    }
    passedAllNodes = false;
    passedcheckpoints.assign(passedcheckpoints.size(), false);
    ++lap;
    race.onNewLap(*this);
    if (!rules.infiniteLaps() && lap > rules.totalLaps) FinishRace();
    // With 4 still in, the racer ranked third who starts a new lap knocks out the fourth.
    if (rules.raceType == RaceType::LapKnockout && race.ranks.currentRacers() == rank + 1)
        race.KnockoutRacer(race.GetLastPlace());
}

void Racer::FinishRace() {
    // Both the last lap and the clock can lead here; the race must be told only once.
    if (finishedRace) return;
    finishedRace = true;
    finishSpeed = length(CarCtrl.velocity);
    race.noteFinish(*this);
}

void Racer::watchDirection(float seconds) {
    constexpr float turnedRound = 120, leastSpeed = 5, patience = 1;
    goingWrongway = wrongwayTimer >= patience;
    bool wrong =
        flat::degreesBetween(tracker.target.yaw, CarCtrl.yaw) >= turnedRound && length(CarCtrl.velocity) >= leastSpeed;
    // One step in the right direction, or below 5 m/s, starts the count anew, so a brief spin
    // raises no alarm.
    wrongwayTimer = wrong ? wrongwayTimer + seconds : 0;
}

void Racer::respawn() {
    race.RespawnRacer(*this, lastPassedNode, Race::ghostSeconds);
    reviveTimer = 0;
}
