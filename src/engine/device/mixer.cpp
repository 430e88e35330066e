#include "engine/device/mixer.h"
#include "engine/device/vorbis_reader.h"
#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

/// One voice on its way. Its loudness glides over each block of samples, so that no change clicks.
class Mixer::Channel {
public:
    explicit Channel(const Voice& voice) : voice(voice), reader(voice.clip->bytes), pitch(voice.pitch) {
        if (voice.fade == 0 && !voice.loop) gain = voice.volume;  // a loop begins in the middle of a wave
        if (voice.beginAt > 0) reader.seek(voice.beginAt);
    }

    void addTo(std::span<vec2> samples, int rate) {
        float target = voice.paused || !listed ? 0 : voice.volume;
        if (ended || (voice.paused && gain == 0)) return;
        float fade = listed || voice.fade > 0 ? voice.fade : runOut;
        // Three time constants: 95 % of the way is done after `fade`.
        float lag = fade > 0 ? std::exp(-3.0f * float(samples.size()) / (fade * float(rate))) : 0;
        if (std::abs(gain - target) > inaudible) target = glm::mix(target, gain, lag);
        pitch = glm::mix(voice.pitch, pitch, lag);
        double stride = std::clamp(pitch, 0.0f, highestPitch) * double(reader.rate()) / rate;
        float rise = (target - gain) / samples.size();
        for (vec2& sample : samples) {
            for (; between >= 1; between -= 1) advance();
            gain += rise;
            sample += gain * glm::mix(before, after, float(between));
            between += stride;
        }
        gain = target;
    }

    bool isOver() const { return !listed && (ended || gain == 0); }

    Voice voice;
    bool listed = true;

private:
    static constexpr float highestPitch = 8, inaudible = 0.002f;
    static constexpr float runOut = 0.2f;  ///< seconds; what is stopped in mid-roar would sound chopped off

    void advance() {
        auto next = reader.next();
        if (!next && voice.loop) {
            reader.seek(0);
            next = reader.next();
        }
        ended = !next;
        before = after;
        after = next.value_or(vec2(0));
    }

    VorbisReader reader;
    float gain = 0, pitch;
    vec2 before{0}, after{0};
    double between = 1;  ///< share of the way from the one sample to the other
    bool ended = false;
};

Mixer::Mixer(int rate, float lift) : rate(rate), lift(lift) {}
Mixer::~Mixer() = default;

void Mixer::setVoices(std::vector<Voice> voices) {
    std::lock_guard lock(mutex);
    wanted.swap(voices);
}

void Mixer::mix(std::span<vec2> samples) {
    std::ranges::fill(samples, vec2(0));
    still = resting && open == 0;
    if (still) return;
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
    if (open == 0) std::erase_if(channels, [](auto& entry) { return !entry.second->listed; });  // stopped in a pause
    for (auto& [id, channel] : channels) channel->addTo(samples, rate);
    std::erase_if(channels, [](auto& entry) { return entry.second->isOver(); });
    limit(samples);
    openOrClose(samples);
}

/// Turns all down at once when a peak comes, and up again slowly: rounding each peak off would sound rough.
void Mixer::limit(std::span<vec2> samples) {
    constexpr float ceiling = 0.84f, recoveryTime = 0.25f;
    for (vec2& sample : samples) {
        sample *= lift;
        held += (1 - held) / (recoveryTime * float(rate));
        if (float peak = std::max(std::abs(sample.x), std::abs(sample.y)); peak * held > ceiling) held = ceiling / peak;
        sample *= held;
    }
}

void Mixer::openOrClose(std::span<vec2> samples) {
    constexpr float seconds = 0.08f;
    const float step = (resting ? -1 : 1) / (seconds * float(rate));
    for (vec2& sample : samples) sample *= open = std::clamp(open + step, 0.0f, 1.0f);
}
