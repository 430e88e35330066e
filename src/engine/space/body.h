#pragma once
#include "engine/space/collider.h"

/// Falls, bumps and rolls in the frame's physics step, with the colliders on and below its node. To put it somewhere
/// else, move the node.
class Body : public Component, public Listed<Body> {
public:
    SETTING(float, mass, 1);   ///< kilograms
    SETTING(bool, kinematic);  ///< code moves it, and its colliders stand firm against other bodies
    SETTING(float, gravity, 9.81f);
    SETTING(float, drag);             ///< how fast the air slows it, per second
    SETTING(float, spinDrag, 0.05f);  ///< the same for its turning
    SETTING(float, friction, 0.6f);
    SETTING(float, bounce);              ///< share of its speed that it keeps in a bump
    SETTING(vec3, centreOfMass);         ///< in its node's frame
    SETTING(std::vector<int>, ignores);  ///< layers that it passes through
    SETTING(vec3, velocity);             ///< in the world, metres a second
    SETTING(vec3, spin);                 ///< about the world's axes, degrees a second

    /// Forces are newtons in the world, and work for the next physics step only.
    void addForce(vec3 more) { force += more; }
    bool moves() const { return enabled && !kinematic && active(); }

    Body() : Listed(this) {}
    void onCreate() override;

private:
    friend class Physics;
    vec3 force{0};
};
