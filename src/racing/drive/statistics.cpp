/*
 * Decides who steers a car, how far through the race it counts as being, and when it is put back
 * on the road. A computer driver takes over through AIMode, also after the finish if the rules let
 * cars go on; otherwise the inputs are shut off there. The respawn check goes by how long the car
 * has been stuck without a break, with shortcuts for the player.
 */
#include "racing/drive/statistics.h"
#include "core/game_config.h"
#include "racing/drive/race.h"

namespace Rundo {
void Statistics::AIMode() {
    if (!driver) driver = std::make_unique<OpponentControl>(race, *this);
}

void Statistics::DisableRacerInput() {
    driver = nullptr;
    CarCtrl.controllable = false;
    finishedRace = true;
}

void Statistics::drive(float seconds) {
    if (driver) driver->step(seconds);
}

void Statistics::FinishRace() {
    Racer::FinishRace();
    if (race.rules.continueAfterFinish) AIMode();
    else DisableRacerInput();
}

/// Measured from the finish line, which lies beyond the first node. Only a car that has finished reaches 100.
float Statistics::completion() const {
    if (finishedRace) return 100;
    float whole = race.course.line.Length() * float(race.rules.totalLaps);
    return std::min(ProgressTracker::percent(tracker.progressDistance - race.course.finish, whole), 99.99f);
}

bool Statistics::isStuck() const {
    const CarController& car = CarCtrl;
    glm::vec2 moved = car.position - m_RecordPos;
    bool tries = race.raceStarted && (car.motorInput > 0.5f || car.brakeInput > 0.1f);
    return car.tilted() || car.groundedWheels() < 2 || (race.rules.forceWrongwayRespawn && goingWrongway) ||
           (tries && dot(moved, moved) < 0.01f);
}

void Statistics::CheckForRespawn(float seconds) {
    constexpr float patience = 1, coolDown = 2, astray = 60, crawling = 5;
    const GameConfig& config = GameConfig::Instance();
    if (knockedOut) return;

    m_StuckTime = isStuck() ? m_StuckTime + seconds : 0;
    // After one second stuck, a player gathers 5 a second and an opponent 3: three seconds stuck
    // give about 10 or 6 towards RespawnTime.
    reviveTimer = m_StuckTime > patience ? reviveTimer + seconds * (IsPlayer ? 5.0f : 3.0f) : 0;
    if (IsPlayer && m_RespawnCool < 0) {
        if (race.rules.forceWrongwayRespawn && goingWrongway) reviveTimer += seconds * config.RespawnTime;
        bool turned = flat::degreesBetween(tracker.target.yaw, CarCtrl.yaw) > astray;
        if (CarCtrl.tilted() || (turned && CarCtrl.currentSpeed() < crawling)) reviveTimer += 100;
    }
    m_RespawnCool -= seconds;

    if (reviveTimer >= config.RespawnTime) {
        respawn();
        // Zero lets the check below, once the race clock runs, record the position at once instead
        // of after RespawnCheckTime.
        m_StuckTime = m_RefreshTime = 0;
        m_RespawnCool = coolDown;
    }
    if (m_RefreshTime < race.time) {
        m_RecordPos = CarCtrl.position;
        m_RefreshTime = race.time + config.RespawnCheckTime;
    }
}

float Statistics::respawnShare() const { return flat::share(reviveTimer / GameConfig::Instance().RespawnTime); }
}
