#pragma once
#include "core/events.h"
#include "engine/device/sound.h"

/// Plays music and effects by path, in two layers that can be muted, paused and stopped as a whole.
class ZubSoundManager : public Component {
public:
    static inline Ref<ZubSoundManager> Instance;

    /// On an idle source of the target, or of the service when there is no target. A missing clip is silence.
    static void PlaySound(const std::string& pSoundName, SoundLayer pSoundLayer = SoundLayer::Main,
                          bool pIsLoop = false, Node* pTargetObj = nullptr, float pVolume = 1, float pDelayTime = 0);
    /// The tune of a room, in a loop. It swells while the one before fades, and goes on where it was last left. One
    /// that plays already is left alone.
    static void PlayTune(const std::string& pSoundName, float pVolume);
    /// On the target's own source, in place of what that plays: for engines and tools.
    static void PlayOnTarget(Node* pTarget, const std::string& pClipName, SoundLayer pSoundLayer = SoundLayer::Main,
                             bool pLoop = false, float pVolume = 1);
    static void StopOnTarget(Node* pTarget);

    static void StopSoundByLayer(SoundLayer pLayer);  ///< the sources go too, also those of targets
    static void StopAll();
    static void MuteSoundByLayer(SoundLayer pLayer, bool pIsMute);
    static void MuteSoundAll(bool pIsMute);
    static bool IsSoundMuteByLayer(SoundLayer pLayer) { return layer(pLayer).muted; }
    static void PauseSoundByLayer(SoundLayer pLayer, bool pIsPause);  ///< what starts later is not paused
    static void PauseSoundAll(bool pIsPause);
    static bool IsSoundPauseByLayer(SoundLayer pLayer) { return layer(pLayer).paused; }

    void onCreate() override;

private:
    struct Layer {
        RefList<AudioSource> sources;
        bool muted = false, paused = false;
    };
    static Layer& layer(SoundLayer which);  ///< without the sources that are gone
    static void start(AudioSource& source, SoundLayer which, const std::string& clip, bool loop, float volume,
                      float delay);
};

/// An effect, once: `playSound("_Sounds/LevleUp_01");`
inline void playSound(const std::string& path, float volume = 1, float delay = 0) {
    ZubSoundManager::PlaySound(path, SoundLayer::Main, false, nullptr, volume, delay);
}
