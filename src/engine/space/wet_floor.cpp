/*
 * Keeps a grid of water and foam that `pour` changes and `dryUp` fades as a whole. Both note the
 * touched part in `changed`, which `takeChange` hands over and empties. The grid is made in
 * `onCreate`, so pouring has to wait for that.
 */
#include "engine/space/wet_floor.h"
#include "engine/core/tween.h"
#include "engine/space/pose.h"

COMPONENT(WetFloor);

void WetFloor::onCreate() {
    cells.resize(size_t(cellCount().x * cellCount().y));
    drawOrder = -1;  // shadows fall on it
}

void WetFloor::pour(vec3 point, float radius, float water, float foam) {
    constexpr float dryBorder = 0.3f;  // the outer share of the ground, over which a puddle ends in a round
    const vec3 own = toLocal(&node(), point);
    const vec2 middle(own.x, own.z);
    const glm::ivec2 first = glm::max(glm::ivec2((middle - radius + size / 2.f) * cellsAMetre), 0);
    const glm::ivec2 last = glm::min(glm::ivec2((middle + radius + size / 2.f) * cellsAMetre), cellCount() - 1);
    for (int z = first.y; z <= last.y; ++z)
        for (int x = first.x; x <= last.x; ++x) {
            const vec2 place = (vec2(x, z) + 0.5f) / cellsAMetre - size / 2.f;
            // 1 in the middle, 0 on the ellipse that fits the ground. A room of 0.15 caps the cell
            // at 0.15 / 0.3 = 0.5.
            const float room = 1 - glm::length(place / (size / 2.f));
            const float share = glm::smoothstep(radius, 0.f, glm::distance(place, middle));
            vec2& cell = cells[size_t(z * cellCount().x + x)];
            cell = glm::clamp(cell + vec2(water, foam) * share, 0.f, glm::clamp(room / dryBorder, 0.f, 1.f));
        }
    if (first.x > last.x || first.y > last.y) return;
    // `last + 1` is the far edge of the last cell, so each side has one cell to spare.
    const vec2 low = vec2(first - 1) / cellsAMetre - size / 2.f, high = vec2(last + 2) / cellsAMetre - size / 2.f;
    for (Bounds* bounds : {&wet, &changed}) bounds->add(Bounds{{low.x, 0, low.y}, {high.x, 0, high.y}});
}

void WetFloor::dryUp(float seconds) {
    tween(this, undried, 0, seconds, Ease::linear, [this](float share) {
        // The share counts for the whole floor, so all that is wet has changed.
        undried = share;
        changed = wet;
    }).then([this] { node().destroy(); });
}
