#include "engine/space/orbit.h"
#include "engine/core/world.h"
#include "engine/space/pose.h"

COMPONENT(Orbit);

void Orbit::rotate(vec2 delta) {
    keepInRange();
    yaw = glm::clamp(yaw + delta.x * sensitivity.x, yawRange.x, yawRange.y);
    pitch = glm::clamp(pitch - delta.y * sensitivity.y, pitchRange.x, pitchRange.y);
}

void Orbit::takeAngles() {
    pitch = signedAngle(node().angles.x);
    yaw = node().angles.y;
    reached = vec2(pitch, yaw);
}

void Orbit::snap() {
    keepInRange();
    reached = vec2(pitch, yaw);
    turnNode();
}

void Orbit::onLateFrame() {
    constexpr float unseen = 0.02f;  // degrees; it must come to rest, or the whole picture is drawn anew for ever
    keepInRange();
    vec2 goal(pitch, yaw);
    if (!reached || damping <= 0 || glm::distance(*reached, goal) < unseen) return snap();
    reached = glm::mix(goal, *reached, std::exp(-damping * world().clocks.frame));
    turnNode();
}

void Orbit::keepInRange() {
    // A pitch that was read from a node's angles says 350 for -10.
    pitch = glm::clamp(pitch > 270 ? signedAngle(pitch) : pitch, pitchRange.x, pitchRange.y);
    yaw = glm::clamp(yaw, yawRange.x, yawRange.y);
}

void Orbit::turnNode() { node().angles = {wrappedAngle(reached->x), wrappedAngle(reached->y), 0}; }
