/*
 * Works out from the real-time clock where a started clip stands, so no loudspeaker has to report
 * back. `play` loads a clip, notes its start and enters the source in the list that `sounds`
 * holds; `catchUp` moves the position on in each frame and stops a clip that has ended. `voices`
 * turns the list into what a loudspeaker needs, with the common volume applied.
 */
#include "engine/device/sound.h"
#include "engine/core/missing.h"
#include "engine/core/world.h"
#include <algorithm>
#include <cmath>

COMPONENT(AudioSource);

void AudioSource::onShow() {
    if (playOnShow) play();
}

void AudioSource::play(float delay) {
    static uint64_t voicesStarted = 0;
    stop();
    if (!active() || clip.empty()) return;
    playing = SoundClip::load(clip);
    if (!playing) return reportMissing("sound", clip, "no readable file " + clip + ".ogg");
    voiceId = ++voicesStarted;
    played = beginAt;
    playedAt = world().clocks.real + std::max(delay, 0.0f);
    sounds().enter(*this);
}

void AudioSource::stop() {
    playing = nullptr;
    played = 0;
    paused = false;
}

void AudioSource::pause() {
    // Must come before the flag is set: once paused, `position` leaves out the time since
    // `playedAt`.
    catchUp();
    paused = isPlaying() || paused;
}

void AudioSource::resume() {
    // While still paused, this moves `playedAt` up to now and adds nothing, so the pause does not
    // count as played.
    catchUp();
    paused = false;
}

bool AudioSource::isPlaying() const { return playing && !paused && (loop || position() < playing->seconds); }

float AudioSource::time() const {
    if (!playing || (!loop && position() >= playing->seconds)) return 0;
    return float(std::fmod(position(), playing->seconds));
}

double AudioSource::position() const {
    // With 2 seconds played, a pitch of 1.5 and 4 seconds since `playedAt`, this is 8; during a
    // delay it stays at `played`.
    return played + (paused ? 0 : std::max(world().clocks.real - playedAt, 0.0) * std::max(pitch, 0.0f));
}

// In each frame, because the pitch may change in each.
void AudioSource::catchUp() {
    if (!playing) return;
    played = loop ? std::fmod(position(), playing->seconds) : position();
    playedAt = std::max(playedAt, world().clocks.real);
    constexpr double lateness = 0.3;  // seconds that a loudspeaker may lag behind: its end must not be cut off
    if (!loop && played > playing->seconds + lateness) stop();
}

int Sounds::timesStarted(const std::string& clip) const { return int(std::ranges::count(started, clip)); }

bool Sounds::audible(const std::string& clip) const {
    return std::ranges::any_of(sources, [&](const AudioSource* source) {
        return source && source->clip == clip && source->isPlaying() && loudnessOf(*source) > 0;
    });
}

float Sounds::loudnessOf(const AudioSource& source) const {
    return source.mute ? 0 : std::clamp(source.volume, 0.0f, 1.0f) * (source.alwaysHeard ? 1 : volume);
}

std::vector<Voice> Sounds::voices() const {
    std::vector<Voice> all;
    for (const AudioSource* source : sources) {
        // A delayed start is listed only once its time has come.
        if (!source || !source->playing || source->playedAt > world().clocks.real) continue;
        float fade = source->mute ? 0 : source->fade;  // a switch is heard at once
        all.push_back({source->voiceId, source->playing, loudnessOf(*source), source->pitch, source->loop,
                       source->paused, fade, source->beginAt});
    }
    return all;
}

void Sounds::enter(AudioSource& source) {
    constexpr size_t mostRemembered = 500;
    // Drops this source's older entry too, or a restarted one would be listed twice.
    std::erase_if(sources, [&](const AudioSource* each) { return !each || !each->playing || each == &source; });
    sources.push_back(&source);
    if (started.size() == mostRemembered) started.pop_front();
    started.push_back(source.clip);
}

Sounds& sounds() {
    static ClassWide<Sounds> all;
    return *all;
}
