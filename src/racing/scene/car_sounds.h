#pragma once
#include "core/records.h"
#include "engine/device/sound.h"
#include "engine/engine.h"
#include "racing/drive/car_controller.h"

/// Engine, tyres, nitro and crashes of a driven car, as loud as it is near the camera.
class CarSounds : public Component {
public:
    BIND(AudioSource, EngineAudio, NitroAudio, SkidAudio, CrashAudio);
    SETTING(float, loudness, 1);

    void listenTo(const CarController& car, const CarData& record);  ///< the fitted engine picks the loop
    void onFrame() override;

private:
    void tellApart();
    float nearness() const;

    const CarController* controller = nullptr;
    float tuning = 1;
    float revs = 0.5f;  ///< as a pitch; follows the gearbox a moment late
    float fadedIn = 0;
    float push = 0;  ///< of the nitro, 0 to 1
    int crashes = 0;
};
