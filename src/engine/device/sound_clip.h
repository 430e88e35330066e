#pragma once
#include <memory>
#include <string>

/// A sound as it ships: Ogg Vorbis, still packed. It is unpacked while it plays, on the sound thread.
struct SoundClip {
    std::string bytes;
    double seconds = 0;

    /// By path without ending: "_Sounds/click_001". Null, without a message, when it is missing or no sound.
    static std::shared_ptr<const SoundClip> load(const std::string& path);
};
