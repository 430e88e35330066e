/*
 * Turns an orbit directly during a drag, then by a shrinking remainder of its speed, and at last
 * by the idle way.
 */
#include "car/pictures/coasting.h"
#include "engine/core/world.h"

void Coasting::drag(Orbit& orbit, vec2 way, vec2 speed) {
    m_DragLerp = true;
    m_DragDelta = speed * float(World::frameLength);
    orbit.rotate(way);
}

void Coasting::step(Orbit& orbit, vec2 idleWay) {
    constexpr float braking = 10;
    if (!m_DragLerp) return orbit.rotate(idleWay);
    // Tested before braking, so the last remainder below 1 still turns the orbit once.
    m_DragLerp = glm::length(m_DragDelta) >= 1;
    m_DragDelta *= 1 - std::clamp(float(world().clocks.frame) * braking, 0.0f, 1.0f);
    orbit.rotate(m_DragDelta);
}
