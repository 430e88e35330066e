#pragma once
#include <cstdint>
#include <glm/ext/vector_uint4_sized.hpp>
#include <glm/vec4.hpp>

/// A colour of the interface: `Colour(0x1C7BE3)`, or `Colour(0x041228, 0.5f)` for one that covers half. White unless
/// set.
struct Colour {
    glm::u8vec4 value{255};

    constexpr Colour() = default;
    constexpr Colour(uint32_t rgb, float alpha = 1)
        : value(rgb >> 16, rgb >> 8 & 255, rgb & 255, uint8_t(alpha * 255 + 0.5f)) {}
    /// From red, green, blue and cover between 0 and 1; what lies outside is cut.
    static Colour of(glm::vec4 shares);
    glm::vec4 shares() const { return glm::vec4(value) / 255.f; }
    Colour towards(Colour other, float share) const { return of(shares() + (other.shares() - shares()) * share); }
    bool operator==(const Colour& other) const { return value == other.value; }
};

inline Colour mix(Colour from, Colour to, float share) { return from.towards(to, share); }  ///< for tweens
