/*
 * Plays clips on audio sources that sit on nodes, and keeps a list of them for each of two layers.
 * Each way of playing picks or adds a source and ends in `start`, which gives it the layer's mute
 * flag and lists it. Stopping, muting and pausing then walk that list. The layers are static, so
 * they work without an instance too: sounds then sit on the world's root.
 */
#include "framework/sound/sound_manager.h"
#include "core/zub_keys.h"
#include "engine/core/log.h"
#include "engine/core/missing.h"
#include "engine/ui/widgets/touchable.h"
#include "framework/single_instance.h"
#include <algorithm>
#include <cmath>

COMPONENT(ZubSoundManager);

namespace {
/// Clicks and pops come often: each is a few per cent higher or lower than the last. The game's luck is not asked, so
/// that a sound changes no draw. What is longer has a pitch that the ear remembers.
float pitchFor(const SoundClip& clip) {
    // Steps of the golden ratio, taken modulo 1, spread evenly and keep neighbours apart. From 0.5
    // the place goes to 0.118 and 0.736, which gives pitches of about 0.969 and 1.019.
    constexpr double longestClick = 0.15, goldenRatio = 0.618034;  // seconds; the latter never comes round
    constexpr float reach = 0.04f;
    static ClassWide<double> place{0.5};
    if (clip.seconds > longestClick) return 1;
    *place = std::fmod(*place + goldenRatio, 1);
    return 1 + reach * float(2 * *place - 1);
}

/// Two alike at once, such as the coins and the thumbs of one sale, are only louder.
bool startsAgain(const std::string& clip, double when) {
    static ClassWide<std::map<std::string, double>> latestStarts;
    auto [latest, isNew] = latestStarts->try_emplace(clip, when);
    // The exchange stores the new start and yields the one before. For a new clip both are equal,
    // so `isNew` must rule it out. The delay is part of the time: the same clip at two delays
    // plays twice.
    return std::exchange(latest->second, when) == when && !isNew && sounds().audible(clip);
}

/// Seconds into each tune at which it was stopped.
std::map<std::string, float>& placesLeft() {
    static ClassWide<std::map<std::string, float>> all;
    return *all;
}
}

void ZubSoundManager::onCreate() {
    // Only the instance listens, as a second service would double each click.
    if (becomeInstance(this)) Toggle::tapped.add(this, [] { playSound(ZubKeys::comClickAudio); });
}

ZubSoundManager::Layer& ZubSoundManager::layer(SoundLayer which) {
    static ClassWide<Layer> music, effects;
    Layer& found = which == SoundLayer::Music ? *music : *effects;
    // Sources go with their nodes. Dropping the dead ones here lets callers use each entry
    // unchecked.
    std::erase_if(found.sources, [](auto& source) { return !source; });
    return found;
}

void ZubSoundManager::PlaySound(const std::string& pSoundName, SoundLayer pSoundLayer, bool pIsLoop, Node* pTargetObj,
                                float pVolume, float pDelayTime) {
    if (pSoundName.empty()) return;
    auto clip = SoundClip::load(pSoundName);
    if (!clip) return reportMissing("sound", pSoundName);
    if (!pTargetObj && startsAgain(pSoundName, world().clocks.real + pDelayTime)) return;
    // Only the object's own sources: one on a tool may be hidden, or about to go.
    Node& target = pTargetObj ? *pTargetObj : Instance ? Instance->node() : world().root();
    auto& sources = layer(pSoundLayer).sources;
    auto idle =
        std::ranges::find_if(sources, [&](auto& each) { return &each->node() == &target && !each->isPlaying(); });
    // A source that still plays is not cut off: the sound gets another one on the same node. The
    // list thus grows only to the number that sounded at once.
    auto source = idle != sources.end() ? *idle : target.add<AudioSource>();
    // Set each time, since a reused source still has the pitch of its last clip.
    source->pitch = pitchFor(*clip);
    start(*source, pSoundLayer, pSoundName, pIsLoop, pVolume, pDelayTime);
}

void ZubSoundManager::PlayTune(const std::string& pSoundName, float pVolume) {
    constexpr float fade = 2, breath = 0.7f;  // seconds; two tunes at once would quarrel
    auto& tunes = layer(SoundLayer::Music).sources;
    if (std::ranges::any_of(tunes, [&](auto& each) { return each->clip == pSoundName && each->isPlaying(); })) return;
    // Read before the stop, which empties this same list.
    bool follows = !tunes.empty();
    StopSoundByLayer(SoundLayer::Music);

    auto source = (Instance ? Instance->node() : world().root()).add<AudioSource>();
    source->fade = fade;
    // The stop above has just noted the places, so this must come after it. A tune not heard
    // before gets 0, its beginning.
    source->beginAt = placesLeft()[pSoundName];
    start(*source, SoundLayer::Music, pSoundName, true, pVolume, follows ? breath : 0);
}

void ZubSoundManager::PlayOnTarget(Node* pTarget, const std::string& pClipName, SoundLayer pSoundLayer, bool pLoop,
                                   float pVolume) {
    if (!SoundClip::load(pClipName)) return logs::error("PlayOnTarget Clip is null " + pClipName);
    if (pTarget) start(*pTarget->findOrAdd<AudioSource>(), pSoundLayer, pClipName, pLoop, pVolume, 0);
}

void ZubSoundManager::start(AudioSource& source, SoundLayer which, const std::string& clip, bool loop, float volume,
                            float delay) {
    Layer& into = layer(which);
    source.clip = clip;
    source.loop = loop;
    source.volume = volume;
    // Takes over the layer's flag, so that a sound started while the layer is muted stays silent
    // but can be unmuted midway.
    source.mute = into.muted;
    source.alwaysHeard = clip == ZubKeys::comClickAudio;
    source.play(std::max(delay, 0.0f));
    // A reused source is listed already and must not be listed twice.
    if (std::ranges::find(into.sources, &source, &Ref<AudioSource>::get) == into.sources.end())
        into.sources.push_back(&source);
}

// The source stays on its node and in its layer, ready for the next sound.
void ZubSoundManager::StopOnTarget(Node* pTarget) {
    if (auto source = pTarget ? pTarget->find<AudioSource>() : nullptr) source->stop();
}

void ZubSoundManager::StopSoundByLayer(SoundLayer pLayer) {
    auto& sources = layer(pLayer).sources;
    for (auto& source : sources) {
        // The time is read before the stop, and PlayTune begins there when the tune returns.
        if (pLayer == SoundLayer::Music) placesLeft()[source->clip] = source->time();
        source->stop();
        source->removeSelf();
    }
    sources.clear();
    ZubEvents::stopAudioEvent(pLayer);
}

void ZubSoundManager::StopAll() {
    StopSoundByLayer(SoundLayer::Main);
    StopSoundByLayer(SoundLayer::Music);
}

void ZubSoundManager::MuteSoundByLayer(SoundLayer pLayer, bool pIsMute) {
    Layer& meant = layer(pLayer);
    if (pLayer != SoundLayer::All) meant.muted = pIsMute;
    for (auto& source : meant.sources) source->mute = pIsMute;
    // The device's sound goes off only when both layers are muted. MuteSoundAll(true) gets there
    // with its second call at the latest, and unmuting either layer turns it on again.
    sounds().off = layer(SoundLayer::Music).muted && layer(SoundLayer::Main).muted;
    ZubEvents::muteAudiEvent(pLayer, pIsMute);
}

void ZubSoundManager::MuteSoundAll(bool pIsMute) {
    MuteSoundByLayer(SoundLayer::Music, pIsMute);
    MuteSoundByLayer(SoundLayer::Main, pIsMute);
}

void ZubSoundManager::PauseSoundByLayer(SoundLayer pLayer, bool pIsPause) {
    Layer& meant = layer(pLayer);
    // The flag only answers IsSoundPauseByLayer; `start` does not look at it.
    if (pLayer != SoundLayer::All) meant.paused = pIsPause;
    for (auto& source : meant.sources) {
        if (pIsPause) source->pause();
        else source->resume();
    }
    ZubEvents::pauseAudioEvent(pLayer, pIsPause);
}

void ZubSoundManager::PauseSoundAll(bool pIsPause) {
    PauseSoundByLayer(SoundLayer::Music, pIsPause);
    PauseSoundByLayer(SoundLayer::Main, pIsPause);
}
