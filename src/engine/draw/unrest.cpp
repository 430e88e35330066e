/*
 * Sorts the things of a sight into still and restless, and gathers the screen areas that must be
 * drawn anew. Each follow moves the last records to `before`, from which every thing takes back
 * its own; what remains there has gone. The clear parts come last, since they need to know which
 * things are kept, and keeps and restlessIn answer from the records of the latest follow.
 */
#include "engine/draw/unrest.h"
#include "engine/core/world.h"

static constexpr uint64_t framesUntilStill = 30;

Unrest::Changes Unrest::follow(const Sight& sight, const Shot& shot, Area screen, bool allStill) {
    Changes changes;
    before = std::exchange(seen, {});
    const mat4 mirror = sight.place ? sight.place->mirror() : mat4(1);
    for (const Sight::Thing& thing : sight.things) {
        const mat4& place = thing.mover->place;
        followThing(thing, shot.toScreen * place, shot.toScreen * mirror * place, screen, allStill, changes);
    }
    for (const auto& [serial, gone] : before) {
        changes.shown.add(gone.all.area);
        if (gone.kept) changes.kept.push_back(gone.all.area);
        changes.mirrored.add(gone.image);
    }
    followClearParts(sight, allStill, changes);
    return changes;
}

void Unrest::followThing(const Sight::Thing& thing, const mat4& toScreen, const mat4& toMirror, Area screen,
                         bool allStill, Changes& changes) {
    auto known = before.extract(thing.serial);
    const Seen was = known ? known.mapped() : Seen();
    Seen& now = seen[thing.serial] = was;
    now.all = Patch::of(thing.extent.all, toScreen, screen);
    now.clear = Patch::of(thing.extent.clear, toScreen, screen);
    now.image = thing.reflected ? Patch::of(thing.extent.all, toMirror, screen).area : Area();

    const bool changed = thing.changed || !known;
    // A thing that changed in frame 100 is kept from frame 130, if nothing changes until then.
    if (changed) now.stillFrom = world().frameNumber + framesUntilStill;
    if (allStill) now.stillFrom = now.clearStillFrom = 0;
    now.kept = world().frameNumber >= now.stillFrom && !thing.extent.onTop;

    const Area touched = Patch::of(thing.touched, toScreen, screen).area;
    changes.shown.add(touched);
    if (was.kept) changes.kept.push_back(changed ? was.all.area : touched);
    // A still thing enters the kept picture once; after that it is redrawn just where it was
    // touched.
    if (now.kept && (changed || !was.kept)) changes.kept.push_back(now.all.area);
    if (changed) {
        changes.shown.add(was.all.area);
        changes.shown.add(now.all.area);
        changes.mirrored.add(was.image);
        changes.mirrored.add(now.image);
    }
    if (thing.reflected) changes.mirrored.add(Patch::of(thing.touched, toMirror, screen).area);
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
        // Every frame with something restless behind it starts the wait anew.
        if (!allStill && std::ranges::any_of(restless, behind))
            now.clearStillFrom = world().frameNumber + framesUntilStill;
        bool kept = now.kept && world().frameNumber >= now.clearStillFrom;
        // The kept picture changes here as well when a clear part enters or leaves it.
        if (std::exchange(now.clearKept, kept) != kept) changes.kept.push_back(now.clear.area);
        // With no depth to sort them, a restless clear part counts at every distance, and later
        // clear parts that overlap it become restless too.
        if (!kept) restless.push_back({now.clear.area, 0, INFINITY});
    }
}

bool Unrest::keeps(const Sight::Thing& thing, Sight::Pass pass) const {
    // Throws for a thing that the latest follow has not seen.
    const Seen& now = seen.at(thing.serial);
    return pass == Sight::Pass::clear ? now.clearKept : now.kept;
}

Area Unrest::restlessIn(Area area) const {
    Area all;
    for (const auto& [serial, now] : seen) {
        // A restless thing counts whole; a kept one adds at most its clear part.
        if (!now.kept) all.add(now.all.area.within(area));
        else if (!now.clearKept) all.add(now.clear.area.within(area));
    }
    return all;
}
