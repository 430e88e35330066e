#include "engine/draw/scenery.h"
#include "engine/core/log.h"
#include <algorithm>

using MakeMover = std::unique_ptr<Mover> (*)(Visible&);

static std::vector<MakeMover>& makers() {
    static std::vector<MakeMover> all;
    return all;
}

bool enterMover(MakeMover make) {
    makers().push_back(make);
    return true;
}

static std::unique_ptr<Mover> moverFor(Visible& visible) {
    for (MakeMover make : makers())
        if (auto mover = make(visible)) return mover;
    return nullptr;
}

Shot Sight::shot(const Target& target) const {
    return {*light, view, view.matrix(float(target.width) / target.height)};
}

void Sight::drawThings(const Shot& shot, const std::function<bool(const Thing&)>& wanted) const {
    std::vector<const Mover*> seen;
    for (const Thing& thing : things)
        if ((!wanted || wanted(thing)) && thing.bounds.inView(shot.toScreen * thing.mover->place))
            seen.push_back(thing.mover);
    auto pass = [&](void (Mover::*draw)(const Shot&) const, bool onTop = false) {
        for (const Mover* mover : seen) {
            shot.beginSolid(mover->place);
            if (onTop) glDisable(GL_DEPTH_TEST);
            (mover->*draw)(shot);
        }
    };
    if (!shot.mirrored) pass(&Mover::drawShadow);
    pass(&Mover::draw);
    pass(&Mover::drawClear);
    if (!shot.mirrored) pass(&Mover::drawOnTop, true);
}

Sight Scenery::gather(const Camera& camera, const Studio* studio) {
    Sight sight{camera.now(), studio ? vec4(0) : vec4(camera.background)};
    BakedPlace* place = placeIn(studio);
    if (!place && !softLight) softLight = Lighting::softStudio();
    sight.place = place;
    sight.light = place ? &place->light : &*softLight;
    sight.placeChanged = place && place->update();

    for (Visible* visible : Visible::all()) {
        if (!visible->enabled || !visible->active() || Studio::around(visible->node()) != studio) continue;
        auto* surface = dynamic_cast<Surface*>(visible);
        if (place && surface && place->keeps(*surface)) continue;
        guarded("drawing", [&] { addThing(sight, *visible); });
    }
    auto depth = [ahead = sight.view.turn * vec3(0, 0, 1)](const Sight::Thing& thing) {
        return glm::dot(ahead, vec3(thing.mover->place * vec4(thing.bounds.middle(), 1)));
    };
    std::stable_sort(sight.things.begin(), sight.things.end(), [&](auto& a, auto& b) {
        return a.drawOrder != b.drawOrder ? a.drawOrder < b.drawOrder : depth(a) > depth(b);
    });
    return sight;
}

BakedPlace* Scenery::placeIn(const Studio* studio) {
    Place* newest = nullptr;
    for (Place* place : Place::all())
        if (place->enabled && place->active() && Studio::around(place->node()) == studio) newest = place;
    if (!newest) return nullptr;
    for (auto& baked : places)
        if (baked->place == newest) return baked.get();
    return places.emplace_back(std::make_unique<BakedPlace>(*newest)).get();
}

void Scenery::addThing(Sight& sight, Visible& visible) {
    auto [entry, fresh] = drawn.try_emplace(visible.serial, Drawn{&visible});
    Drawn& known = entry->second;
    if (fresh) known.mover = moverFor(visible);
    if (!known.mover) return;
    Mover& mover = *known.mover;
    mat4 before = std::exchange(mover.place, worldMatrix(&visible.node()));
    mover.update();
    bool moved = mover.place != before, changed = std::exchange(mover.changed, false) || moved;
    if (changed) known.bounds = mover.bounds();
    Bounds touched = std::exchange(mover.touched, {});
    if (!known.bounds.empty())
        sight.things.push_back({&mover, visible.serial, known.bounds, moved, changed, touched, visible.drawOrder});
}

void Scenery::releaseGone() {
    std::erase_if(drawn, [](auto& entry) { return !entry.second.visible; });
    std::erase_if(places, [](auto& baked) { return !baked->place; });
}
