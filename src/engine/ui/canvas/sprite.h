#pragma once
#include "engine/data/picture.h"
#include <glm/vec2.hpp>
#include <memory>

/// What an `Image` shows: pixels in memory, or a texture into which a camera films.
struct Sprite {
    Sprite(int width, int height);
    explicit Sprite(Picture pixels);
    Sprite(const Sprite&) = delete;
    glm::vec2 size() const { return {width, height}; }

    int width, height;
    Picture picture;       ///< without pixels for a camera's texture
    unsigned texture = 0;  ///< a camera's texture by its OpenGL name, bottom row first; the camera keeps it alive
    unsigned version = 0;  ///< whoever changes pixels or texture counts it up
    const unsigned id;     ///< never given twice
};

namespace sprites {
/// The picture PATH.png or PATH.jpg, read once. Null when there is none: ask this way where that is a normal answer.
std::shared_ptr<Sprite> find(const std::string& path);
/// The same, but a missing or broken picture gives one message and a stand-in.
std::shared_ptr<Sprite> get(const std::string& path);
/// Lets `path` stand for a picture that was made while playing; null takes the name back.
void name(const std::string& path, std::shared_ptr<Sprite> sprite);
void releaseUnused();  ///< forgets the files that nothing shows now
void forgetAll();
unsigned generation();  ///< changes when a path may have got another picture
}
