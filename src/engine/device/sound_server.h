#pragma once
#include "engine/device/mixer.h"
#include <chrono>
#include <thread>

/// The desktop's sound server: PulseAudio, or PipeWire, which speaks its language. It is served on a thread of its own,
/// so one that hangs, ends or starts anew holds up no picture.
class SoundServer {
public:
    SoundServer(Mixer& mixer, int rate);
    ~SoundServer();
    bool isMissing() const { return missing; }  ///< and has been since the start
    void letRest(bool allowed);                 ///< the sound card, once all is silent

private:
    using Clock = std::chrono::steady_clock;

    void wake();
    void run();
    void connect();
    void openStream();
    void disconnect();
    void noticeState();
    void rest();
    void send(size_t bytes);
    void turn();
    bool isPlaying() const;
    bool isSilent() const;

    Mixer& mixer;
    const int rate;
    struct pa_mainloop* const loop;
    std::atomic<bool> missing = false, mayRest = false, ending = false, called = false;
    Clock::time_point lastMoment;  ///< of waiting for silence at the end

    // These are the thread's own.
    struct pa_context* connection = nullptr;
    struct pa_stream* stream = nullptr;
    Clock::time_point nextTry;
    uint64_t silence = 0;  ///< samples that were sent since the last one to be heard
    bool found = false, resting = false;
    std::thread thread;
};
