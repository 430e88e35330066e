#pragma once
#include "engine/device/mixer.h"
#include <memory>

/// The machine's loudspeaker. Where there is none the game is silent, and nothing else changes.
class Speaker {
public:
    Speaker();
    ~Speaker();
    void play(std::vector<Voice> voices) { mixer->setVoices(std::move(voices)); }
    void pause(bool paused) { mixer->pause(paused); }

private:
    static constexpr int rate = 44100;
    static constexpr float lift = 2.5f;  ///< 8 dB: the clips leave room for one another
    std::unique_ptr<Mixer> mixer = std::make_unique<Mixer>(rate, lift);
    uint32_t device = 0;
};
