#pragma once
#include "engine/device/sound_server.h"
#include <future>
#include <memory>
#include <optional>

/// The machine's loudspeaker. Where there is none the game is silent, and nothing else changes.
class Speaker {
public:
    Speaker();
    ~Speaker();
    void play(std::vector<Voice> voices);
    void rest();  ///< until the next `play`: the system may put the sound card to sleep

private:
    using Clock = std::chrono::steady_clock;

    void changeCard(bool wanted);
    void takeCard(Clock::time_point latest);
    bool isLost() const;
    void closeCard();

    static constexpr int rate = 44100;
    static constexpr float lift = 2.5f;  ///< 8 dB: the clips leave room for one another
    std::unique_ptr<Mixer> mixer = std::make_unique<Mixer>(rate, lift);
    std::optional<SoundServer> server;
    uint32_t card = 0;             ///< for this game alone, on a machine without a server
    std::future<uint32_t> change;  ///< to another one or none, while that lasts
    Clock::time_point nextLook;
    bool silent = false;  ///< and the log knows it
};
