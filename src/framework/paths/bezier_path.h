#pragma once
#include <glm/vec3.hpp>
#include <vector>

/// Smooth paths through points (uniform Catmull-Rom). Each section takes an equal share of the parameter; for an even
/// pace there is the engine's `Spline`.
struct ZubBezierPath {
    using Points = std::vector<glm::vec3>;

    /// The path with one more point at each end. One that ends where it began closes smoothly. A path of fewer than
    /// two points comes back as it is.
    static Points PathControlPointGenerator(const Points& path);
    static glm::vec3 InterpPoint(const Points& pts, float t);  ///< `t` from 0 to 1
    /// The height of a throw after the distance `pPara`; `pAngle` in degrees.
    static float ParabolicPointsByAngle(float pSpeed, float pAngle, float pPara, float pGravity);
};
