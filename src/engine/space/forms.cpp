/*
 * Builds the meshes of simple forms. `unitMeshOf` puts a form of unit size together from flat
 * faces and from outlines turned about the y axis. `meshOf` then stretches it, and only there are
 * the normals brought to length one and the bounds filled in.
 */
#include "engine/space/forms.h"
#include "engine/space/choices.h"
#include <glm/gtc/constants.hpp>

bool fromText(const std::string& text, Form& value) {
    // The names must stay in the order of the values of `Form`.
    return chooseByName(text, {"box", "sphere", "cylinder", "cone", "tube", "beam", "quad", "plane"}, value);
}

namespace {

// The four lists grow together, so that one index serves them all.
void addVertex(ModelMesh& mesh, vec3 position, vec3 normal, vec2 uv) {
    mesh.pos.push_back(position);
    mesh.nor.push_back(normal);
    mesh.uv.push_back(uv);
    mesh.colour.emplace_back(255);
}

/// As seen from the front: the upper left corner, and the lower left one; each is followed by its right neighbour.
void addSquare(ModelMesh& mesh, uint32_t upper, uint32_t lower) {
    mesh.index.insert(mesh.index.end(), {upper, lower, upper + 1, upper + 1, lower, lower + 1});
}

void addFace(ModelMesh& mesh, vec3 normal, vec3 up, float distance) {
    auto first = uint32_t(mesh.pos.size());
    // For the quad, normal (0, 0, -1) and up (0, 1, 0) give right = (1, 0, 0).
    vec3 right = glm::cross(normal, up);
    for (vec2 uv : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)})
        addVertex(mesh, normal * distance + right * (uv.x - 0.5f) + up * (0.5f - uv.y), normal, uv);
    addSquare(mesh, first, first + 2);
}

/// A point of an outline: x away from the axis, y along it.
struct Rim {
    vec2 at, normal;
};

/// Turns an outline, given from top to bottom, about the y axis.
void addLathe(ModelMesh& mesh, const std::vector<Rim>& outline) {
    constexpr uint32_t sides = 24;
    for (size_t ring = 0; ring < outline.size(); ++ring) {
        auto first = uint32_t(mesh.pos.size());
        // One point more than there are sides: the last lies on the first but has u = 1, so a
        // texture closes without running backwards.
        for (uint32_t side = 0; side <= sides; ++side) {
            float angle = glm::two_pi<float>() * side / sides;
            auto turned = [&](vec2 flat) { return vec3(flat.x * std::cos(angle), flat.y, flat.x * std::sin(angle)); };
            // An outline needs at least two points, or this divides by zero.
            vec2 uv(float(side) / sides, float(ring) / (outline.size() - 1));
            addVertex(mesh, turned(outline[ring].at), turned(outline[ring].normal), uv);
            // The ring before began `sides + 1` vertices earlier; the first ring has none to join.
            if (ring && side < sides) addSquare(mesh, first - sides - 1 + side, first + side);
        }
    }
}

void addSphere(ModelMesh& mesh) {
    constexpr int rings = 12;
    std::vector<Rim> outline;
    for (int ring = 0; ring <= rings; ++ring) {
        float angle = glm::pi<float>() * ring / rings;
        vec2 normal(std::sin(angle), std::cos(angle));
        outline.push_back({normal / 2.f, normal});
    }
    addLathe(mesh, outline);
}

ModelMesh unitMeshOf(Form form) {
    // Parts that meet at a sharp edge repeat its points with their own normals. The slope goes 0.5
    // out while it falls 1, so (2, 1) is at right angles to it.
    const std::vector<Rim> wall{{{0.5f, 0.5f}, {1, 0}}, {{0.5f, -0.5f}, {1, 0}}},
        slope{{{0, 0.5f}, {2, 1}}, {{0.5f, -0.5f}, {2, 1}}}, lid{{{0, 0.5f}, {0, 1}}, {{0.5f, 0.5f}, {0, 1}}},
        bottom{{{0.5f, -0.5f}, {0, -1}}, {{0, -0.5f}, {0, -1}}};
    ModelMesh mesh;
    switch (form) {
    case Form::box:
        for (float side : {1.f, -1.f}) {
            addFace(mesh, {side, 0, 0}, {0, 1, 0}, 0.5f);
            addFace(mesh, {0, side, 0}, {0, 0, 1}, 0.5f);
            addFace(mesh, {0, 0, side}, {0, 1, 0}, 0.5f);
        }
        break;
    case Form::sphere: addSphere(mesh); break;
    case Form::cylinder:
        for (auto& outline : {lid, wall, bottom}) addLathe(mesh, outline);
        break;
    case Form::cone:
        for (auto& outline : {slope, bottom}) addLathe(mesh, outline);
        break;
    case Form::tube: addLathe(mesh, wall); break;
    case Form::beam:
        addLathe(mesh, slope);
        // Lays the cone along z, with its tip at 0 and its wide end at 1. This is a pure turn, so
        // the triangles keep their facing.
        for (vec3& point : mesh.pos) point = {point.x, point.z, 0.5f - point.y};
        for (vec3& normal : mesh.nor) normal = {normal.x, normal.z, -normal.y};
        break;
    case Form::quad: addFace(mesh, {0, 0, -1}, {0, 1, 0}, 0); break;
    case Form::plane: addFace(mesh, {0, 1, 0}, {0, 0, 1}, 0); break;
    }
    // Depends on the order of `Form`: the open shapes, seen from both sides, come from `tube`
    // onwards.
    mesh.material.twoSided = form >= Form::tube;
    return mesh;
}

}

ModelMesh meshOf(Form form, vec3 size) {
    ModelMesh mesh = unitMeshOf(form);
    for (vec3& point : mesh.pos) mesh.bounds.add(point *= size);
    // Normals are divided by the size where points are multiplied: at size (2, 1, 1) a slope of
    // (2, 1) becomes (1, 1). The floor allows a size of 0 in flat forms.
    for (vec3& normal : mesh.nor) normal = glm::normalize(normal / glm::max(size, 1e-4f));
    return mesh;
}
