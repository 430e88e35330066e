// The only file that knows Bullet. Its mathematics has no handedness, so the game's numbers go in as they are.
#include "engine/space/physics.h"
#include "engine/space/pose.h"
#include <algorithm>
#include <btBulletDynamicsCommon.h>

namespace {

btVector3 toBullet(vec3 v) { return {v.x, v.y, v.z}; }
// Bullet's constructor takes w last, while glm's, used in the reverse conversion, takes it first.
btQuaternion toBullet(quat q) { return {q.x, q.y, q.z, q.w}; }
vec3 fromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
quat fromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

// The transform holds only turn and place, as a Bullet pose has no scale; the scale goes into the
// forms through `measureOf`. `point` itself is still scaled, by `toWorld`.
btTransform poseOf(const Node& node, vec3 point) {
    return btTransform(toBullet(worldTurn(&node)), toBullet(toWorld(&node, point)));
}

/// The middle of a collider's form, in its node's frame.
vec3 middleOf(const Collider& collider) {
    if (auto* box = dynamic_cast<const BoxCollider*>(&collider)) return box->box().middle();
    auto* sphere = dynamic_cast<const SphereCollider*>(&collider);
    return sphere ? sphere->centre : vec3(0);
}

/// Half the size of a box or sphere in the world, the scale of a mesh; 0 for what only rays meet.
vec3 measureOf(const Collider& collider) {
    auto* box = dynamic_cast<const BoxCollider*>(&collider);
    auto* sphere = dynamic_cast<const SphereCollider*>(&collider);
    auto* mesh = dynamic_cast<const MeshCollider*>(&collider);
    // `groupsNow` drops a collider that measures 0, so this line decides what stays out of the
    // simulation.
    if (!box && !sphere && (!mesh || mesh->meshes().empty())) return vec3(0);
    vec3 scale = worldScale(&collider.node());
    // A mirrored node has a negative scale, which half sizes must not take over: a box of 2, 1, 4
    // under the scale -1, 2, 1 measures 1, 1, 2. A mesh keeps the sign, since its points are
    // multiplied by it.
    return mesh ? scale : glm::abs(scale) * (box ? box->box().size() / 2.f : vec3(sphere->radius));
}

/// A collider as the simulation took it; when one of these changes, its form is made anew.
struct Taken {
    Ref<Collider> collider;
    vec3 measure;
    int layer;
    bool trigger;

    // The tolerance keeps rounding in the world matrices from remaking a form: a half size that
    // goes from 1 to 1.0005 is the same, one that goes to 1.002 is not.
    bool operator==(const Taken& other) const {
        return collider.get() == other.collider.get() && glm::distance(measure, other.measure) < 1e-3f &&
               layer == other.layer && trigger == other.trigger;
    }
};

/// One object of the simulation: a body with its colliders, or a collider that stands firm.
class Solid {
public:
    Solid(btDynamicsWorld& simulation, Body* body, std::vector<Taken> colliders)
        : body(body), colliders(std::move(colliders)), simulation(simulation) {
        // The argument has been moved from by now, hence `this->`. Without a body there is exactly
        // one collider.
        btCollisionShape* shape = body ? compoundShape() : shapeOf(this->colliders[0]);
        // A mass of 0 makes the object static. The 1 only marks it as dynamic, and `prepare` sets
        // the true mass before the first step.
        object = std::make_unique<btRigidBody>(body ? 1 : 0, nullptr, shape);
        // Must come before `addRigidBody`, which can already ask the pair filter, and that finds
        // the solid through this pointer.
        object->setUserPointer(this);
        object->setWorldTransform(pose = poseNow());
        // So 1 is neutral: a body with friction 0.4 keeps 0.4 on firm ground. For bodies `prepare`
        // replaces both values.
        object->setFriction(1);  // the two sides' values are multiplied
        object->setRestitution(1);
        // A trigger still gets contact points, which `touchesNow` needs, but pushes nothing.
        if (!body && this->colliders[0].trigger)
            object->setCollisionFlags(object->getCollisionFlags() | btCollisionObject::CF_NO_CONTACT_RESPONSE);
        simulation.addRigidBody(object.get());
    }
    // Runs before the members go, so the object leaves the simulation while its form still exists.
    ~Solid() { simulation.removeRigidBody(object.get()); }

    /// Follows a node that the game has moved, and tells whether it had.
    bool follow() {
        // An exact comparison works because `pose` too was computed by `poseNow`: an untouched
        // node gives the same numbers again.
        btTransform now = poseNow();
        if (now == pose) return false;
        object->setCenterOfMassTransform(pose = now);
        return true;
    }

    // Copies the body's settings anew in each step, so that changing them needs no new solid.
    // `force` acts over the whole step.
    void prepare(float seconds, vec3 force) {
        // Without colliders the mass itself serves as inertia about each axis, since an empty form
        // can supply none.
        btVector3 inertia(body->mass, body->mass, body->mass);
        if (!colliders.empty()) object->getCollisionShape()->calculateLocalInertia(body->mass, inertia);
        object->setMassProps(body->mass, inertia);
        object->updateInertiaTensor();
        object->setGravity({0, -body->gravity, 0});
        object->setFriction(body->friction);
        object->setRestitution(body->bounce);
        // Setting a velocity does not wake a sleeping object in Bullet. A difference from what
        // `writeBack` stored means that the game has changed it.
        if (body->velocity != velocity || body->spin != spin || force != vec3(0)) object->activate();
        // Exponential decay does not depend on how time is cut into steps: a drag of 1 leaves 90.5
        // % after 0.1 s, whether in one step or in two.
        object->setLinearVelocity(toBullet(body->velocity * std::exp(-body->drag * seconds)));
        object->setAngularVelocity(toBullet(glm::radians(body->spin) * std::exp(-body->spinDrag * seconds)));
        // An impulse, because Bullet clears forces after each `stepSimulation`, and a force would
        // act in the first small step only. It adds to the velocity, so it must follow the lines
        // that set it: 10 for 0.02 s gives a mass of 2 another 0.1 m/s.
        object->applyCentralImpulse(toBullet(force * seconds));
    }

    void writeBack() {
        body->velocity = velocity = fromBullet(object->getLinearVelocity());
        body->spin = spin = glm::degrees(fromBullet(object->getAngularVelocity()));
        // A sleeping object has not moved, so its node is left untouched.
        if (!object->isActive()) return;
        Node* node = &body->node();
        // The turn goes first, since the way from the node to its centre of mass is then measured
        // with the new turn. With that centre at 0, 1, 0 on a level, unscaled node, an object at
        // 2, 3, 0 puts the node at 2, 2, 0.
        setWorldTurn(node, fromBullet(object->getOrientation()));
        vec3 toMiddle = worldMatrix(node) * vec4(body->centreOfMass, 0);
        setWorldPosition(node, fromBullet(object->getCenterOfMassPosition()) - toMiddle);
        // Read back from the node and not from Bullet: `anglesOf` rounds, and `follow` would take
        // the difference for a move by the game.
        pose = poseNow();
    }

    /// False for the layers that it ignores, and for what hangs below its own node.
    bool heeds(const Solid& other) const {
        if (!body || other.colliders.empty() || !other.colliders[0].collider) return true;
        if (std::count(body->ignores.begin(), body->ignores.end(), other.colliders[0].layer)) return false;
        // Climbs from a collider without a body, such as a trigger, so that a body does not touch
        // the trigger it carries.
        for (const Node* node = &other.colliders[0].collider->node(); node && !other.body; node = node->parent())
            if (node == &body->node()) return false;
        return true;
    }

    // In a body the child's number in the compound is the index in `colliders`, as both are filled
    // in the same order. A firm solid has one collider, and there the number may be that of a
    // triangle or -1, so it is ignored.
    Ref<Collider> colliderAt(int child) const {
        return colliders[body && size_t(child) < colliders.size() ? child : 0].collider;
    }

    const Ref<Body> body;
    const std::vector<Taken> colliders;
    std::unique_ptr<btRigidBody> object;

private:
    btTransform poseNow() const {
        if (body) return poseOf(body->node(), body->centreOfMass);
        return poseOf(colliders[0].collider->node(), middleOf(*colliders[0].collider));
    }

    // Bullet does not own the forms it is given, neither those of objects nor the children of a
    // compound; `shapes` does.
    template<class Shape, class... Arguments> Shape* keep(Arguments... arguments) {
        return static_cast<Shape*>(shapes.emplace_back(std::make_unique<Shape>(arguments...)).get());
    }

    btCollisionShape* compoundShape() {
        if (colliders.empty()) return keep<btEmptyShape>();
        auto* compound = keep<btCompoundShape>(false);
        // Children are placed relative to the centre of mass, which is the compound's origin: with
        // that centre at 0, 1, 0 and a box's middle at 0, 3, 0, the child sits at 0, 2, 0.
        for (const Taken& taken : colliders)
            compound->addChildShape(poseNow().inverse() * poseOf(taken.collider->node(), middleOf(*taken.collider)),
                                    shapeOf(taken));
        return compound;
    }

    btCollisionShape* shapeOf(const Taken& taken) {
        if (dynamic_cast<BoxCollider*>(taken.collider.get())) return keep<btBoxShape>(toBullet(taken.measure));
        auto* mesh = dynamic_cast<MeshCollider*>(taken.collider.get());
        // A sphere stays round under an uneven scale and takes the largest: radius 0.5 under 1, 3,
        // 2 becomes 1.5.
        if (!mesh) return keep<btSphereShape>(std::max({taken.measure.x, taken.measure.y, taken.measure.z}));
        // Bullet's triangle mesh is for static objects only, so a moving mesh is wrapped in its
        // convex hull.
        return body ? hullOf(*mesh, taken.measure) : trianglesOf(*mesh, taken.measure);
    }

    btCollisionShape* hullOf(const MeshCollider& collider, vec3 scale) {
        auto* hull = keep<btConvexHullShape>();
        for (const ModelMesh* mesh : collider.meshes())
            for (vec3 point : mesh->pos) hull->addPoint(toBullet(point * scale), false);
        hull->optimizeConvexHull();
        // Bullet's usual margin of 4 cm would hold small things visibly apart. The bounds computed
        // next include the margin, so it is set first.
        hull->setMargin(0.003f);
        hull->recalcLocalAabb();
        return hull;
    }

    btCollisionShape* trianglesOf(const MeshCollider& collider, vec3 scale) {
        for (const ModelMesh* mesh : collider.meshes())
            for (size_t i = 0; i < mesh->index.size(); i += 3) {
                auto corner = [&](size_t k) { return toBullet(mesh->pos[mesh->index[i + k]] * scale); };
                triangles.addTriangle(corner(0), corner(1), corner(2));
            }
        return keep<btBvhTriangleMeshShape>(&triangles, true);
    }

    btDynamicsWorld& simulation;
    // The mesh form reads this through a pointer, so it is declared before `shapes` and destroyed
    // after it.
    btTriangleMesh triangles;
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    btTransform pose;           // of the node after the last step
    vec3 velocity{0}, spin{0};  // the same
};

const Solid& solidOf(const void* object) {
    return *static_cast<const Solid*>(static_cast<const btCollisionObject*>(object)->getUserPointer());
}

struct PairFilter : btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* first, btBroadphaseProxy* second) const override {
        const Solid &a = solidOf(first->m_clientObject), &b = solidOf(second->m_clientObject);
        // Two firm solids never pair, so a trigger notices bodies only. Either side can refuse the
        // other.
        return (a.body || b.body) && a.heeds(b) && b.heeds(a);
    }
};

// Keeps one `Solid` for each group of the tree and runs the steps over them.
class BulletPhysics : public Physics {
public:
    BulletPhysics() { broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter); }

    // The order matters: solids are matched to the tree and moved nodes followed before anything
    // is simulated, and touches are reported last, so that handlers see the nodes where the step
    // has put them.
    void step(float seconds) override {
        constexpr int smallSteps = 2;  // so that a nail does not fall through the floor
        bool disturbed = takeSolids();
        for (auto& solid : solids) disturbed |= solid->follow();
        for (auto& solid : solids) {
            if (!solid->body) continue;
            if (disturbed) solid->object->activate();  // what it slept on may be gone
            // Taking the force also clears it, so it counts for one step.
            solid->prepare(seconds, takeForce(*solid->body));
        }
        // With 0 substeps allowed Bullet advances by exactly the time given, instead of saving up
        // for its own fixed step.
        for (int i = 0; i < smallSteps; ++i) simulation.stepSimulation(seconds / smallSteps, 0);
        for (auto& solid : solids)
            if (solid->body) solid->writeBack();
        reportTouches();
    }

private:
    using Touch = std::pair<Ref<Collider>, Ref<Collider>>;
    struct Group {
        Body* body;
        std::vector<Taken> colliders;
    };

    static std::vector<Group> groupsNow() {
        std::vector<Group> groups;
        for (Body* body : Body::all())
            if (body->moves() && body->mass > 0) groups.push_back({body});
        for (Collider* collider : Collider::all()) {
            if (!collider->enabled || !collider->active()) continue;
            Taken taken{collider, measureOf(*collider), collider->layer, collider->trigger};
            if (taken.measure == vec3(0)) continue;
            Body* body = collider->trigger ? nullptr : collider->node().findAbove<Body>().get();
            // `body &&` keeps colliders without a body apart; otherwise they would all join the
            // first group that has none.
            auto own =
                std::find_if(groups.begin(), groups.end(), [&](auto& each) { return body && each.body == body; });
            if (own == groups.end()) groups.push_back({nullptr, {taken}});
            else own->colliders.push_back(taken);
        }
        return groups;
    }

    /// Brings the simulation's objects in line with the tree, and tells whether any came or went.
    bool takeSolids() {
        auto before = std::exchange(solids, {});
        std::vector<Group> fresh;
        for (Group& group : groupsNow()) {
            // Solids already taken over leave null behind in `before`, hence the first test.
            auto same = std::find_if(before.begin(), before.end(), [&](auto& solid) {
                return solid && solid->body == group.body && solid->object->isStaticObject() == !group.body &&
                       solid->colliders == group.colliders;
            });
            if (same == before.end()) fresh.push_back(std::move(group));
            else solids.push_back(std::move(*same));
        }
        // `before` still counts its emptied places: with 5 before and 4 kept, one has gone.
        bool differs = !fresh.empty() || solids.size() != before.size();
        // The old solids must leave before the new ones come, or a remade body would meet its
        // former self. Its motion survives, as velocity and spin live in `Body`.
        before.clear();
        for (Group& group : fresh)
            solids.push_back(std::make_unique<Solid>(simulation, group.body, std::move(group.colliders)));
        return differs;
    }

    static bool holds(const std::vector<Touch>& list, const Touch& touch) {
        Collider *a = touch.first, *b = touch.second;
        return std::any_of(list.begin(), list.end(), [&](const Touch& other) {
            return (other.first == a && other.second == b) || (other.first == b && other.second == a);
        });
    }

    std::vector<Touch> touchesNow() {
        constexpr float gap = 0.005f;  // metres that still count as a touch
        std::vector<Touch> all;
        for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
            const btPersistentManifold& pair = *dispatcher.getManifoldByIndexInternal(i);
            for (int k = 0; k < pair.getNumContacts(); ++k) {
                const btManifoldPoint& point = pair.getContactPoint(k);
                Touch touch{solidOf(pair.getBody0()).colliderAt(point.m_index0),
                            solidOf(pair.getBody1()).colliderAt(point.m_index1)};
                // Bullet keeps contact points while things are merely near. The distance is
                // negative when they overlap: 0.003 counts, 0.02 only if an impulse was passed.
                bool touching = point.getDistance() < gap || point.getAppliedImpulse() > 0;
                if (touching && !holds(all, touch)) all.push_back(touch);
            }
        }
        return all;
    }

    // Compares the pairs of this step with those of the last. Handlers must not call `step`, which
    // would replace `touches` during the loop.
    void reportTouches() {
        auto raise = [](Event<Ref<Collider>> Collider::* event, const Touch& touch) {
            if (touch.first) (*touch.first.*event)(touch.second);
            if (touch.second) (*touch.second.*event)(touch.first);
        };
        const auto before = std::exchange(touches, touchesNow());
        for (const Touch& touch : before)
            if (!holds(touches, touch)) raise(&Collider::onPart, touch);
        for (const Touch& touch : touches)
            if (!holds(before, touch)) raise(&Collider::onTouch, touch);
    }

    /// Bullet's standard pools take 4 MB.
    static btDefaultCollisionConstructionInfo smallPools() {
        btDefaultCollisionConstructionInfo pools;
        pools.m_defaultMaxPersistentManifoldPoolSize = pools.m_defaultMaxCollisionAlgorithmPoolSize = 256;
        return pools;
    }

    // The order of these members matters: each part of Bullet is built from those above it, and
    // `solids` goes before `simulation`, from which its objects remove themselves.
    PairFilter filter;
    btDefaultCollisionConfiguration configuration{smallPools()};
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld simulation{&dispatcher, &broadphase, &solver, &configuration};
    std::vector<std::unique_ptr<Solid>> solids;
    std::vector<Touch> touches;
};

}

std::shared_ptr<Physics> Physics::create() { return std::make_shared<BulletPhysics>(); }
