#pragma once
#include "engine/draw/mover.h"
#include <span>

/// Picks the triangles of a mesh that face the camera and touch what is being drawn. A software rasteriser would light
/// all their corners first, on one thread, and that takes ten times as long.
class Sieve {
public:
    /// `place`: from the frame of the points to the world.
    Sieve(const Shot& shot, const mat4& place);

    /// The indices count from the mesh's first point, and name only the points from `firstPoint` on.
    void add(std::span<const vec3> points, uint32_t firstPoint, std::span<const uint32_t> indices);
    const std::vector<uint32_t>& passed() const { return kept; }

private:
    mat4 toScreen;
    float front;  ///< the sign of the area of a triangle that faces the camera
    std::vector<uint32_t> kept;
};
