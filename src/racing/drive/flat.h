#pragma once
#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>
#include <numbers>

/// Places and directions on the ground. A `vec2` holds the world's x and z; a yaw, in radians, turns +z towards +x.
namespace flat {
using glm::vec2;
using glm::vec3;

struct Pose {
    vec2 place{0};
    float yaw = 0;
};

inline vec2 ahead(float yaw) { return {std::sin(yaw), std::cos(yaw)}; }
inline vec2 right(float yaw) { return {std::cos(yaw), -std::sin(yaw)}; }
/// In double, as the last bit of a float's atan2 depends on the processor, and a race grows that into another winner.
inline float yawOf(vec2 direction) { return float(std::atan2(double(direction.x), double(direction.y))); }
inline vec2 of(vec3 point) { return {point.x, point.z}; }
inline vec3 lifted(vec2 place, float height = 0) { return {place.x, height, place.y}; }

/// The same angle from -pi to pi: differences of yaws must take the short way round.
inline float shortest(float angle) { return std::remainder(angle, 2 * std::numbers::pi_v<float>); }
inline float degreesBetween(float yaw, float other) { return glm::degrees(std::abs(shortest(yaw - other))); }

inline float share(float value) { return std::clamp(value, 0.0f, 1.0f); }
inline float eitherWay(float value) { return std::clamp(value, -1.0f, 1.0f); }
inline float sideOf(float value) { return value > 0 ? 1.0f : -1.0f; }
}
