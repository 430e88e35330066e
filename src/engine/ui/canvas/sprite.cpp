/*
 * Keeps two tables from path to sprite: one of files, one of sprites given a name at run time.
 * `find` asks the names first, then the files, and reads a file at its first request.
 * `giveUpPixels` and `pixelsOf` use the file table to tell whether pixels can be read again.
 */
#include "engine/ui/canvas/sprite.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include "engine/ui/canvas/sprite_pixels.h"
#include <algorithm>
#include <unordered_map>

namespace {
// `fromFiles` also holds null for a path without a picture, so later calls don't search the disk
// again.
std::unordered_map<std::string, std::shared_ptr<Sprite>> fromFiles, named;
unsigned lastId = 0, changes = 0;

/// Pink and dark squares, which nobody takes for art.
std::shared_ptr<Sprite> standIn() {
    static const auto sprite = [] {
        constexpr int side = 64, square = 16;
        Picture picture{side, side};
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) {
                bool pink = (x / square + y / square) % 2;
                picture.pixels.push_back(pink ? glm::u8vec4(255, 0, 200, 255) : glm::u8vec4(40, 0, 40, 255));
            }
        return std::make_shared<Sprite>(std::move(picture));
    }();
    return sprite;
}

/// Its path, or null when it was made while playing.
const std::string* pathOf(const Sprite& sprite) {
    auto found = std::ranges::find_if(fromFiles, [&](auto& entry) { return entry.second.get() == &sprite; });
    return found == fromFiles.end() ? nullptr : &found->first;
}

std::optional<Picture> pictureOf(const std::string& path) {
    std::string bytes;
    // A PNG that was read but can't be decoded isn't followed by a try at the JPEG.
    if (resources().read(path + ".png", bytes)) return Picture::fromPng(bytes);
    if (resources().read(path + ".jpg", bytes)) return Picture::fromJpeg(bytes);
    return {};
}
}

Sprite::Sprite(int width, int height) : width(width), height(height), id(++lastId) {}
Sprite::Sprite(Picture pixels) : Sprite(pixels.width, pixels.height) { picture = std::move(pixels); }

std::shared_ptr<Sprite> sprites::find(const std::string& path) {
    if (auto made = named.find(path); made != named.end()) return made->second;
    auto [known, fresh] = fromFiles.try_emplace(path);
    if (fresh)
        if (auto picture = pictureOf(path)) known->second = std::make_shared<Sprite>(std::move(*picture));
    return known->second;
}

std::shared_ptr<Sprite> sprites::get(const std::string& path) {
    if (auto sprite = find(path)) return sprite;
    reportMissing("picture", path, "no such file, or neither PNG nor JPEG");
    return standIn();
}

void sprites::name(const std::string& path, std::shared_ptr<Sprite> sprite) {
    if (sprite) named[path] = std::move(sprite);
    else named.erase(path);
    ++changes;
}

void sprites::giveUpPixels(Sprite& sprite) {
    if (pathOf(sprite)) sprite.picture.pixels = {};
}

Picture sprites::pixelsOf(const Sprite& sprite) {
    const std::string* path = sprite.picture.pixels.empty() ? pathOf(sprite) : nullptr;
    // If the file can't be read any more, the caller gets what the sprite still holds, if only its
    // size.
    return path ? pictureOf(*path).value_or(sprite.picture) : sprite.picture;
}

void sprites::releaseUnused() {
    // One owner is this table itself. Null entries count 0 and go too, so their files are looked
    // for again.
    std::erase_if(fromFiles, [](auto& entry) { return entry.second.use_count() <= 1; });
}

void sprites::forgetAll() {
    fromFiles.clear();
    named.clear();
    ++changes;
}

unsigned sprites::generation() { return changes; }
