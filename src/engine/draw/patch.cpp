/*
 * Finds the pixels and depths that a box can cover, from its corners beyond the near plane and the
 * points where its edges cross that plane.
 */
#include "engine/draw/patch.h"

Patch Patch::of(const Bounds& box, const mat4& toScreen, Area screen) {
    constexpr int rim = 2;
    if (box.empty()) return {};
    Bounds shows;
    // A w near 0 gives huge values; 2 is still well off the screen, yet small enough to become
    // whole pixels.
    auto add = [&](vec4 point) { shows.add(glm::clamp(vec3(point) / point.w, -2.f, 2.f)); };
    vec4 corners[8];
    for (int i = 0; i < 8; ++i) corners[i] = toScreen * vec4(box.corner(i), 1);
    for (int i = 0; i < 8; ++i) {
        float ahead = corners[i].z + corners[i].w;
        if (ahead < 0) continue;
        add(corners[i]);
        // Flipping one bit of the number leads along one edge. With ahead 3 and behind -1, the
        // crossing lies 3/4 of the way to the neighbour.
        for (vec4 neighbour : {corners[i ^ 1], corners[i ^ 2], corners[i ^ 4]})
            if (float behind = neighbour.z + neighbour.w; behind < 0)
                add(glm::mix(corners[i], neighbour, ahead / (ahead - behind)));
    }
    if (shows.empty()) return {};
    vec2 half = vec2(screen.x1, screen.y1) / 2.f;
    glm::ivec2 low = (vec2(shows.low) + 1.f) * half, high = (vec2(shows.high) + 1.f) * half;
    return {Area{low.x - rim, low.y - rim, high.x + rim + 1, high.y + rim + 1}.within(screen), shows.low.z,
            shows.high.z};
}
