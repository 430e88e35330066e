#include "engine/device/sound_server.h"
#include <SDL.h>
#include <algorithm>
#include <pulse/pulseaudio.h>
#include <utility>

using namespace std::chrono_literals;

static constexpr auto patience = 1s;  ///< before the next look for a server

SoundServer::SoundServer(Mixer& mixer, int rate)
    : mixer(mixer), rate(rate), loop(pa_mainloop_new()), thread([this] { run(); }) {}

SoundServer::~SoundServer() {
    mixer.pause(true);  // closed in the middle of a wave, it would click
    lastMoment = Clock::now() + 1s;
    ending = true;
    wake();
    thread.join();
    pa_mainloop_free(loop);
}

void SoundServer::letRest(bool allowed) {
    if (mayRest.exchange(allowed) != allowed) wake();
}

void SoundServer::wake() {
    called = true;
    pa_mainloop_wakeup(loop);
}

void SoundServer::run() {
    SDL_SetThreadPriority(SDL_THREAD_PRIORITY_TIME_CRITICAL);
    while (!ending || (isPlaying() && !isSilent() && Clock::now() < lastMoment)) {
        if (!connection && !mayRest && Clock::now() >= nextTry) connect();
        if (connection) noticeState();
        if (isPlaying()) rest();
        turn();
    }
    if (connection) disconnect();
}

void SoundServer::connect() {
    connection = pa_context_new(pa_mainloop_get_api(loop), SDL_GetHint(SDL_HINT_APP_NAME));
    pa_context_connect(connection, nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr);
}

void SoundServer::noticeState() {
    const auto state = pa_context_get_state(connection);
    if (state == PA_CONTEXT_READY && !stream) openStream();
    if (!PA_CONTEXT_IS_GOOD(state) || (stream && !PA_STREAM_IS_GOOD(pa_stream_get_state(stream)))) {
        missing = !found && pa_context_errno(connection) == PA_ERR_CONNECTIONREFUSED;
        disconnect();
        nextTry = Clock::now() + patience;
    } else if (isPlaying()) {
        found = true;
        missing = false;
    }
}

void SoundServer::openStream() {
    silence = 0;
    mixer.swell();
    const pa_sample_spec format{PA_SAMPLE_FLOAT32NE, uint32_t(rate), 2};
    constexpr uint32_t any = -1, held = 2048 * sizeof(vec2);  // 46 ms: with less, a busy machine lets it run out
    const pa_buffer_attr buffer{.maxlength = any, .tlength = held, .prebuf = any, .minreq = any, .fragsize = any};
    stream = pa_stream_new(connection, "Playback", &format, nullptr);
    pa_stream_set_write_callback(
        stream, [](pa_stream*, size_t bytes, void* self) { static_cast<SoundServer*>(self)->send(bytes); }, this);
    constexpr auto flags = PA_STREAM_ADJUST_LATENCY | PA_STREAM_AUTO_TIMING_UPDATE | PA_STREAM_INTERPOLATE_TIMING;
    pa_stream_connect_playback(stream, nullptr, &buffer, pa_stream_flags_t(flags), nullptr, nullptr);
}

void SoundServer::disconnect() {
    if (stream) {
        pa_stream_disconnect(stream);
        pa_stream_unref(std::exchange(stream, nullptr));
    }
    pa_context_disconnect(connection);
    pa_context_unref(std::exchange(connection, nullptr));
    resting = false;
}

void SoundServer::rest() {
    const bool now = mayRest && isSilent();
    if (std::exchange(resting, now) == now) return;
    pa_operation_unref(pa_stream_cork(stream, resting, nullptr, nullptr));
}

/// Mixes no more than the server asks for: what is ready too early comes late to the ear.
void SoundServer::send(size_t bytes) {
    while (bytes > 0) {
        void* memory;
        size_t size = bytes;
        if (pa_stream_begin_write(stream, &memory, &size) < 0) return;
        const std::span samples(static_cast<vec2*>(memory), size / sizeof(vec2));
        mixer.mix(samples);
        const bool silent = std::ranges::all_of(samples, [](vec2 sample) { return sample == vec2(0); });
        silence = silent ? silence + samples.size() : 0;
        pa_stream_write(stream, memory, size, nullptr, 0, PA_SEEK_RELATIVE);
        bytes -= size;
    }
}

/// Waits for the next thing to do, and lets the library do its part.
void SoundServer::turn() {
    const auto longest = ending ? 10ms : connection || mayRest ? -1us : patience;
    pa_mainloop_prepare(loop, int(std::chrono::microseconds(longest).count()));
    if (called.exchange(false)) pa_mainloop_wakeup(loop);  // `prepare` forgets those that came before it
    pa_mainloop_poll(loop);
    pa_mainloop_dispatch(loop);
}

bool SoundServer::isPlaying() const { return stream && pa_stream_get_state(stream) == PA_STREAM_READY; }

/// To the ear, too: it is a long way to some loudspeakers, such as those by Bluetooth.
bool SoundServer::isSilent() const {
    pa_usec_t way = 0;
    return resting || (pa_stream_get_latency(stream, &way, nullptr) == 0 && silence * 1'000'000 / uint64_t(rate) > way);
}
