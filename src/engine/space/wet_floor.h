#pragma once
#include "engine/space/bounds.h"
#include "engine/space/visible.h"
#include <utility>

/// Puddles and blobs of foam on the level ground around its node. On a floor that reflects they do so more strongly.
class WetFloor : public Visible {
public:
    SETTING(vec2, size, vec2(6));  ///< metres along x and z; read once

    /// Adds so much of each at a point of the world, and less of it further out. Both show from about one half on, and
    /// are full at 1. Less than nothing takes away.
    void pour(vec3 point, float radius, float water, float foam);
    void dryUp(float seconds);  ///< and then destroys its node

    const std::vector<vec2>& amounts() const { return cells; }  ///< water and foam; rows along x, from the least z
    glm::ivec2 cellCount() const { return size * cellsAMetre; }
    Bounds wetPart() const { return wet; }                      ///< in its own frame
    Bounds takeChange() { return std::exchange(changed, {}); }  ///< the same
    float left() const { return undried; }                      ///< 1, until it dries up

    void onCreate() override;

private:
    static constexpr float cellsAMetre = 24;
    std::vector<vec2> cells;
    Bounds wet, changed;
    float undried = 1;
};
