/*
 * Builds the nail and the brake disc by sweeping outlines round an axis along x. `addTurned`
 * appends one ring of faces for each pair of neighbouring points, and it can be called repeatedly
 * on one mesh, which is how the brake gets its threads. Bands share no vertices, so each keeps its
 * own colour and a sharp edge to the next.
 */
#include "car/model/wheel_fittings.h"
#include <glm/gtc/constants.hpp>

namespace {

/// A point of a turned outline, and the linear colour of the band from it to the next.
struct OutlinePoint {
    float x, radius;
    // Never read for the last point, where no band starts, so outlines may leave it out there.
    glm::u8vec3 colour;
};

/// The outline runs from the inside of the car outwards, and ends on the axis.
void addTurned(ModelMesh& mesh, const std::vector<OutlinePoint>& outline, uint32_t sides, vec2 axis = vec2(0)) {
    for (size_t band = 0; band + 1 < outline.size(); band++) {
        const OutlinePoint &from = outline[band], &to = outline[band + 1];
        // The band's direction turned by a quarter: constant radius faces away from the axis, a
        // radius shrinking at constant x faces +x. Neighbouring points must differ, or there is
        // nothing to normalise.
        vec2 facing = glm::normalize(vec2(from.radius - to.radius, to.x - from.x));
        uint32_t first = uint32_t(mesh.pos.size());
        for (uint32_t side = 0; side < sides; side++) {
            float angle = glm::two_pi<float>() * float(side) / float(sides);
            vec2 around(std::cos(angle), std::sin(angle));
            for (const OutlinePoint& point : {from, to}) {
                mesh.pos.emplace_back(point.x, axis + around * point.radius);
                mesh.nor.emplace_back(facing.x, around * facing.y);
                mesh.colour.emplace_back(from.colour, 255);
            }
            // The last side joins the first: with 6 sides, side 5 has `here` = first + 10 and
            // `next` = first.
            uint32_t here = first + 2 * side, next = first + 2 * ((side + 1) % sides);
            mesh.index.insert(mesh.index.end(), {here, here + 1, next});
            // On the axis both far corners coincide, so one triangle is enough.
            if (to.radius > 0) mesh.index.insert(mesh.index.end(), {next, here + 1, next + 1});
        }
    }
    mesh.uv.resize(mesh.pos.size());
}

}

ModelMesh nailMesh() {
    constexpr glm::u8vec3 thread(70, 74, 82), head(235, 215, 160);
    ModelMesh mesh;
    mesh.material.name = "rim";
    addTurned(mesh,
              {{-0.06f, 0.007f, thread}, {0, 0.009f, head}, {0, 0.016f, head}, {0.02f, 0.015f, head}, {0.023f, 0}}, 6);
    return mesh;
}

/// A vented disc that the pads have polished, and a rusty hat with the threads for the nails.
ModelMesh brakeMesh(float rimRadius, std::span<const vec3> nails) {
    constexpr uint32_t sides = 40, threadSides = 10;
    constexpr glm::u8vec3 dark(4, 4, 5), edge(69, 72, 78), worn(54, 56, 61), hat(38, 25, 19), axle(60, 63, 69);
    constexpr float face = -0.035f, threadRadius = 0.0095f;
    const float radius = rimRadius * 0.78f;
    ModelMesh mesh;
    mesh.material.name = "steel";
    addTurned(mesh,
              {{-0.092f, radius, edge},
               {-0.084f, radius, dark},
               {-0.076f, radius, edge},
               {-0.066f, radius, edge},
               {-0.063f, radius * 0.98f, worn},
               {-0.063f, radius * 0.63f, hat},
               {-0.065f, radius * 0.56f, hat},
               {-0.040f, radius * 0.54f, hat},
               {face, radius * 0.51f, hat},
               {face, radius * 0.22f, dark},
               {face, radius * 0.20f, axle},
               {-0.027f, radius * 0.18f, axle},
               {-0.025f, 0}},
              sides);
    for (size_t i = 0; i < mesh.pos.size(); i++) {  // light lies on polished steel in rays
        // The direction round the axis. The tiny addend avoids normalising a zero vector in the
        // middle.
        const vec2 along = glm::normalize(vec2(-mesh.pos[i].z, mesh.pos[i].y) + 1e-6f);
        // Tilts only what faces +x: by 0 where y or z is 0, and by at most 0.8 * 0.5 = 0.4 halfway
        // between.
        if (mesh.nor[i].x > 0.9f) mesh.nor[i] = glm::normalize(mesh.nor[i] - 0.8f * along.x * along.y * vec3(0, along));
    }
    // Added after the tilting, so the threads keep straight normals; the 0.0005 lifts them out of
    // the plane of `face`.
    for (vec3 nail : nails)
        addTurned(mesh, {{face + 0.0005f, threadRadius, dark}, {face + 0.0005f, 0}}, threadSides, {nail.y, nail.z});
    return mesh;
}
