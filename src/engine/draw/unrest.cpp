#include "engine/draw/unrest.h"
#include "engine/core/world.h"

static constexpr uint64_t framesUntilStill = 30;

/// Around what shows of a box: around its edges, as far as they lie beyond the near plane.
Unrest::Patch Unrest::project(const Bounds& box, const mat4& toScreen, Area screen) {
    constexpr int rim = 2;
    if (box.empty()) return {};
    Bounds shows;
    auto add = [&](vec4 point) { shows.add(glm::clamp(vec3(point) / point.w, -2.f, 2.f)); };
    vec4 corners[8];
    for (int i = 0; i < 8; ++i) corners[i] = toScreen * vec4(box.corner(i), 1);
    for (int i = 0; i < 8; ++i) {
        float ahead = corners[i].z + corners[i].w;
        if (ahead < 0) continue;
        add(corners[i]);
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

Unrest::Changes Unrest::follow(const Sight& sight, const Shot& shot, Area screen, bool allStill) {
    Changes changes;
    before = std::exchange(seen, {});
    for (const Sight::Thing& thing : sight.things)
        followThing(thing, shot.toScreen * thing.mover->place, screen, allStill, changes);
    for (const auto& [serial, gone] : before) {
        changes.shown.add(gone.all.area);
        if (gone.kept) changes.kept.push_back(gone.all.area);
        changes.mirrored |= gone.reflected;
    }
    followClearParts(sight, allStill, changes);
    return changes;
}

void Unrest::followThing(const Sight::Thing& thing, const mat4& toScreen, Area screen, bool allStill,
                         Changes& changes) {
    auto known = before.extract(thing.serial);
    const Seen was = known ? known.mapped() : Seen();
    Seen& now = seen[thing.serial] = was;
    now.all = project(thing.extent.all, toScreen, screen);
    now.clear = project(thing.extent.clear, toScreen, screen);
    now.reflected = thing.reflected;

    const bool changed = thing.changed || !known;
    if (changed) now.stillFrom = world().frameNumber + framesUntilStill;
    if (allStill) now.stillFrom = now.clearStillFrom = 0;
    now.kept = world().frameNumber >= now.stillFrom && !thing.extent.onTop;

    const Area touched = project(thing.touched, toScreen, screen).area;
    changes.shown.add(touched);
    if (was.kept) changes.kept.push_back(changed ? was.all.area : touched);
    if (now.kept && (changed || !was.kept)) changes.kept.push_back(now.all.area);
    if (changed) {
        changes.shown.add(was.all.area);
        changes.shown.add(now.all.area);
    }
    changes.mirrored |= (changed || !thing.touched.empty()) && (was.reflected || now.reflected);
}

/// Clear things are drawn after all solids, in the order of the sight, and leave no depth behind.
void Unrest::followClearParts(const Sight& sight, bool allStill, Changes& changes) {
    std::vector<Patch> restless;  // all that would be drawn over the next clear thing, though it belongs under it
    for (const Sight::Thing& thing : sight.things)
        if (const Seen& now = seen[thing.serial]; !now.kept && thing.extent.solid) restless.push_back(now.all);

    for (const Sight::Thing& thing : sight.things) {
        Seen& now = seen[thing.serial];
        if (now.clear.area.empty()) continue;
        auto behind = [&](Patch other) {
            return other.area.overlaps(now.clear.area) && other.farthest > now.clear.nearest;
        };
        if (!allStill && std::ranges::any_of(restless, behind))
            now.clearStillFrom = world().frameNumber + framesUntilStill;
        bool kept = now.kept && world().frameNumber >= now.clearStillFrom;
        if (std::exchange(now.clearKept, kept) != kept) changes.kept.push_back(now.clear.area);
        if (!kept) restless.push_back({now.clear.area, 0, INFINITY});
    }
}

bool Unrest::keeps(const Sight::Thing& thing, Sight::Pass pass) const {
    const Seen& now = seen.at(thing.serial);
    return pass == Sight::Pass::clear ? now.clearKept : now.kept;
}

Area Unrest::restlessIn(Area area) const {
    Area all;
    for (const auto& [serial, now] : seen) {
        if (!now.kept) all.add(now.all.area.within(area));
        else if (!now.clearKept) all.add(now.clear.area.within(area));
    }
    return all;
}
