#include "engine/device/speaker.h"
#include "engine/core/log.h"
#include <SDL.h>
#include <algorithm>
#include <atomic>
#include <string_view>
#include <utility>

using namespace std::chrono_literals;

static std::atomic<int> complaints = 0;  ///< of the system's sound library, since the card last took samples
static void hear(const char*, int, const char*, int, const char*, ...) { ++complaints; }
static void ignore(const char*) {}

template<class Listener> static void tell(Listener* listener, const char* library, const char* setListener) {
    void* loaded = SDL_LoadObject(library);
    void* set = loaded ? SDL_LoadFunction(loaded, setListener) : nullptr;
    if (set) reinterpret_cast<void (*)(Listener*)>(set)(listener);
}

/// The system's sound library fills the terminal with what looks like errors of the game: some lines for each look for
/// a missing card, and one for each gap on a busy machine. What really ends the sound, SDL reports as well.
static void hushSoundLibraries() {
    tell(hear, "libasound.so.2", "snd_lib_error_set_handler");
    tell(ignore, "libjack.so.0", "jack_set_error_function");  // the first may play through it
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
    // To close a sound system that has died takes for ever; its thread ends with the game, and may mix until then. The
    // list keeps the mixer in reach, lest a sanitizer take it for a leak.
    static auto& keptForThreads = *new std::vector<std::unique_ptr<Mixer>>;
    if (change.valid()) keptForThreads.push_back(std::move(mixer));
}

void Speaker::play(std::vector<Voice> voices) {
    takeCard({});
    mixer->setVoices(std::move(voices));
    mixer->pause(false);
    if (server) server->letRest(sounds().off);
    if ((!card || isLost()) && !change.valid() && Clock::now() >= nextLook && (!server || server->isMissing()))
        changeCard(true);
}

void Speaker::rest() {
    mixer->pause(true);
    if (server) server->letRest(true);
    closeCard();
}

/// Closes the card, and may open one: another program may have used it, or it comes later. Where there is none, some
/// systems take 20 ms to say so, and one that hangs never does: no picture waits for them.
void Speaker::changeCard(bool wanted) {
    SDL_AudioSpec format{.freq = rate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024, .userdata = mixer.get()};
    format.callback = [](void* mixer, Uint8* bytes, int count) {
        complaints = 0;
        static_cast<Mixer*>(mixer)->mix({reinterpret_cast<vec2*>(bytes), count / sizeof(vec2)});
    };
    const bool isNews = wanted && !std::exchange(silent, true);
    std::packaged_task<uint32_t()> task([format, wanted, isNews, old = std::exchange(card, 0)] {
        if (old) SDL_CloseAudioDevice(old);
        if (wanted) hushSoundLibraries();
        const bool ready = wanted && (SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0);
        const uint32_t found = ready ? SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0) : 0;
        if (!found && isNews) logs::info(std::string("no loudspeaker, so the game is silent: ") + SDL_GetError());
        SDL_TLSCleanup();  // each thread's last error would stay
        return found;
    });
    change = task.get_future();
    std::thread(std::move(task)).detach();
    nextLook = Clock::now() + 1s;
}

/// If the change is over by then.
void Speaker::takeCard(Clock::time_point latest) {
    if (!change.valid() || change.wait_until(latest) != std::future_status::ready) return;
    card = change.get();
    if (!SDL_WasInit(SDL_INIT_AUDIO)) nextLook = Clock::time_point::max();  // no sound system at all
    if (!card) return;
    if (server && !server->isMissing()) return changeCard(false);  // it has come meanwhile
    silent = false;
    server.reset();
    complaints = 0;
    SDL_PauseAudioDevice(card, false);
}

/// Pulled out, or its server has ended. With PipeWire's plugin, SDL then tries the same samples again and again, and
/// takes 0.2 GB of memory a second.
bool Speaker::isLost() const {
    constexpr int mostGaps = 100;
    return SDL_GetAudioDeviceStatus(card) == SDL_AUDIO_STOPPED || complaints > mostGaps;
}

/// Waits no longer than this for a sound system that has died.
void Speaker::closeCard() {
    const auto latest = Clock::now() + 1s;
    takeCard(latest);
    if (!card) return;
    mixer->pause(true);  // closed in the middle of a wave, it would click
    while (!mixer->isStill() && !isLost() && Clock::now() < latest) std::this_thread::sleep_for(5ms);
    changeCard(false);
    takeCard(latest);
    nextLook = {};
}
