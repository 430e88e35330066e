#include "racing/scene/replay.h"
#include "core/draws.h"
#include "racing/scene/race_manager.h"

namespace {
constexpr float longestShot = 4;             // seconds
constexpr float aimHeight = 0.9f;            // metres above the road
constexpr size_t mostFrames = 10 * 60 * 60;  // ten minutes: a car that is left standing must not fill the memory
/// Where the camera travels beside the car, in its frame. The higher ones look over rivals that would hide it,
/// and pass below the boards and lamps over the road.
constexpr vec3 travellingShots[] = {{3.2f, 1.0f, 8.5f}, {-2.2f, 0.8f, -7}, {2.4f, 3.2f, -8.5f},
                                    {-3.4f, 1.6f, 8},   {-2.8f, 3.2f, 9},  {0, 3.7f, -11}};

/// Along the road, wherever the nose points: behind the barrier it would look through boards and trees.
vec3 beside(const CarMotion& car, vec3 offset) {
    RacingLine::Spot road = RundoTrackHandler::Instance->race->course.line.GetRoutePoint(car.distance + offset.z);
    float across = std::clamp(car.offset + offset.x, -Course::asphalt, Course::asphalt);
    return flat::lifted(road.place + flat::right(road.yaw) * across, offset.y);
}

vec3 middleOf(const CarMotion& car) { return flat::lifted(car.position, aimHeight); }

/// Also when the camera is in it.
bool isHiddenBy(const CarMotion& other, const CarMotion& car, vec3 from) {
    constexpr float radius = 1.7f, height = 1.6f;
    vec3 way = middleOf(car) - from, off = middleOf(other) - from;
    vec3 nearest = from + way * flat::share(dot(flat::of(off), flat::of(way)) / dot(flat::of(way), flat::of(way)));
    return nearest.y < height && distance(flat::of(nearest), other.position) < radius;
}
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
    aimCamera();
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
    if (!stand) travelling = freeWayToTravel();
    CamChangeTimer = std::min(float(drawBetween(3, int(longestShot))), lasts);
}

const CarMotion& ReplayManager::playerAt(int frame) const {
    auto player = std::ranges::find(racers, RaceManager::instance->PlayerCarCtrl, &Recorded::car);
    return player->frames[std::min(frame, TotalFrames - 1)];
}

/// The next of the ways in which no rival comes between the camera and the car for longer than a blink.
vec3 ReplayManager::freeWayToTravel() const {
    constexpr size_t ways = std::size(travellingShots);
    constexpr int blink = 20;  // frames
    vec3 freest{0};
    for (int way = 0, leastHidden = TotalFrames + blink; way < int(ways); ++way) {
        vec3 offset = travellingShots[(size_t(shots) / 2 + size_t(way)) % ways];
        int hidden = std::max(framesHiddenByRivals(offset), blink);
        if (hidden >= leastHidden) continue;
        leastHidden = hidden;
        freest = offset;
    }
    return freest;
}

int ReplayManager::framesHiddenByRivals(vec3 offset) const {
    constexpr int step = 10;
    int hidden = 0, end = std::min(CurrentFrame + int(longestShot * 60), TotalFrames);
    for (int frame = CurrentFrame; frame < end; frame += step) {
        const CarMotion& car = playerAt(frame);
        vec3 camera = beside(car, offset);
        hidden += step * std::ranges::any_of(racers, [&](const Recorded& racer) {
                      const CarMotion& other = racer.frames[size_t(frame)];
                      return &other != &car && isHiddenBy(other, car, camera);
                  });
    }
    return hidden;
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

/// Seconds until a tyre stack, a post or a tree comes between that place and the car, which goes as it was recorded, or
/// until the car all but touches the camera.
float ReplayManager::timeInSight(vec3 stand) const {
    constexpr int step = 10;        // frames: the car drives some six metres
    constexpr float halfWidth = 3;  // metres at the car that must be free
    constexpr float nearest = 5;    // metres: on the grass beside a stand the car would fill the picture
    const RundoTrackHandler& track = *RundoTrackHandler::Instance;
    for (int frame = 0; frame < int(longestShot * 60); frame += step) {
        vec3 car = middleOf(playerAt(CurrentFrame + frame));
        if (distance(car, stand) < nearest) return float(frame - step) / 60;
        vec3 aside = normalize(cross(car - stand, vec3(0, 1, 0))) * halfWidth;
        for (vec3 point : {car, car - aside, car + aside})
            if (track.hides(point, stand)) return float(frame - step) / 60;
    }
    return longestShot;
}

/// Before the cars' own frame, for they fade when it is inside them.
void ReplayManager::aimCamera() {
    constexpr float framedHeight = 11;  // metres around the car that a roadside camera shows
    Camera& camera = *CameraManager::instance->cinematicCamera;
    const CarMotion& car = *RaceManager::instance->PlayerCarCtrl;
    vec3 aim = middleOf(car);
    camera.node().position = trackside.value_or(beside(car, travelling));
    lookAt(&camera.node(), aim);
    float lens = glm::degrees(2 * std::atan(framedHeight / 2 / distance(camera.node().position, aim)));
    camera.fov = trackside ? std::clamp(lens, 14.0f, 75.0f) : 62;
}
}
