/*
 * Stretches a flat picture from the nozzle to the landing point, anew at each call, to look like a
 * rushing jet.
 */
#include "operations/body/jet_fan.h"
#include "engine/engine.h"

COMPONENT(JetFan);

void JetFan::span(const Camera& camera, vec3 nozzle, vec3 target) {
    constexpr float secondsToReach = 0.1f, overshoot = 1.22f, shiver = 0.05f;
    // Grows to full length within 0.1 s of being shown.
    reach = std::min(reach + world().clocks.frame / secondsToReach, 1.f);
    const float ahead = camera.toScreen(nozzle).z;
    // The target is brought to the nozzle's depth, so the picture lies parallel to the screen.
    const vec3 landing = camera.toScreen(target), way = camera.toWorld(landing, ahead) - nozzle;
    if (glm::length(way) < 1e-4f) return;
    setWorldPosition(&node(), nozzle);
    setWorldTurn(&node(), turnTowards(forwardOf(&camera.node()), way));

    // Its streaks race because it is turned over and over.
    const auto beat = world().frameNumber;
    // The picture flips every three frames. `ahead / landing.z` allows for perspective: with the
    // nozzle at 2 m and the target at 4 m, half the width looks the same.
    const float side = beat / 3 % 2 ? 1 : -1, swell = 1 + shiver * std::sin(float(beat % 1000) * 1.7f);
    node().scale = reach * vec3(side * swell * width * ahead / landing.z, overshoot * glm::length(way), 1);
}
