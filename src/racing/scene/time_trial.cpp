/*
 * Records the player's laps as one pose per physics step and replays the shortest as a ghost.
 * Until the car reaches the finish distance, both time counters are held at zero and nothing is
 * recorded. After that each change of the lap number runs beginLap(), which settles the best lap
 * and puts out a new ghost.
 */
#include "racing/scene/time_trial.h"
#include "racing/scene/race_manager.h"

namespace Rundo {
COMPONENT(TimeTrial);

void TimeTrial::onFirstFrame() {
    RaceManager& manager = *RaceManager::instance;
    if (!manager.timeTrialAutoDrive) return;
    manager.PlayerStatis->AIMode();
}

void TimeTrial::onPhysicsStep() {
    RaceManager& manager = *RaceManager::instance;
    Statistics& player = *manager.PlayerStatis;
    if (lap == 0) {
        player.lapTimeCounter = player.totalTimeCounter = 0;
        if (player.CarCtrl.distance < manager.race->course.finish) return;
        player.driver = nullptr;
    }
    if (std::exchange(lap, player.lap) != player.lap) beginLap();
    if (activeGhostCar) {
        // The size of thisLap is the index of the current step. A ghost at its end waits there:
        // with 3000 poses, step 3200 still reads pose 2999.
        const flat::Pose& pose = bestLap[std::min(thisLap.size(), bestLap.size() - 1)];
        activeGhostCar->position = flat::lifted(pose.place);
        activeGhostCar->angles.y = wrappedAngle(glm::degrees(pose.yaw));
    }
    thisLap.push_back({player.CarCtrl.position, player.CarCtrl.yaw});
}

void TimeTrial::beginLap() {
    // Fewer poses mean a faster lap; a tie keeps the older one.
    if (!thisLap.empty() && (bestLap.empty() || thisLap.size() < bestLap.size())) bestLap = thisLap;
    thisLap.clear();
    if (!bestLap.empty() && RaceManager::instance->enableGhostVehicle) CreateGhostVehicle();
}

void TimeTrial::CreateGhostVehicle() {
    if (activeGhostCar) activeGhostCar->destroy();
    std::string type = RaceManager::instance->PlayerCarHander->SelfData->Type;
    auto ghost = Prop::create(CarShape::fileOf(type, CarForm::distant), node().parent());
    ghost->alpha = RaceManager::instance->ghostAlpha;
    activeGhostCar = &ghost->node();
    activeGhostCar->name = "Ghost";
}
}
