/*
 * Casts rays against the colliders. `castRayThroughAll` takes the ray into each candidate's own
 * frame, lets its `meet` answer there, and brings point and normal back to the world. The forms
 * may therefore return normals of whatever length and facing, as these are put right afterwards.
 */
#include "engine/space/collider.h"
#include "engine/space/pose.h"
#include "engine/space/surface.h"
#include <algorithm>

COMPONENT(BoxCollider);
COMPONENT(SphereCollider);
COMPONENT(MeshCollider);

std::vector<Hit> castRayThroughAll(const Ray& given, float length, Layers layers) {
    std::vector<Hit> hits;
    if (given.direction == vec3(0)) return hits;
    // With a direction of length one, `length` and the distances of hits are in world units.
    Ray ray{given.from, glm::normalize(given.direction)};
    for (Collider* collider : Collider::all()) {
        // The mask keeps the shift in `onlyLayer` within 0 to 31.
        if (!collider->enabled || !collider->active() || !(layers & onlyLayer(collider->layer & 31))) continue;
        mat4 place = worldMatrix(&collider->node());
        // A node scaled to nothing along some axis has no inverse.
        if (glm::determinant(place) == 0) continue;
        mat4 inwards = glm::inverse(place);
        // The ray is not normalised again in the new frame, so the distance found there holds in
        // the world too.
        auto meeting = collider->meet(ray.through(inwards));
        if (!meeting || meeting->distance > length) continue;
        // The vector stands on the left, which multiplies by the transposed inverse. This keeps
        // normals upright on unevenly scaled nodes.
        vec3 normal = glm::normalize(meeting->normal * glm::mat3(inwards));
        if (glm::dot(normal, ray.direction) > 0) normal = -normal;
        hits.push_back({collider, ray.at(meeting->distance), normal, meeting->distance});
    }
    std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
    return hits;
}

std::optional<Hit> castRay(const Ray& ray, float length, Layers layers) {
    auto hits = castRayThroughAll(ray, length, layers);
    if (hits.empty()) return {};
    return hits[0];
}

static std::vector<const ModelMesh*> meshesOn(const Node& node) {
    std::vector<const ModelMesh*> meshes;
    auto surface = node.find<Surface>();
    for (int i = 0; surface && surface->part && i < surface->part->meshCount; ++i)
        meshes.push_back(&surface->model->meshes[surface->part->mesh + i]);
    return meshes;
}

Bounds BoxCollider::box() const {
    if (size != vec3(0)) return {centre - size / 2.f, centre + size / 2.f};
    Bounds around;
    for (const ModelMesh* mesh : meshesOn(node())) around.add(mesh->bounds);
    // Without a mesh to go around, a box one unit wide.
    return around.empty() ? Bounds{centre - 0.5f, centre + 0.5f} : around;
}

std::optional<Collider::Meeting> BoxCollider::meet(const Ray& ray) const {
    Bounds bounds = box();
    auto distance = bounds.entry(ray);
    if (!distance || *distance < 0) return {};
    vec3 beyond = glm::abs(ray.at(*distance) - bounds.middle()) - bounds.size() / 2.f;  // 0 on the side that is met
    vec3 normal(0);
    // The other axes are below 0 inside a face: (0, -0.3, -0.2) picks x. The sign is left to the
    // caller.
    normal[beyond.x > std::max(beyond.y, beyond.z) ? 0 : beyond.y > beyond.z ? 1 : 2] = 1;
    return Meeting{*distance, normal};
}

std::optional<Collider::Meeting> SphereCollider::meet(const Ray& ray) const {
    // In a scaled node the direction is not of length one, so its squared length must be divided
    // out.
    float stepSquared = glm::dot(ray.direction, ray.direction);
    float nearest = glm::dot(centre - ray.from, ray.direction) / stepSquared;
    vec3 miss = ray.at(nearest) - centre;
    float inside = radius * radius - glm::dot(miss, miss);
    if (inside < 0) return {};
    // For radius 0.5 and a ray from 2 units before the centre, `nearest` is 2, `inside` 0.25 and
    // the distance 1.5. A start inside the sphere gives a negative one.
    float distance = nearest - std::sqrt(inside / stepSquared);
    if (distance < 0) return {};
    return Meeting{distance, ray.at(distance) - centre};
}

std::vector<const ModelMesh*> MeshCollider::meshes() const { return meshesOn(node()); }

std::optional<Collider::Meeting> MeshCollider::meet(const Ray& ray) const {
    std::optional<Meeting> first;
    for (const ModelMesh* mesh : meshes()) {
        // Spares the triangles of meshes whose box the ray misses.
        if (!mesh->bounds.entry(ray)) continue;
        for (size_t i = 0; i < mesh->index.size(); i += 3) {
            vec3 a = mesh->pos[mesh->index[i]], b = mesh->pos[mesh->index[i + 1]], c = mesh->pos[mesh->index[i + 2]];
            auto distance = ray.toTriangle(a, b, c);
            if (distance && (!first || *distance < first->distance)) first = {*distance, glm::cross(b - a, c - a)};
        }
    }
    return first;
}
