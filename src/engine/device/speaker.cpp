#include "engine/device/speaker.h"
#include "engine/core/log.h"
#include <SDL.h>
#include <algorithm>
#include <string_view>
#include <utility>

static void ignore(const char*, int, const char*, int, const char*, ...) {}

/// The system's sound library fills the terminal with what looks like errors of the game: some lines for each look for
/// a missing card, and one for each gap on a busy machine. What really ends the sound, SDL reports as well.
static void hushSoundLibrary() {
    void* library = SDL_LoadObject("libasound.so.2");
    void* setHandler = library ? SDL_LoadFunction(library, "snd_lib_error_set_handler") : nullptr;
    if (setHandler) reinterpret_cast<int (*)(decltype(&ignore))>(setHandler)(ignore);
}

/// The player may have asked for another way, such as "alsa".
static bool wantsServer() {
    constexpr std::string_view servers[]{"", "pulseaudio", "pipewire"};
    const char* way = SDL_getenv("SDL_AUDIODRIVER");
    return !way || std::ranges::count(servers, way);
}

Speaker::Speaker() {
    hushSoundLibrary();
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
    const bool ready = SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    card = ready ? SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0) : 0;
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
