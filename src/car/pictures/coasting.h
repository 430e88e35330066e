#pragma once
#include "engine/space/orbit.h"

/// Turns an orbit with a finger, lets it run out when that has gone, and then keeps it turning slowly.
class Coasting {
public:
    void drag(Orbit& orbit, vec2 way);
    void step(Orbit& orbit, vec2 idleWay);  ///< in each frame without a finger; ways are those of one frame

private:
    vec2 m_DragDelta{0};
    bool m_DragLerp = false;  ///< it runs out
};
