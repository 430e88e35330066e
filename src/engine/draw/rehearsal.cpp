/*
 * Warms up a studio, one step to a call, in the order of Step. First the light map has to arrive;
 * then the place is made and updated and the things are gathered, and the remaining steps draw
 * them once, kind by kind.
 */
#include "engine/draw/rehearsal.h"

void Rehearsal::step(Scenery& scenery, const Studio& studio, const Target& smooth) {
    switch (next) {
    case Step::lightmap:
        // Leaves next as it is, so that the following call asks again.
        if (!lightmapArrived(studio)) return;
        break;
    case Step::place: scenery.placeIn(&studio); break;
    case Step::surroundings:
        if (BakedPlace* place = scenery.placeIn(&studio)) place->update();
        break;
    case Step::things: scenery.gather(*studio.camera(), &studio); break;
    case Step::over: return;
    default: compileShaders(scenery.gather(*studio.camera(), &studio), smooth);
    }
    next = Step(int(next) + 1);
}

bool Rehearsal::lightmapArrived(const Studio& studio) {
    auto place = studio.node().findBelow<Place>();
    if (!place || !place->file().baked()) return true;
    // Started once and kept, so that later calls only ask how far it is.
    if (!lightmap) lightmap.emplace(place->file().lightmap);
    return lightmap->arrived();
}

/// A software rasteriser compiles a shader only when it first draws with it.
void Rehearsal::compileShaders(const Sight& sight, const Target& smooth) const {
    constexpr int side = 16;
    smooth.bind();
    glViewport(0, 0, side, side);
    // The corner is square, hence the aspect of 1.
    const Shot shot{*sight.light, sight.view, sight.view.matrix(1)};
    if (next == Step::placeShaders) {
        if (sight.place) sight.place->draw(shot);
        return;
    }
    // Without asking shot.sees, so that things out of the camera's view are drawn here too.
    for (const Sight::Thing& thing : sight.things) {
        shot.beginSolid(thing.mover->place);
        if (next == Step::shadowShaders) thing.mover->drawShadow(shot);
        if (next == Step::solidShaders) thing.mover->draw(shot);
        if (next == Step::clearShaders) thing.mover->drawClear(shot);
    }
}
