#pragma once
#include "engine/draw/gl.h"
#include <memory>

/// The picture of a surface or a particle: one of the drawn ones by its name, else PATH.png; shared for as long as
/// anybody holds it. One that is missing or damaged is reported once, and is plain pink.
std::shared_ptr<const Texture> textureOf(const std::string& path);
std::shared_ptr<const Texture> textureOf(const std::string& path, const Picture& unpacked);  ///< read elsewhere
std::shared_ptr<const Texture> lightmapOf(const std::string& path);    ///< a missing one is even light
std::shared_ptr<const Texture> textureInUse(const std::string& path);  ///< null when nobody holds it
