#pragma once
#include "engine/space/orbit.h"

/// Turns an orbit with a finger, lets it run out when that has gone, and then keeps it turning slowly.
class Coasting {
public:
    void drag(Orbit& orbit, vec2 way, vec2 speed);  ///< with each step of a drag: `delta` and `speed` of its pointer
    void step(Orbit& orbit, vec2 idleWay);          ///< in each frame without a finger; the way is that of one frame
    bool runsOut() const { return m_DragLerp; }

private:
    vec2 m_DragDelta{0};
    bool m_DragLerp = false;
};
