#pragma once
#include "engine/core/event.h"
#include "engine/core/node.h"
#include "engine/space/listed.h"
#include "engine/space/model.h"

class Collider;

/// Where a ray has met something.
struct Hit {
    Ref<Collider> collider;
    vec3 point{0}, normal{0, 1, 0};  ///< in the world; the normal points back towards the ray
    float distance = 0;
};

/// A set of layers, one bit each.
using Layers = uint32_t;
constexpr Layers allLayers = ~0u;
constexpr Layers onlyLayer(int layer) { return 1u << layer; }

/// The nearest collider that is active and enabled, triggers included. They are where their nodes are at this moment.
/// A box or sphere in which the ray starts is not met.
std::optional<Hit> castRay(const Ray& ray, float length = 500, Layers layers = allLayers);
std::vector<Hit> castRayThroughAll(const Ray& ray, float length = 500, Layers layers = allLayers);  ///< nearest first

/// A form that rays meet and bodies bump into. It is part of the nearest `Body` on or above its node, else it stands
/// firm. A subclass that gives only `meet` is there for rays alone.
class Collider : public Component, public Listed<Collider> {
public:
    SETTING(int, layer);     ///< 0 to 31
    SETTING(bool, trigger);  ///< bodies pass through it

    /// Raised on both colliders when a moving body begins or ceases to touch; with the other one, null if it is gone.
    Event<Ref<Collider>> onTouch, onPart;

    struct Meeting {
        float distance;
        vec3 normal;
    };
    /// The first meeting with a ray, all in the node's own frame.
    virtual std::optional<Meeting> meet(const Ray& ray) const = 0;

    Collider() : Listed(this) {}
};

class BoxCollider : public Collider {
public:
    SETTING(vec3, size);  ///< not given: around the `Surface` of its node, or a metre each way
    SETTING(vec3, centre);

    Bounds box() const;
    std::optional<Meeting> meet(const Ray& ray) const override;
};

class SphereCollider : public Collider {
public:
    SETTING(float, radius, 0.5f);
    SETTING(vec3, centre);

    std::optional<Meeting> meet(const Ray& ray) const override;
};

/// The triangles of the `Surface` of its node, without shape keys, whether that is drawn or not. On a body that moves,
/// other bodies meet the smallest bulging form around them.
class MeshCollider : public Collider {
public:
    std::vector<const ModelMesh*> meshes() const;
    std::optional<Meeting> meet(const Ray& ray) const override;
};
