#include "racing/scene/replay.h"
#include "core/draws.h"
#include "racing/scene/race_manager.h"

namespace {
constexpr float longestShot = 4;             // seconds
constexpr float aimHeight = 0.9f;            // metres above the road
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

/// A camera that travels with the car takes turns with one at the roadside, as soon as that sees the car for a while.
void ReplayManager::changeShot() {
    constexpr int framesBetweenLooks = 12;  // each costs up to two milliseconds
    constexpr float shortest = 2, patience = 4;
    float lasts = longestShot;
    std::optional<vec3> stand;
    if (shots % 2 == 1) {
        if (CurrentFrame % framesBetweenLooks >= PlaybackSpeed) return;
        stand = standAhead();
        lasts = stand ? timeInSight(*stand) : 0;
        if (lasts < shortest) {
            if (CamChangeTimer > -patience) return;
            stand.reset();
            lasts = longestShot;
            ++shots;
        }
    }
    ++shots;
    trackside = stand;
    CamChangeTimer = std::min(float(drawBetween(3, int(longestShot))), lasts);
}

const CarMotion& ReplayManager::playerAt(int frame) const {
    auto player = std::ranges::find(racers, RaceManager::instance->PlayerCarCtrl, &Recorded::car);
    return player->frames[std::min(frame, TotalFrames - 1)];
}

/// The one that the car will be next to in the middle of the shot.
std::optional<vec3> ReplayManager::standAhead() const {
    constexpr int framesAhead = 90;
    vec3 passing = flat::lifted(playerAt(CurrentFrame + framesAhead).position);
    std::optional<vec3> nearest;
    for (Node* stand : RundoTrackHandler::Instance->CinemaCamsParent->children())
        if (!nearest || distance(worldPosition(stand), passing) < distance(*nearest, passing))
            nearest = worldPosition(stand);
    return nearest;
}

/// Seconds until a tyre stack, a post or a tree comes between that place and the car, which goes as it was recorded.
float ReplayManager::timeInSight(vec3 stand) const {
    constexpr int step = 10;           // frames: the car drives some six metres
    constexpr float halfWidth = 2.4f;  // metres at the car that must be free
    const RundoTrackHandler& track = *RundoTrackHandler::Instance;
    for (int frame = 0; frame < int(longestShot * 60); frame += step) {
        vec3 car = flat::lifted(playerAt(CurrentFrame + frame).position, aimHeight);
        vec3 aside = normalize(cross(car - stand, vec3(0, 1, 0))) * halfWidth;
        for (vec3 point : {car, car - aside, car + aside})
            if (track.hides(point, stand)) return float(frame) / 60;
    }
    return longestShot;
}

void ReplayManager::onLateFrame() {
    constexpr float framedHeight = 11;  // metres around the car that a roadside camera shows
    if (replayState != Playing) return;
    Camera& camera = *CameraManager::instance->cinematicCamera;
    Node* car = RaceManager::instance->PlayerModel;
    vec3 aim = car->position + vec3(0, aimHeight, 0);
    vec3 offset = travellingShots[shots / 2 % std::size(travellingShots)];
    float carOffset = RaceManager::instance->PlayerCarCtrl->offset;
    offset.x = std::clamp(offset.x + carOffset, -Course::asphalt, Course::asphalt) - carOffset;
    camera.node().position = trackside.value_or(toWorld(car, offset));
    lookAt(&camera.node(), aim);
    float lens = glm::degrees(2 * std::atan(framedHeight / 2 / distance(camera.node().position, aim)));
    camera.fov = trackside ? std::clamp(lens, 14.0f, 75.0f) : 62;
}
}
