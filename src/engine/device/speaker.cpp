#include "engine/device/speaker.h"
#include "engine/core/log.h"
#include <SDL.h>
#include <fcntl.h>
#include <unistd.h>

/// Without a sound card, the system's sound library fills the terminal with what looks like errors of the game.
static uint32_t openQuietly(const SDL_AudioSpec& format) {
    int terminal = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY);
    dup2(nowhere, STDERR_FILENO);
    uint32_t device = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 ? SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0) : 0;
    dup2(terminal, STDERR_FILENO);
    close(terminal);
    close(nowhere);
    return device;
}

Speaker::Speaker() {
    SDL_AudioSpec format{.freq = rate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024, .userdata = &mixer};
    format.callback = [](void* mixer, Uint8* bytes, int count) {
        static_cast<Mixer*>(mixer)->mix({reinterpret_cast<vec2*>(bytes), count / sizeof(vec2)});
    };
    device = openQuietly(format);
    if (!device) logs::info(std::string("no loudspeaker, so the game is silent: ") + SDL_GetError());
}

Speaker::~Speaker() {
    if (device) SDL_CloseAudioDevice(device);
}

void Speaker::pause(bool paused) {
    // Asked first, because a change waits for the sound thread.
    if (device && paused != (SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_PAUSED))
        SDL_PauseAudioDevice(device, paused);
}
