#include "engine/device/rumble.h"
#include "engine/core/log.h"
#include <SDL.h>
#include <algorithm>

/// Controllers come and go, so they are looked for each time. Those that were opened are closed with the subsystem.
static void rumbleAll(Vibration vibration) {
    auto strength = [](float share) { return Uint16(std::clamp(share, 0.f, 1.f) * 0xFFFF); };
    const auto milliseconds = Uint32(std::max(vibration.seconds, 0.f) * 1000);
    if (milliseconds == 0) vibration = {0, 0, 0};  // to SDL no time means for ever
    for (int index = 0; index < SDL_NumJoysticks(); ++index) {
        SDL_GameController* controller = SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(index));
        if (!controller && SDL_IsGameController(index)) controller = SDL_GameControllerOpen(index);
        if (controller)
            SDL_GameControllerRumble(controller, strength(vibration.intensity), strength(vibration.sharpness),
                                     milliseconds);
    }
}

Rumble::Rumble() : started(SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0) {
    if (started) deviceServices().motors = rumbleAll;
    else logs::info(std::string("no game controller will rumble: ") + SDL_GetError());
}

Rumble::~Rumble() {
    if (!started) return;
    deviceServices().stopVibration();
    deviceServices().motors = nullptr;
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}
