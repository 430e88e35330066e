/*
 * Carries a part under the finger by casting the finger's ray onto a plane through the part. take
 * must come first; each follow then moves the part and notes its last way on the screen, which
 * passed tests.
 */
#include "operations/plane_drag.h"
#include "engine/space/collider.h"

bool PlaneDrag::touches(const Camera& camera, vec2 finger, const Node* part) {
    return std::ranges::any_of(castRayThroughAll(camera.rayThrough(finger)),
                               [part](const Hit& hit) { return hit.collider->node().isWithin(part); });
}

void PlaneDrag::take(Camera* seenBy, Node* part, vec2 finger, std::optional<float> lift, vec3 planeNormal) {
    cancelTweens(part);
    camera = seenBy;
    carried = part;
    normal = planeNormal;
    rail.reset();
    grabbedAt = finger;
    from = to = camera->toScreen(worldPosition(part));
    firstOffset = to - finger;
    lastOffset = lift ? vec2(0, *lift) : firstOffset;
    glided = 0;
}

void PlaneDrag::follow(vec2 finger) {
    constexpr float glideWay = 140;  // canvas units
    // The lower bound is the value so far, so the glide does not run back when the finger returns:
    // 70 units away give 0.5 for good.
    glided = std::clamp(distance(finger, grabbedAt) / glideWay, glided, 1.0f);
    setWorldPosition(carried, spotUnder(finger + glm::mix(firstOffset, lastOffset, glided)));
    from = std::exchange(to, vec2(camera->toScreen(worldPosition(carried))));
}

bool PlaneDrag::passed(vec2 point, float reach) const {
    vec2 way = to - from;
    // Finds the nearest point of the way: from (0, 0) to (100, 0), the point (40, 10) gives a
    // share of 0.4 and a distance of 10.
    float share = way == vec2(0) ? 0 : std::clamp(dot(point - from, way) / dot(way, way), 0.0f, 1.0f);
    return distance(from + share * way, point) < reach;
}

vec3 PlaneDrag::spotUnder(vec2 point) const {
    vec3 now = worldPosition(carried);
    vec3 spot = camera->rayThrough(point).onPlane(now, normal).value_or(now);
    // The rail must have a length of 1, since it enters the projection twice.
    return rail ? now + *rail * dot(spot - now, *rail) : spot;
}
