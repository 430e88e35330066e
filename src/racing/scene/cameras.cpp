#include "racing/scene/cameras.h"
#include "framework/device/lens.h"

namespace Rundo {
COMPONENT(PlayerCamera);
COMPONENT(CameraManager);

void PlayerCamera::follow(const CarController& car) {
    target = &car;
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
    jolt = std::max({jolt * (1 - flat::share(7 * seconds)), flat::share(std::max(car.wallHit, car.carHit) / 8),
                     car.onGrass() ? 0.2f * speed : 0, 0.05f * boost});
    float beat = float(world().clocks.game);
    vec3 shake = vec3(std::sin(beat * 47), std::sin(beat * 59), std::sin(beat * 37)) * jolt;

    // It comes closer as the lens widens, so that the road stretches and the car stays large.
    float behind = distance * (1 + distanceMultiplier - 0.06f * speed - 0.07f * boost);
    node().position = flat::lifted(car.position - flat::ahead(yaw) * behind, height);
    vec3 angles{pitch, glm::degrees(yaw + 0.25f * lag), glm::degrees(-0.1f * lag)};
    node().angles = angles + shake * vec3(0.9f, 0.9f, 1.4f);
    node().find<Camera>()->fov = fovForWidth(lens + lensBySpeed * speed + lensByNitro * boost);
}

void CameraManager::onCreate() {
    instance = this;
    cameraList = node().findAll<Camera>();
}

void CameraManager::activate(Camera* camera) {
    for (Camera* each : cameraList) each->enabled = each == camera;
}
}
