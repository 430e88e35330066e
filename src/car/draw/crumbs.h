#pragma once
#include "engine/draw/gl.h"

/// Breaks the edges of rust and bare metal, in close views, into crumbs much finer than the paint picture's texels.
class Crumbs {
public:
    Crumbs();
    /// How far they slip for an eye so many metres from the car's middle: 0..1. From afar they would only glitter.
    static float share(float distance) { return glm::smoothstep(5.5f, 3.3f, distance); }
    void apply(Program& program, const Texture& paint, float share) const;  ///< binds unit 2

private:
    Texture slips;
};
