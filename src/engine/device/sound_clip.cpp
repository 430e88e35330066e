/*
 * Reads packed clips from the resources, measures their length and shares the short ones between
 * all who load them.
 */
#include "engine/device/sound_clip.h"
#include "engine/core/class_wide.h"
#include "engine/data/files.h"
#include "engine/device/vorbis_reader.h"

static std::shared_ptr<const SoundClip> read(const std::string& path) {
    auto clip = std::make_shared<SoundClip>();
    if (!resources().read(path + ".ogg", clip->bytes)) return nullptr;
    clip->bytes.shrink_to_fit();
    clip->seconds = VorbisReader(clip->bytes).seconds();
    return clip->seconds > 0 ? clip : nullptr;
}

std::shared_ptr<const SoundClip> SoundClip::load(const std::string& path) {
    constexpr double longestKept = 30;  // seconds: a tune leaves memory when the last that plays it lets go
    static ClassWide<std::map<std::string, std::shared_ptr<const SoundClip>>> known;
    if (auto entry = known->find(path); entry != known->end()) return entry->second;
    auto clip = read(path);
    // A failure is kept as null too, so its file is not looked for again; a clip of 31 seconds is
    // not kept here.
    if (!clip || clip->seconds <= longestKept) known->emplace(path, clip);
    return clip;
}
