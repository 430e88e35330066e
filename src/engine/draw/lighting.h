#pragma once
#include "engine/draw/gl.h"
#include "engine/space/model.h"

/// The light of a place on what moves in it.
struct Lighting {
    Probe probe;
    /// All that is around, as a disc: straight up in the middle, down at the rim. A ray r is found at
    /// r.xz / sqrt(2 + 2 r.y). The last channel marks what shines by itself.
    Texture surroundings;
    bool outdoors = false;  ///< cars cast a shadow in the sun
    float haze = 0;         ///< metres to where mist hides nearly all; 0: none

    /// Sets uCube[6], uLift, uSun (towards it) and uSunLight of a program in use, and binds uRoom to unit 1.
    void apply(Program& program) const;

    static Lighting softStudio();  ///< where there is no place
    /// `seen` gives what lies in a direction: a display colour, and 1 for a lamp.
    static Texture surroundingsFrom(const std::function<vec4(vec3 direction)>& seen);
};
