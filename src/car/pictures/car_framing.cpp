/*
 * Sets the lens in each late frame from `reach`, which `frame` lets glide to the size of the car.
 */
#include "car/pictures/car_framing.h"

COMPONENT(CarFraming);

void CarFraming::frame(const GameCarHandler& car, float seconds) {
    const Bounds& box = car.Shape().bounds;
    vec3 corner = glm::max(glm::abs(box.low), glm::abs(box.high));
    cancelTweens(&node());
    // Starts from the reach that the lens really uses, as a smaller one would change nothing.
    tween(this, std::max(reach, leastReach), std::hypot(corner.x, corner.z), seconds, Ease::quadOut,
          [this](float now) { reach = now; });
}

void CarFraming::onLateFrame() {
    constexpr float margin = 1.04f;
    float distance = glm::length(vec2(node().position.x, node().position.z));
    // The sight line that just touches the circle of that reach; the cap keeps `asin` in its range
    // when the camera is close.
    float across = std::tan(std::asin(std::min(std::max(reach, leastReach) / distance, 0.9f))) * margin;
    vec2 screen = ui::screen().size;
    node().find<Camera>()->fov = std::max(leastFov, 2 * glm::degrees(std::atan(across * screen.y / screen.x)));
}
