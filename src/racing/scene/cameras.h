#pragma once
#include "engine/engine.h"
#include "engine/space/space.h"
#include "racing/drive/car_controller.h"

namespace Rundo {
/// On the camera behind a car. It swings round late, so that the flank shows in bends, widens with speed and nitro,
/// and is jolted by hits.
class PlayerCamera : public Component {
public:
    SETTING(float, distance, 7.2f);
    SETTING(float, height, 2.3f);
    SETTING(float, pitch, 6);
    SETTING(float, lens, 76);  ///< degrees, standing still
    SETTING(float, lensBySpeed, 6);
    SETTING(float, lensByNitro, 11);
    BIND(Particles, SpeedParticle);

    float distanceMultiplier = 0;  ///< the share of `distance` that it stands further back

    void follow(const CarController& car);  ///< which must outlive it
    void onLateFrame() override;

private:
    const CarController* target = nullptr;
    vec2 lastPlace{0};
    float yaw = 0, boost = 0, jolt = 0;
};

/// Keeps exactly one of the scene's cameras on.
class CameraManager : public Component {
public:
    static inline Ref<CameraManager> instance;
    BIND(Camera, startingGridCamera, playerCamera, cinematicCamera);

    void activate(Camera* camera);
    void ActivatePlayerCamera() { activate(playerCamera); }
    void ActivateStartingGridCamera() { activate(startingGridCamera); }
    void ActivateCinematicCamera() { activate(cinematicCamera); }

    void onCreate() override;

private:
    RefList<Camera> cameraList;
};
}
