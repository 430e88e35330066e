#include "racing/scene/replay.h"
#include "core/draws.h"
#include "racing/scene/race_manager.h"

namespace {
constexpr size_t mostFrames = 10 * 60 * 60;  // ten minutes: a car that is left standing must not fill the memory
/// Where the camera travels beside the car, in its frame.
constexpr vec3 travellingShots[] = {{3.2f, 1.0f, 8.5f}, {-2.2f, 0.8f, -7}, {0, 9, -11}, {-3.4f, 1.6f, 8}};
}

namespace Rundo {
COMPONENT(ReplayManager);

void ReplayManager::GetRacersAndStartRecording(Race& race) {
    racers.clear();
    for (auto& racer : race.racers) racers.push_back({&racer->CarCtrl});
    replayState = Recording;
}

void ReplayManager::StopRecording() {
    replayState = NONE;
    TotalFrames = racers.empty() ? 0 : int(racers[0].frames.size());
}

void ReplayManager::ViewReplay() {
    if (TotalFrames < 1 || replayState != NONE) return;
    for (Recorded& racer : racers) racer.beforeReplay = std::exchange<CarMotion>(*racer.car, racer.frames[0]);
    CurrentFrame = shots = 0;
    replayState = Playing;
    changeShot();
    CameraManager::instance->ActivateCinematicCamera();
    RaceManager::instance->SwitchRaceState(RaceManager::RaceState::Replay);
}

void ReplayManager::ExitReplay() {
    if (replayState != Playing) return;
    for (Recorded& racer : racers) static_cast<CarMotion&>(*racer.car) = racer.beforeReplay;
    replayState = NONE;
    PlaybackSpeed = 1;
    CameraManager::instance->ActivatePlayerCamera();
    RaceManager::instance->SwitchRaceState(RaceManager::RaceState::Complete);
}

void ReplayManager::onPhysicsStep() {
    if (replayState == Recording)
        for (Recorded& racer : racers)
            if (racer.frames.size() < mostFrames) racer.frames.push_back(*racer.car);
    if (replayState != Playing) return;
    if ((CurrentFrame += PlaybackSpeed) >= TotalFrames) return ExitReplay();
    for (Recorded& racer : racers) static_cast<CarMotion&>(*racer.car) = racer.frames[CurrentFrame];
    // A roadside shot lasts for a piece of the road. Played fast, the car would else be far away behind the trees.
    CamChangeTimer -= world().clocks.frame * float(trackside ? PlaybackSpeed : 1);
    if (CamChangeTimer <= 0) changeShot();
}

/// A camera that travels with the car takes turns with the one at the roadside that it will pass next.
void ReplayManager::changeShot() {
    CamChangeTimer = float(drawBetween(3, 4));
    trackside.reset();
    if (++shots % 2 == 1) return;
    const CarController& car = *RaceManager::instance->PlayerCarCtrl;
    float reach = length(car.velocity) * CamChangeTimer * 0.6f;
    vec3 passing = flat::lifted(RaceManager::instance->race->course.line.GetRoutePoint(car.distance + reach).place);
    for (Node* stand : RundoTrackHandler::Instance->CinemaCamsParent->children())
        if (!trackside || distance(worldPosition(stand), passing) < distance(*trackside, passing))
            trackside = worldPosition(stand);
}

void ReplayManager::onLateFrame() {
    constexpr float framedHeight = 11;  // metres around the car that a roadside camera shows
    if (replayState != Playing) return;
    Camera& camera = *CameraManager::instance->cinematicCamera;
    Node* car = RaceManager::instance->PlayerModel;
    vec3 aim = car->position + vec3(0, 0.9f, 0);
    vec3 offset = travellingShots[shots / 2 % std::size(travellingShots)];
    float carOffset = RaceManager::instance->PlayerCarCtrl->offset;
    offset.x = std::clamp(offset.x + carOffset, -Course::asphalt, Course::asphalt) - carOffset;
    camera.node().position = trackside.value_or(toWorld(car, offset));
    lookAt(&camera.node(), aim);
    float lens = glm::degrees(2 * std::atan(framedHeight / 2 / distance(camera.node().position, aim)));
    camera.fov = trackside ? std::clamp(lens, 14.0f, 75.0f) : 62;
}
}
