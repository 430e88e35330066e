#pragma once
#include "engine/device/sound.h"
#include <atomic>
#include <map>
#include <mutex>
#include <span>

/// Adds voices up to one stream of samples. The game says what should sound; the sound thread unpacks and mixes it.
class Mixer {
public:
    /// `lift` multiplies the sum; a limiter holds down what would then be too loud.
    explicit Mixer(int rate, float lift = 1);
    ~Mixer();
    void setVoices(std::vector<Voice> voices);  ///< from the main thread
    void mix(std::span<vec2> samples);          ///< fills them, left and right, each within -1 to 1
    /// All sinks to silence and stands still there, or goes on: cut off in the middle of a wave, it would click.
    void pause(bool paused) { resting = paused; }
    bool isStill() const { return still; }
    void swell() { open = 0; }  ///< from the thread that mixes: nobody has heard the latest samples

private:
    class Channel;
    void limit(std::span<vec2> samples);
    void openOrClose(std::span<vec2> samples);

    const int rate;
    const float lift;
    float held = 1;  ///< what the limiter leaves of the level just now
    float open = 1;  ///< what a pause leaves of it
    std::atomic<bool> resting = false, still = false;
    std::mutex mutex;
    std::vector<Voice> wanted;
    std::map<uint64_t, std::unique_ptr<Channel>> channels;  ///< by the voice's id
};
