#pragma once
#include "engine/ui/canvas/sprite.h"

/// A picture that the graphics card has needs no second place in memory, if its file can be read again.
namespace sprites {
void giveUpPixels(Sprite& sprite);       ///< keeps those of a picture that was made while playing
Picture pixelsOf(const Sprite& sprite);  ///< whether they were given up or not
}
