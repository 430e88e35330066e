#pragma once
#include "engine/data/enum_names.h"
#include "engine/device/sound.h"
#include "engine/engine.h"

namespace Rundo {
enum class MusicStart { Immediate, BeforeCountdown, AfterCountdown };
ENUM_NAMES(MusicStart, Immediate, BeforeCountdown, AfterCountdown);

/// The music and the signals of a race.
class SoundManager : public Component {
public:
    static inline Ref<SoundManager> instance;

    SETTING(std::string, countdownSound);
    SETTING(std::string, startRaceSound);
    SETTING(std::string, checkpointSound);
    SETTING(std::string, speedTrapSound);
    SETTING(std::vector<std::string>, backgroundMusic);
    SETTING(MusicStart, musicStart);
    SETTING(int, playMode);  ///< 1 begins with any track
    SETTING(float, musicVolume, 0.25f);

    void StartMusic();
    static void PlayDefaultSound(const std::string& clip);
    static void SetVolume();
    static bool drivingIsMute();  ///< what cars and wind ask

    bool raceIsLeft = false;  ///< it goes on behind the fade and behind popups, but is not heard again

    void onCreate() override { instance = this; }
    void onFirstFrame() override;
    void onFrame() override;

private:
    Ref<AudioSource> bgmAudio;
    size_t trackIndex = 0;
};
}
