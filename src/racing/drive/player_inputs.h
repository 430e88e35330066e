#pragma once
#include "racing/drive/car_controller.h"
#include <optional>

/// What the player holds in this frame.
struct DriveKeys {
    bool left = false, right = false, brake = false, nitro = false;
    std::optional<glm::vec2> stick;  ///< while he drives by joystick: the knob's direction, 1 long or 0
};

/// From keys to the inputs of the player's car. The throttle is automatic; a tap only steers, while a held key is hard
/// steering: it slides, brakes gently and refills the nitro. The numbers are those of `GameConfig`.
struct PlayerInputs {
    float throttleInput = 0, leftInput = 0, rightInput = 0, brakeInput = 0, handBrakeInput = 0;

    void ProcessInputs(const DriveKeys& keys, CarController& car, float seconds);
    bool braking() const { return brakeInput > 0 || handBrakeInput > 0; }

private:
    void readKeys(const DriveKeys& keys, float seconds);
    bool steersHard() const;
    void slowDown(CarController& car, float seconds);
};
