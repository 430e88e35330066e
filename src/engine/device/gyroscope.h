#pragma once
#include "engine/core/class_wide.h"
#include <glm/gtc/quaternion.hpp>

/// How the device is held and moved. A desktop lies still, so the readings stay as they are unless a test sets them.
struct Gyroscope {
    bool enabled = false;
    float updateInterval = 1 / 60.0f;  ///< seconds between two readings
    glm::vec3 gravity{0, 0, -1}, rotationRate{0}, rotationRateUnbiased{0}, userAcceleration{0};
    glm::quat attitude{1, 0, 0, 0};
};

inline Gyroscope& gyroscope() {
    static ClassWide<Gyroscope> only;
    return *only;
}
