/*
 * Rounds four shares to bytes: 0.5 makes 127.5, which becomes 128.
 */
#include "engine/ui/canvas/colour.h"
#include <algorithm>
#include <cmath>

Colour Colour::of(glm::vec4 shares) {
    Colour colour;
    for (int i = 0; i < 4; ++i) colour.value[i] = uint8_t(std::lrint(std::clamp(shares[i], 0.f, 1.f) * 255));
    return colour;
}
