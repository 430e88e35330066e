#include "engine/device/mixer.h"
#include "engine/device/vorbis_reader.h"
#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

/// One voice on its way. Its loudness glides over each block of samples, so that no change clicks.
class Mixer::Channel {
public:
    explicit Channel(const Voice& voice) : voice(voice), reader(voice.clip->bytes), gain(voice.volume) {}

    void addTo(std::span<vec2> samples, int rate) {
        float target = voice.paused || !listed ? 0 : voice.volume;
        if (ended || (voice.paused && gain == 0)) return;
        double stride = std::clamp(voice.pitch, 0.0f, highestPitch) * double(reader.rate()) / rate;
        float rise = (target - gain) / samples.size();
        for (vec2& sample : samples) {
            for (; between >= 1; between -= 1) advance();
            gain += rise;
            sample += gain * glm::mix(before, after, float(between));
            between += stride;
        }
        gain = target;
    }

    Voice voice;
    bool listed = true;

private:
    static constexpr float highestPitch = 8;

    void advance() {
        auto next = reader.next();
        if (!next && voice.loop) {
            reader.rewind();
            next = reader.next();
        }
        ended = !next;
        before = after;
        after = next.value_or(vec2(0));
    }

    VorbisReader reader;
    float gain;
    vec2 before{0}, after{0};
    double between = 1;  ///< share of the way from the one sample to the other
    bool ended = false;
};

/// Leaves ordinary levels alone and rounds off the peaks of many sounds at once.
static float limited(float level) {
    constexpr float knee = 0.8f;
    float over = std::abs(level) - knee;
    return over <= 0 ? level : std::copysign(knee + (1 - knee) * std::tanh(over / (1 - knee)), level);
}

Mixer::Mixer(int rate) : rate(rate) {}
Mixer::~Mixer() = default;

void Mixer::setVoices(std::vector<Voice> voices) {
    std::lock_guard lock(mutex);
    wanted.swap(voices);
}

void Mixer::mix(std::span<vec2> samples) {
    std::vector<Voice> voices;
    {
        std::lock_guard lock(mutex);
        voices = wanted;
    }
    for (auto& [id, channel] : channels) channel->listed = false;
    for (const Voice& voice : voices) {
        auto& channel = channels[voice.id];
        if (!channel) channel = std::make_unique<Channel>(voice);
        channel->voice = voice;
        channel->listed = true;
    }
    std::ranges::fill(samples, vec2(0));
    for (auto& [id, channel] : channels) channel->addTo(samples, rate);
    std::erase_if(channels, [](auto& entry) { return !entry.second->listed; });
    for (vec2& sample : samples) sample = {limited(sample.x), limited(sample.y)};
}
