/*
 * Runs the physics simulation from a function that the first created body installs in the world.
 */
#include "engine/space/body.h"
#include "engine/core/world.h"
#include "engine/space/physics.h"
#include "engine/space/pose.h"
#include <algorithm>

COMPONENT(Body);

/// There is a simulation only while some body moves.
static void stepPhysics(std::shared_ptr<Physics>& physics) {
    bool needed = std::any_of(Body::all().begin(), Body::all().end(), [](Body* body) { return body->moves(); });
    if (needed && !physics) physics = Physics::create();
    // When the last moving body stops, an existing simulation still gets this step before it is
    // dropped.
    if (physics) physics->step(world().clocks.frame);
    if (!needed) physics = nullptr;
}

void Body::onCreate() {
    if (!world().physics) world().physics = [physics = std::shared_ptr<Physics>()]() mutable { stepPhysics(physics); };
}
