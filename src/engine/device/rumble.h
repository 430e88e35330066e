#pragma once
#include "engine/device/services.h"

/// While one lives, the game's vibrations are felt in all attached game controllers: their intensity in the low motor,
/// their sharpness in the high one.
class Rumble {
public:
    Rumble();
    ~Rumble();
    Rumble(const Rumble&) = delete;

private:
    bool started;
};
