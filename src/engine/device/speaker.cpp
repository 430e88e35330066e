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
    SDL_AudioSpec format{.freq = rate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024, .userdata = mixer.get()};
    format.callback = [](void* mixer, Uint8* bytes, int count) {
        static_cast<Mixer*>(mixer)->mix({reinterpret_cast<vec2*>(bytes), count / sizeof(vec2)});
    };
    device = openQuietly(format);
    if (!device) logs::info(std::string("no loudspeaker, so the game is silent: ") + SDL_GetError());
    else SDL_PauseAudioDevice(device, false);
}

Speaker::~Speaker() {
    if (!device) return;
    pause(true);                                   // closed in the middle of a wave, it would click
    constexpr int longestWait = 1000, glance = 5;  // milliseconds
    for (int waited = 0; waited < longestWait && !mixer->isStill(); waited += glance) SDL_Delay(glance);
    if (mixer->isStill()) SDL_CloseAudioDevice(device);
    else mixer.release();  // to close a sound system that has died takes for ever; its thread ends with the game
}
