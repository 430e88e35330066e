#include "racing/scene/cameras.h"
#include "framework/device/lens.h"
#include "racing/scene/race_sounds.h"

namespace Rundo {
COMPONENT(PlayerCamera);
COMPONENT(CameraManager);

void PlayerCamera::follow(const CarController& car, const RacingLine& road) {
    target = &car;
    line = &road;
    yaw = car.yaw;
    onLateFrame();
}

void PlayerCamera::onLateFrame() {
    constexpr float swing = 3.4f, leap = 5;  // 1/s; metres in a frame that no car drives
    if (!target) return;
    const CarController& car = *target;
    float seconds = world().clocks.frame;
    bool wasMoved = glm::distance(std::exchange(lastPlace, car.position), car.position) > leap;
    float lag = flat::shortest(car.yaw - yaw);
    yaw += wasMoved ? lag : lag * flat::share(swing * seconds);

    bool burns = car.usingNitro() && car.controllable;
    boost += (float(burns) - boost) * flat::share((burns ? 5.0f : 2.0f) * seconds);
    float speed = flat::share(car.currentSpeed() / car.topspeedCache);
    glance += (bendAhead() - glance) * flat::share(2.5f * seconds);
    float pull = car.turning * length(car.velocity);
    lean += (pull - lean) * flat::share(4 * seconds);
    jolt = std::max({jolt * (1 - flat::share(7 * seconds)), flat::share(std::max(car.wallHit, car.carHit) / 8),
                     car.onGrass() ? 0.2f * speed : 0, 0.05f * boost});
    float beat = float(world().clocks.game);
    vec3 shake = vec3(std::sin(beat * 47), std::sin(beat * 59), std::sin(beat * 37)) * jolt;

    // It comes closer as the lens widens, so that the road stretches and the car stays large.
    float behind = distance * (1 + distanceMultiplier - 0.08f * speed - 0.12f * boost);
    node().position = flat::lifted(car.position - flat::ahead(yaw) * behind, height - sinks * speed);
    vec3 angles{pitch - pitchBySpeed * speed, glm::degrees(yaw + 0.25f * lag + glance), -leanByPull * lean};
    node().angles = angles + shake * vec3(0.9f, 0.9f, 1.4f);
    node().find<Camera>()->fov = fovForWidth(lens + lensBySpeed * speed + lensByNitro * boost);
    hearWind(speed);
}

/// It rises with the square of the speed, and nitro tears it up.
void PlayerCamera::hearWind(float speed) {
    WindAudio->mute = SoundManager::drivingIsMute();
    WindAudio->volume = node().find<Camera>()->enabled ? 0.16f * speed * speed + 0.12f * boost : 0;
    WindAudio->pitch = 0.8f + 0.4f * speed + 0.3f * boost;
    if (WindAudio->volume < 0.01f) WindAudio->stop();
    else if (!WindAudio->isPlaying()) WindAudio->play();
}

/// Radians by which the road will have turned in a moment: people look into a bend before they steer into it.
float PlayerCamera::bendAhead() const {
    constexpr float secondsAhead = 0.9f, mostAside = 0.12f, share = 0.2f;
    float reach = 8 + secondsAhead * length(target->velocity);
    float turn =
        flat::shortest(line->GetRoutePoint(target->distance + reach).yaw - line->GetRoutePoint(target->distance).yaw);
    return std::clamp(turn * share, -mostAside, mostAside);
}

void CameraManager::onCreate() {
    instance = this;
    cameraList = node().findAll<Camera>();
}

void CameraManager::activate(Camera* camera) {
    for (Camera* each : cameraList) each->enabled = each == camera;
}
}
