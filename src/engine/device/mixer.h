#pragma once
#include "engine/device/sound.h"
#include <map>
#include <mutex>
#include <span>

/// Adds voices up to one stream of samples. The game says what should sound; the sound thread unpacks and mixes it.
class Mixer {
public:
    explicit Mixer(int rate);
    ~Mixer();
    void setVoices(std::vector<Voice> voices);  ///< from the main thread
    void mix(std::span<vec2> samples);          ///< fills them, left and right, each within -1 to 1

private:
    class Channel;
    const int rate;
    std::mutex mutex;
    std::vector<Voice> wanted;
    std::map<uint64_t, std::unique_ptr<Channel>> channels;  ///< by the voice's id
};
