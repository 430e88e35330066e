#include "engine/device/sound_clip.h"
#include "engine/core/class_wide.h"
#include "engine/data/files.h"
#include "engine/device/vorbis_reader.h"

static std::shared_ptr<const SoundClip> read(const std::string& path) {
    auto clip = std::make_shared<SoundClip>();
    if (!resources().read(path + ".ogg", clip->bytes)) return nullptr;
    clip->seconds = VorbisReader(clip->bytes).seconds();
    return clip->seconds > 0 ? clip : nullptr;
}

std::shared_ptr<const SoundClip> SoundClip::load(const std::string& path) {
    static ClassWide<std::map<std::string, std::shared_ptr<const SoundClip>>> known;
    auto [entry, isNew] = known->try_emplace(path);
    if (isNew) entry->second = read(path);
    return entry->second;
}
