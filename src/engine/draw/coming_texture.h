#pragma once
#include "engine/draw/gl.h"
#include <future>
#include <memory>

/// A picture's file, unpacked on another thread. Once it has arrived and for as long as this lives, `textureOf` and
/// `lightmapOf` answer for that path at no cost.
class ComingTexture {
public:
    explicit ComingTexture(std::string path);
    bool arrived();  ///< never waits; also true when the file is of no use

private:
    std::string path;
    std::future<std::optional<Picture>> unpacked;
    std::shared_ptr<const Texture> texture;
};
