/*
 * Plays a race's background music as an endless playlist: StartMusic() makes the one audio source,
 * and onFrame() starts the next clip whenever it finds that source silent.
 */
#include "racing/scene/race_sounds.h"
#include "core/game_data.h"
#include "framework/sound/sound_manager.h"

namespace Rundo {
COMPONENT(SoundManager);

void SoundManager::onFirstFrame() {
    if (musicStart == MusicStart::Immediate) StartMusic();
}

void SoundManager::StartMusic() {
    if (backgroundMusic.empty() || bgmAudio) return;
    trackIndex = playMode == 1 ? world().random.whole(0, int(backgroundMusic.size())) : 0;
    bgmAudio = node().addChild("Background Music")->add<AudioSource>();
    // A single clip loops in the source itself; with several, the source has to stop so that
    // onFrame() can move on.
    bgmAudio->loop = backgroundMusic.size() == 1;
    bgmAudio->volume = musicVolume;
    onFrame();
}

void SoundManager::onFrame() {
    if (!bgmAudio) return;
    bgmAudio->mute = raceIsLeft || !GameData::EnableBgMusic;
    if (bgmAudio->isPlaying()) return;
    // The index only grows and the modulo wraps it: three clips begun at 2 play as 2, 0, 1.
    bgmAudio->clip = backgroundMusic[trackIndex++ % backgroundMusic.size()];
    bgmAudio->play();
}

void SoundManager::PlayDefaultSound(const std::string& clip) {
    if (!clip.empty()) playSound(clip);
}

void SoundManager::SetVolume() { sounds().volume = Saved<float>("MasterVolume", 1.0f); }

bool SoundManager::drivingIsMute() {
    return ZubSoundManager::IsSoundMuteByLayer(SoundLayer::Main) || (instance && instance->raceIsLeft);
}
}
