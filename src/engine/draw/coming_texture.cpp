/*
 * Reads the file on the calling thread, decodes it on another, and makes the texture in the first
 * `arrived` call that finds the picture ready.
 */
#include "engine/draw/coming_texture.h"
#include "engine/data/files.h"
#include "engine/draw/pictures.h"

ComingTexture::ComingTexture(std::string file) : path(std::move(file)), texture(textureInUse(path)) {
    if (std::string bytes; !texture && resources().read(path + ".png", bytes))
        unpacked = std::async(std::launch::async, Picture::fromPng, std::move(bytes));
}

bool ComingTexture::arrived() {
    // `get` empties the future, so later calls end here.
    if (!unpacked.valid()) return true;
    if (unpacked.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
    if (auto picture = unpacked.get()) texture = textureOf(path, *picture);
    return true;
}
