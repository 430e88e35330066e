/*
 * Folds each new rectangle into the entry that wastes fewest pixels, or appends it while both
 * limits allow.
 */
#include "engine/draw/area.h"

void Areas::add(Area area) {
    if (area.empty()) return;
    auto waste = [&](Area other) {
        Area both = other;
        both.add(area);
        if (other.overlaps(area)) return std::ptrdiff_t(0);
        return std::ptrdiff_t(both.size() - other.size() - area.size());
    };
    auto nearest = std::ranges::min_element(all, {}, waste);
    if (nearest == all.end() || (all.size() < most && waste(*nearest) > std::ptrdiff_t(price)))
        return all.push_back(area);
    // The grown rectangle may now overlap others, so it is added afresh.
    area.add(*nearest);
    all.erase(nearest);
    add(area);
}
