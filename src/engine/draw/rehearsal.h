#pragma once
#include "engine/draw/coming_texture.h"
#include "engine/draw/scenery.h"

/// Gets a studio ready for its first picture in steps that each fit into a frame. All at once they take five to ten.
class Rehearsal {
public:
    /// `smooth` is a target with several samples; a corner of it is drawn over.
    void step(Scenery& scenery, const Studio& studio, const Target& smooth);
    bool isOver() const { return next == Step::over; }

private:
    enum class Step {
        lightmap,
        place,
        surroundings,
        things,
        placeShaders,
        shadowShaders,
        solidShaders,
        clearShaders,
        over
    };

    bool lightmapArrived(const Studio& studio);
    void compileShaders(const Sight& sight, const Target& smooth) const;

    Step next = Step::lightmap;
    std::optional<ComingTexture> lightmap;
};
