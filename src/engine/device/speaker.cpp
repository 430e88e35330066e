#include "engine/device/speaker.h"
#include "engine/core/log.h"
#include <SDL.h>
#include <algorithm>
#include <fcntl.h>
#include <string_view>
#include <unistd.h>
#include <utility>

/// Without a sound card, the system's sound library fills the terminal with what looks like errors of the game.
static uint32_t openQuietly(const SDL_AudioSpec& format) {
    int terminal = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY);
    dup2(nowhere, STDERR_FILENO);
    bool ready = SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    uint32_t device = ready ? SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0) : 0;
    dup2(terminal, STDERR_FILENO);
    close(terminal);
    close(nowhere);
    return device;
}

/// The player may have asked for another way, such as "alsa".
static bool wantsServer() {
    constexpr std::string_view servers[]{"", "pulseaudio", "pipewire"};
    const char* way = SDL_getenv("SDL_AUDIODRIVER");
    return !way || std::ranges::count(servers, way);
}

Speaker::Speaker() {
    if (wantsServer()) server.emplace(*mixer, rate);
}

Speaker::~Speaker() {
    closeCard();
    if (card) mixer.release();  // to close a sound system that has died takes for ever; its thread ends with the game
}

void Speaker::play(std::vector<Voice> voices) {
    mixer->setVoices(std::move(voices));
    mixer->pause(false);
    if (server) server->letRest(sounds().off);
    if (card && SDL_GetAudioDeviceStatus(card) == SDL_AUDIO_STOPPED) {  // it was pulled out
        SDL_CloseAudioDevice(std::exchange(card, 0));
        tryLater();
    }
    if (!card && Clock::now() >= nextTry && (!server || server->isMissing())) openCard();
}

void Speaker::rest() {
    mixer->pause(true);
    if (server) server->letRest(true);
    closeCard();
}

void Speaker::openCard() {
    SDL_AudioSpec format{.freq = rate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024, .userdata = mixer.get()};
    format.callback = [](void* mixer, Uint8* bytes, int count) {
        static_cast<Mixer*>(mixer)->mix({reinterpret_cast<vec2*>(bytes), count / sizeof(vec2)});
    };
    card = openQuietly(format);
    if (!card) return tryLater();
    server.reset();
    SDL_PauseAudioDevice(card, false);
}

/// Another program may use the card, or it comes later. Only where there is no sound system, looking holds up a
/// picture.
void Speaker::tryLater() {
    if (nextTry == Clock::time_point())
        logs::info(std::string("no loudspeaker, so the game is silent: ") + SDL_GetError());
    nextTry = SDL_WasInit(SDL_INIT_AUDIO) ? Clock::now() + std::chrono::seconds(1) : Clock::time_point::max();
}

/// Leaves it open when the sound system no longer answers.
void Speaker::closeCard() {
    if (!card) return;
    mixer->pause(true);                            // closed in the middle of a wave, it would click
    constexpr int longestWait = 1000, glance = 5;  // milliseconds
    for (int waited = 0; waited < longestWait && !mixer->isStill(); waited += glance) SDL_Delay(glance);
    if (!mixer->isStill()) return;
    SDL_CloseAudioDevice(std::exchange(card, 0));
}
