/// What dirt, rust and scratches look like, each in five variants. A variant is the `Index` of the operation, from 1;
/// any other number gives the first. Colours are display values.
#pragma once
#include <glm/glm.hpp>
#include <vector>

/// A place on the car's skin, in the car's frame.
struct SkinPlace {
    glm::vec3 position, normal;
    glm::vec2 flat;   ///< metres on the flat view that faces it most
    float fromWheel;  ///< metres from the nearest tyre, seen from the side
};

/// A thin film all over, and mud that the wheels have thrown up.
struct DirtLook {
    glm::vec3 film, mud;
    float thickness;  ///< of the film, 0..1
    float mudLine;    ///< metres above the ground
    float splashes;   ///< 0..1

    static const DirtLook& of(int variant);
    glm::vec4 at(const SkinPlace& place) const;  ///< colour and cover
};

struct RustLook {
    glm::vec3 pitted, powdery;

    static const RustLook& of(int variant);
};

/// The outline of one damaged spot. Places are metres from its middle, along the car and upwards; amounts are 0..1.
/// The scratches lie within the rust, so that grinding brings them to light.
class DamageSpot {
public:
    static constexpr glm::vec2 reach{0.66f, 0.41f};
    /// Amounts of rust on paint that still holds; all are too small to count as work. The first only hides scratches.
    static constexpr float unseen = 0.24f, stain = 0.36f, liftedPaint = 0.46f;

    static float chip(glm::vec2 place);  ///< 0..1, the same all over each angular flake

    explicit DamageSpot(int variant);
    float rust(glm::vec2 place) const;
    float scratch(glm::vec2 place) const;

private:
    struct Line {
        glm::vec2 middle, along;
        float halfLength, bend, halfWidth;
    };
    float outward(glm::vec2 place) const;  ///< 0 in the middle, 1 on the outline

    float lobes, turn;
    std::vector<Line> lines;
};
