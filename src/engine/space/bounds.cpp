/*
 * Answers where rays meet planes, triangles and boxes, and whether a box can be in view.
 */
#include "engine/space/bounds.h"
#include <algorithm>
#include <cmath>

std::optional<vec3> Ray::onPlane(vec3 point, vec3 normal) const {
    float approach = glm::dot(direction, normal);
    // Nearly parallel to the plane: the division below would give a huge or infinite distance.
    if (std::abs(approach) < 1e-8f) return {};
    float distance = glm::dot(point - from, normal) / approach;
    if (distance < 0) return {};
    return at(distance);
}

std::optional<float> Ray::toTriangle(vec3 a, vec3 b, vec3 c) const {
    constexpr float seam = 1e-5f;  // so that no ray slips between two triangles
    vec3 ab = b - a, ac = c - a, across = glm::cross(direction, ac);
    float volume = glm::dot(ab, across);
    if (volume == 0) return {};
    vec3 start = from - a, up = glm::cross(start, ab);
    // `u` and `v` are the weights of `b` and `c` at the meeting point. Dividing by the signed
    // volume makes both sides of the triangle count.
    float u = glm::dot(start, across) / volume, v = glm::dot(direction, up) / volume;
    float distance = glm::dot(ac, up) / volume;
    if (u < -seam || v < -seam || u + v > 1 + seam || distance < 0) return {};
    return distance;
}

Bounds Bounds::through(const mat4& matrix) const {
    Bounds around;
    // An empty box stays empty; its corners would otherwise grow into a huge one.
    for (int i = 0; i < 8 && !empty(); ++i) around.add(vec3(matrix * vec4(corner(i), 1)));
    return around;
}

std::optional<float> Bounds::entry(const Ray& ray) const {
    if (empty()) return {};
    // The ray is inside during the overlap of three spans, one an axis. From 0 with step 0.5, a
    // side from 1 to 2 gives the span 2 to 4.
    float enters = -INFINITY, leaves = INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        float start = ray.from[axis], step = ray.direction[axis];
        if (step == 0) {
            if (start < low[axis] || start > high[axis]) return {};
            continue;
        }
        float first = (low[axis] - start) / step, second = (high[axis] - start) / step;
        enters = std::max(enters, std::min(first, second));
        leaves = std::min(leaves, std::max(first, second));
    }
    if (enters > leaves || leaves < 0) return {};
    return enters;
}

bool Bounds::inView(const mat4& toScreen) const {
    mat4 rows = glm::transpose(toScreen);
    for (int axis = 0; axis < 3; ++axis)
        for (vec4 side : {rows[3] + rows[axis], rows[3] - rows[axis]}) {
            // The corner farthest inwards for this side. If even that is outside, so is the whole
            // box.
            vec3 innermost = glm::mix(low, high, glm::greaterThan(vec3(side), vec3(0)));
            if (glm::dot(vec3(side), innermost) + side.w < 0) return false;
        }
    return true;
}
