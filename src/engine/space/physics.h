#pragma once
#include "engine/space/body.h"
#include <utility>

/// The simulation behind `Body`. In each step it reads bodies and colliders as they are, and writes the poses back.
class Physics {
public:
    static std::shared_ptr<Physics> create();
    virtual ~Physics() = default;
    virtual void step(float seconds) = 0;

protected:
    static vec3 takeForce(Body& body) { return std::exchange(body.force, {}); }
};
