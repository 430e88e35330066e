#include "car/model/wheel_fittings.h"
#include <glm/gtc/constants.hpp>

namespace {

/// A point of a turned outline, and the linear colour of the band from it to the next.
struct OutlinePoint {
    float x, radius;
    glm::u8vec3 colour;
};

/// The outline runs from the inside of the car outwards, and ends on the axis.
ModelMesh turned(const std::vector<OutlinePoint>& outline, uint32_t sides, const std::string& material) {
    ModelMesh mesh;
    mesh.material.name = material;
    for (size_t band = 0; band + 1 < outline.size(); band++) {
        const OutlinePoint &from = outline[band], &to = outline[band + 1];
        vec2 facing = glm::normalize(vec2(from.radius - to.radius, to.x - from.x));
        uint32_t first = uint32_t(mesh.pos.size());
        for (uint32_t side = 0; side < sides; side++) {
            float angle = glm::two_pi<float>() * float(side) / float(sides);
            vec2 around(std::cos(angle), std::sin(angle));
            for (const OutlinePoint& point : {from, to}) {
                mesh.pos.emplace_back(point.x, around * point.radius);
                mesh.nor.emplace_back(facing.x, around * facing.y);
                mesh.colour.emplace_back(from.colour, 255);
            }
            uint32_t here = first + 2 * side, next = first + 2 * ((side + 1) % sides);
            mesh.index.insert(mesh.index.end(), {here, here + 1, next});
            if (to.radius > 0) mesh.index.insert(mesh.index.end(), {next, here + 1, next + 1});
        }
    }
    mesh.uv.resize(mesh.pos.size());
    return mesh;
}

}

ModelMesh nailMesh() {
    constexpr glm::u8vec3 thread(70, 74, 82), head(235, 215, 160);
    return turned({{-0.06f, 0.007f, thread}, {0, 0.009f, head}, {0, 0.016f, head}, {0.02f, 0.015f, head}, {0.023f, 0}},
                  6, "rim");
}

ModelMesh brakeMesh(float rimRadius) {
    constexpr glm::u8vec3 edge(22, 20, 20), disc(64, 68, 76), hub(34, 22, 16), axle(120, 124, 132);
    float radius = rimRadius * 0.78f;
    return turned({{-0.09f, radius, edge},
                   {-0.065f, radius * 0.94f, disc},
                   {-0.06f, radius * 0.55f, hub},
                   {-0.035f, radius * 0.48f, hub},
                   {-0.035f, radius * 0.2f, axle},
                   {-0.025f, 0}},
                  18, "trim");
}
