#pragma once
#include "engine/draw/area.h"
#include "engine/space/bounds.h"

/// What a box covers of a picture.
struct Patch {
    Area area;
    float nearest = 0, farthest = 0;  ///< depths, as the screen counts them

    /// Around its edges, as far as they lie beyond the near plane.
    static Patch of(const Bounds& box, const mat4& toScreen, Area screen);
};
