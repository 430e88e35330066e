#pragma once
#include "engine/core/node.h"
#include <optional>

/// Turns its node towards a pitch and a yaw, softly, in the late step. A camera that hangs below circles the node.
class Orbit : public Component {
public:
    SETTING(float, pitch);  ///< degrees; where it is going, not where it is
    SETTING(float, yaw);    ///< the same; counts whole turns
    SETTING(vec2, pitchRange, vec2(-90, 90));
    SETTING(vec2, yawRange, vec2(-1e9f, 1e9f));
    SETTING(vec2, sensitivity, vec2(0.25f));  ///< degrees of yaw and of pitch for a canvas unit
    SETTING(float, damping, 12);              ///< the higher, the sooner it is there; 0: at once

    void rotate(vec2 delta);  ///< the way of a finger, y upwards
    void takeAngles();        ///< pitch and yaw become those that the node has
    void snap();              ///< is there at once
    bool resting() const { return reached == vec2(pitch, yaw); }

    void onLateFrame() override;

private:
    void keepInRange();
    void turnNode();
    std::optional<vec2> reached;  ///< none before the first step, which goes all the way
};
