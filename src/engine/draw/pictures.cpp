/*
 * Finds pictures by path and shares their textures. The map holds only weak references, so a
 * texture goes with its last user and is made again when next asked for. Surfaces, unpacked
 * pictures and light maps use the same map: whichever asks first decides what a path gives while
 * it is held.
 */
#include "engine/draw/pictures.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include "engine/space/drawn_pictures.h"
#include <map>

static Picture pictureOf(const std::string& path, glm::u8vec4 otherwise) {
    if (auto drawn = drawnPicture(path)) return *drawn;
    std::string bytes;
    bool found = resources().read(path + ".png", bytes);
    if (auto picture = Picture::fromPng(bytes)) return std::move(*picture);
    reportMissing("picture", path + ".png", found ? "not a PNG file" : "no such file");
    // A single pixel gives the same colour wherever it is sampled.
    return {1, 1, {otherwise}};
}

static std::map<std::string, std::weak_ptr<const Texture>> held;

std::shared_ptr<const Texture> textureInUse(const std::string& path) { return held[path].lock(); }

static std::shared_ptr<const Texture> shared(const std::string& path, const std::function<Texture()>& make) {
    auto texture = textureInUse(path);
    // The local pointer has to own the new texture, since the weak one in the map would let it die
    // at once.
    if (!texture) held[path] = texture = std::make_shared<Texture>(make());
    return texture;
}

std::shared_ptr<const Texture> textureOf(const std::string& path) {
    return shared(path, [&] { return Texture(pictureOf(path, {255, 0, 153, 255})); });
}

std::shared_ptr<const Texture> textureOf(const std::string& path, const Picture& unpacked) {
    return shared(path, [&] { return Texture(unpacked); });
}

std::shared_ptr<const Texture> lightmapOf(const std::string& path) {
    return shared(path, [&] { return Texture(pictureOf(path, {159, 159, 159, 255})); });
}
