#pragma once
#include "engine/device/sound.h"
#include "engine/engine.h"
#include "engine/space/space.h"
#include "racing/drive/car_controller.h"

namespace Rundo {
/// On the camera behind a car. It swings round late, so that the flank shows in bends, but looks into them early; it
/// sinks and widens with speed, leans, and is jolted by hits.
class PlayerCamera : public Component {
public:
    SETTING(float, distance, 7.4f);
    SETTING(float, height, 3.4f);  ///< so that the rival ahead and the next bend show above the own roof
    SETTING(float, sinks, 0.5f);   ///< metres, at full speed
    SETTING(float, pitch, 14);
    SETTING(float, pitchBySpeed, 2);
    SETTING(float, leanByPull, 0.45f);  ///< degrees for each m/s² sideways
    SETTING(float, lens, 76);           ///< degrees, standing still
    SETTING(float, lensBySpeed, 10);
    SETTING(float, lensByNitro, 24);
    BIND(Particles, SpeedParticle);  ///< those to the left, and below them those to the right
    BIND(AudioSource, WindAudio);

    float distanceMultiplier = 0;  ///< the share of `distance` that it stands further back

    void follow(const CarController& car, const RacingLine& road);  ///< both must outlive it
    void onLateFrame() override;

private:
    float bendAhead() const;
    void hearWind(float speed);

    const CarController* target = nullptr;
    const RacingLine* line = nullptr;
    vec2 lastPlace{0};
    float yaw = 0, boost = 0, jolt = 0, glance = 0, lean = 0;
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
