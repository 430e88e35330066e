#pragma once
#include "racing/drive/player_inputs.h"
#include "racing/scene/cameras.h"
#include "racing/scene/driven_car.h"

namespace Rundo {
/// On the player's car: turns the controls into its inputs, pulls the camera in and out, and runs the nitro's streaks.
class PlayerControl : public Component, public PlayerInputs {
public:
    static inline Ref<PlayerControl> Instance;

    void drive(CarController& car);  ///< which must outlive it
    void SetFinished();

    void onCreate() override { Instance = this; }
    void onFrame() override;

private:
    CarController* controller = nullptr;
    Ref<PlayerCamera> PlayerCam;
};
}
