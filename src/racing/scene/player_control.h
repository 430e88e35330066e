#pragma once
#include "racing/drive/player_inputs.h"
#include "racing/scene/cameras.h"
#include "racing/scene/driven_car.h"

namespace Rundo {
enum class InputTypes { Desktop, Mobile, Automatic };
ENUM_NAMES(InputTypes, Desktop, Mobile, Automatic);
enum class MobileSteerType { TiltToSteer, TouchSteer };
ENUM_NAMES(MobileSteerType, TiltToSteer, TouchSteer);

/// On the player's car: turns the controls into its inputs, pulls the camera in and out, and runs the nitro's streaks.
class PlayerControl : public Component, public PlayerInputs {
public:
    static inline Ref<PlayerControl> Instance;

    /// Keys act on the car as they are, with a throttle key on a desktop. The game's own car does not drive so.
    SETTING(bool, plainInputs);
    SETTING(InputTypes, inputType, InputTypes::Automatic);  ///< for those; `Automatic` is `Mobile` with a gyroscope
    SETTING(MobileSteerType, mobileSteerType, MobileSteerType::TouchSteer);

    void drive(CarController& car);  ///< which must outlive it
    void SetFinished();

    void onCreate() override { Instance = this; }
    void onFrame() override;

private:
    void Update1();
    void SendInputs(float accel, float brake, float steer, float handbrake);
    void Respawn();

    CarController* controller = nullptr;
    Ref<PlayerCamera> PlayerCam;
};
}
