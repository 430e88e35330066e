#pragma once
#include "engine/core/node.h"
#include "engine/device/sound_clip.h"
#include <deque>

/// What a loudspeaker needs to know of one sound. A new id is a new start; an id that is no longer listed has stopped.
struct Voice {
    uint64_t id = 0;
    std::shared_ptr<const SoundClip> clip;
    float volume = 1, pitch = 1;
    bool loop = false, paused = false;
    float fade = 0;
    float beginAt = 0;
};

/// Plays one clip at a time; hiding or destroying its object stops it. Its state follows from the clip's length and
/// the real-time clock, so the game behaves the same with and without a loudspeaker.
///     <AudioSource name="Engine" clip="_Sounds/Engine1" loop="true" playOnShow="true"/>
class AudioSource : public Component {
public:
    SETTING(std::string, clip);  ///< path without ending; counts from the next `play`
    SETTING(bool, loop);
    SETTING(float, volume, 1);
    SETTING(float, pitch, 1);  ///< 2 is an octave higher and twice as fast
    /// Seconds in which volume and pitch follow a start, a stop or a change: a motor spins up and runs down.
    SETTING(float, fade);
    SETTING(float, beginAt);  ///< seconds into the clip, from the next `play`
    SETTING(bool, mute);
    SETTING(bool, alwaysHeard);  ///< whatever the volume of all sounds is: keys click in a pause, too
    SETTING(bool, playOnShow);

    void play(float delay = 0);  ///< a missing clip is reported once
    void stop();
    void pause();
    void resume();
    bool isPlaying() const;  ///< also during the delay, and while muted; not while paused
    float time() const;      ///< seconds into the clip

    void onShow() override;
    void onLateFrame() override { catchUp(); }
    void onHide() override { stop(); }

private:
    friend class Sounds;
    double position() const;
    void catchUp();

    std::shared_ptr<const SoundClip> playing;
    uint64_t voiceId = 0;
    double played = 0;    ///< seconds of the clip that had been played ...
    double playedAt = 0;  ///< ... at this time of the real clock, which lies ahead during a delay
    bool paused = false;
};

/// All sources of this world together.
class Sounds {
public:
    float volume = 1;                 ///< of everything
    bool off = false;                 ///< the player has silenced music and effects: the sound card may sleep
    std::deque<std::string> started;  ///< the latest clips that were started, muted or not, oldest first

    int timesStarted(const std::string& clip) const;
    bool audible(const std::string& clip) const;  ///< some source plays it now, and is not muted
    std::vector<Voice> voices() const;            ///< for the loudspeaker

private:
    friend class AudioSource;
    float loudnessOf(const AudioSource& source) const;
    void enter(AudioSource& source);
    std::vector<Ref<AudioSource>> sources;
};
Sounds& sounds();
