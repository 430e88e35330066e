/*
 * Gathers what a camera shows into a Sight and draws that in passes. gather chooses the place and
 * its light, has addThing bring each component's mover up to date, and sorts the result;
 * Sight::draw walks that list. Movers and baked places are kept between calls, so that an extent
 * is worked out again only after a change. A Sight merely points to them, so it must not be used
 * once the Scenery is gone.
 */
#include "engine/draw/scenery.h"
#include "engine/core/log.h"
#include <algorithm>

using MakeMover = std::unique_ptr<Mover> (*)(Visible&);

// DRAWN_BY fills the list while the program's globals are still being set up, in no fixed order
// among source files. Inside a function it exists from the first use on.
static std::vector<MakeMover>& makers() {
    static std::vector<MakeMover> all;
    return all;
}

bool enterMover(MakeMover make) {
    makers().push_back(make);
    return true;
}

static std::unique_ptr<Mover> moverFor(Visible& visible) {
    // A maker takes subclasses too, so where several fit, the one entered first wins.
    for (MakeMover make : makers())
        if (auto mover = make(visible)) return mover;
    return nullptr;
}

Shot Sight::shot(const Target& target) const {
    // The cast keeps the fraction: 1920 by 1080 gives 1.78, not 1.
    return {*light, view, view.matrix(float(target.width) / target.height)};
}

void Sight::draw(Pass pass, const Shot& shot, const Wanted& wanted) const {
    for (size_t i = 0; i < things.size(); ++i) {
        // The list runs from far to near. Solids go through it backwards, so that near ones hide
        // the rest early; the other passes need far first for blending.
        const Thing& thing = things[pass == Pass::solid ? things.size() - 1 - i : i];  // what is hidden costs little
        const Mover& mover = *thing.mover;
        const Mover::Extent& extent = thing.extent;
        bool has = pass == Pass::clear ? !extent.clear.empty() : pass == Pass::onTop ? extent.onTop : extent.solid;
        if (!has || (wanted && !wanted(thing, pass))) continue;
        if (!shot.sees(pass == Pass::clear ? extent.clear : extent.all, mover.place)) continue;
        shot.beginSolid(mover.place);
        switch (pass) {
        case Pass::solid: mover.draw(shot); break;
        case Pass::shadow: mover.drawShadow(shot); break;
        case Pass::clear: mover.drawClear(shot); break;
        // The next beginSolid turns the depth test on again.
        case Pass::onTop: glDisable(GL_DEPTH_TEST); mover.drawOnTop(shot);
        }
    }
}

void Sight::drawThings(const Shot& shot, const Wanted& wanted) const {
    for (Pass pass : {Pass::solid, Pass::shadow, Pass::clear, Pass::onTop}) draw(pass, shot, wanted);
}

Sight Scenery::gather(const Camera& camera, const Studio* studio) {
    Sight sight{camera.now(), studio ? vec4(0) : vec4(camera.background)};
    BakedPlace* place = placeIn(studio);
    // Made when first needed and then kept, since the sight points to it.
    if (!place && !softLight) softLight = Lighting::softStudio();
    sight.place = place;
    sight.light = place ? &place->light : &*softLight;
    sight.placeChanged = place && place->update();

    for (Visible* visible : Visible::all()) {
        // Without a studio, this leaves just the things that stand in none.
        if (!visible->enabled || !visible->active() || Studio::around(visible->node()) != studio) continue;
        auto* surface = dynamic_cast<Surface*>(visible);
        if (place && surface && place->keeps(*surface)) continue;
        guarded("drawing", [&] { addThing(sight, *visible, camera); });
    }
    auto depth = [ahead = sight.view.turn * vec3(0, 0, 1)](const Sight::Thing& thing) {
        return glm::dot(ahead, vec3(thing.mover->place * vec4(thing.extent.all.middle(), 1)));
    };
    // With drawOrder 0 at 5 m and 9 m, and 1 at 20 m, the order is 9, 5, 20. Stable, so that
    // things at equal depth do not swap places from one picture to the next.
    std::stable_sort(sight.things.begin(), sight.things.end(), [&](auto& a, auto& b) {
        return a.drawOrder != b.drawOrder ? a.drawOrder < b.drawOrder : depth(a) > depth(b);
    });
    return sight;
}

BakedPlace* Scenery::placeIn(const Studio* studio) {
    Place* newest = nullptr;
    // No break: the last one that fits wins.
    for (Place* place : Place::all())
        if (place->enabled && place->active() && Studio::around(place->node()) == studio) newest = place;
    if (!newest) return nullptr;
    for (auto& baked : places)
        if (baked->place == newest) return baked.get();
    return places.emplace_back(std::make_unique<BakedPlace>(*newest)).get();
}

void Scenery::addThing(Sight& sight, Visible& visible, const Camera& camera) {
    // By serial and not by address, which a later component could take over. A component without a
    // maker keeps its entry with a null mover, so the makers are not asked again.
    auto [entry, fresh] = drawn.try_emplace(visible.serial, Drawn{&visible});
    Drawn& known = entry->second;
    if (fresh) known.mover = moverFor(visible);
    if (!known.mover) return;
    Mover& mover = *known.mover;
    // The node's matrix goes in before update, which may replace it as ParticleMover does; moved
    // is therefore judged by what update leaves.
    mat4 before = std::exchange(mover.place, worldMatrix(&visible.node()));
    mover.update();
    // The exchange comes first, so that the flag is cleared even when the thing has moved as well.
    bool moved = mover.place != before, changed = std::exchange(mover.changed, false) || moved;
    Bounds touched = std::exchange(mover.touched, {});
    if (changed || !touched.empty()) known.extent = mover.extent();
    if (known.extent.all.empty()) return;
    // What hangs below the camera itself is left out of the floor.
    bool reflected = mover.reflected() && visible.node().findAbove<Camera>() != &camera;
    sight.things.push_back(
        {&mover, visible.serial, known.extent, moved, changed, touched, reflected, visible.drawOrder});
}

// Sights gathered earlier may still point to what is erased here, so they must not be drawn
// afterwards.
void Scenery::releaseGone() {
    std::erase_if(drawn, [](auto& entry) { return !entry.second.visible; });
    std::erase_if(places, [](auto& baked) { return !baked->place; });
}
