#pragma once
#include <glm/glm.hpp>
#include <optional>

using glm::mat4;
using glm::vec2;
using glm::vec3;
using glm::vec4;

struct Ray {
    vec3 from{0}, direction{0, 0, 1};  ///< distances along a ray count in lengths of `direction`

    vec3 at(float distance) const { return from + direction * distance; }
    /// The same ray in another frame. Distances along it keep their values.
    Ray through(const mat4& matrix) const { return {matrix * vec4(from, 1), matrix * vec4(direction, 0)}; }
    /// Where it meets a plane; none when it runs along it or away from it.
    std::optional<vec3> onPlane(vec3 point, vec3 normal) const;
    /// The distance at which it meets a triangle, from either side.
    std::optional<float> toTriangle(vec3 a, vec3 b, vec3 c) const;
};

/// A box along the axes that grows around points.
struct Bounds {
    vec3 low{1e9f}, high{-1e9f};

    bool empty() const { return high.x < low.x; }
    vec3 middle() const { return (low + high) / 2.f; }
    vec3 size() const { return high - low; }
    vec3 corner(int index) const {
        return {index & 1 ? high.x : low.x, index & 2 ? high.y : low.y, index & 4 ? high.z : low.z};
    }
    void add(vec3 point) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    void add(const Bounds& other) {
        low = glm::min(low, other.low);
        high = glm::max(high, other.high);
    }
    Bounds through(const mat4& matrix) const;  ///< around this box, in another frame
    /// The distance at which a ray enters; less than nothing when it starts inside.
    std::optional<float> entry(const Ray& ray) const;
    /// False when nothing of it can show in a picture made with that matrix.
    bool inView(const mat4& toScreen) const;
};
