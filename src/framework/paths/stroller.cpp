#include "framework/paths/stroller.h"
#include "engine/space/pose.h"
#include "framework/popups/dialog_manager.h"
#include <algorithm>
#include <cmath>

COMPONENT(Stroller);

namespace {
constexpr const char* strideKey = "stride";
constexpr float standing = 0.5f;                    // of that key
constexpr float stepLength = 0.6f;                  // metres, about
constexpr float bounce = 0.022f;                    // of the height, in mid-step; the soles stay on the ground
constexpr float turnShare = 0.5f;                   // of the rest of a turn, in each pose
constexpr int framesAPose = 6;                      // so small a figure needs no more, and every pose costs a picture
constexpr float shortestRest = 2, longestRest = 7;  // seconds

float yawOf(vec3 way) { return glm::degrees(std::atan2(way.x, way.z)); }
}

void Stroller::onFirstFrame() {
    Figure->setShape(strideKey, standing);
    if (route.size() < 2) return;
    node().position = route[0];
    node().angles.y = yawOf(route[1] - route[0]);
    stroll();
}

bool Stroller::mayWalk() {
    return !ZubDialogManager::hasPopup() && std::ranges::count_if(all(), &Stroller::walks) < mostWalking;
}

Routine Stroller::stroll() {
    Random whim(uint64_t(std::ranges::find(all(), this) - all().begin()) + 1);  // the game's luck stays as it is
    const int last = int(route.size()) - 1;
    for (int leg = 1;; ++leg) {
        while (!mayWalk()) co_await tweenDelay(this, whim.between(1, 8));
        walking = true;
        co_await walkTo(route[size_t(last - std::abs(leg % (2 * last) - last))]);
        walking = false;
        co_await tweenDelay(this, whim.between(shortestRest, longestRest));
    }
}

/// In whole steps, so that the feet are together at both ends.
Routine Stroller::walkTo(vec3 stop) {
    const vec3 start = node().position;
    const float distance = glm::distance(start, stop), steps = std::ceil(distance / stepLength);
    const float yaw = yawOf(stop - start);
    for (float walked = 0; walked < distance;) {
        co_await nextFrame();
        walked = std::min(walked + pace * world().clocks.frame, distance);
        if (world().frameNumber % framesAPose != 0 && walked < distance) continue;
        float share = walked / distance, stride = std::sin(share * steps * glm::pi<float>());
        node().position = glm::mix(start, stop, share);
        node().angles.y += signedAngle(yaw - node().angles.y) * turnShare;
        Figure->node().scale.y = 1 - bounce * stride * stride;
        Figure->setShape(strideKey, standing * (1 + stride));
    }
}
