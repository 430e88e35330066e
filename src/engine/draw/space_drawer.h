#pragma once
#include "engine/draw/film.h"
#include "engine/draw/stage.h"

/// Draws all that stands in space: the main camera's view and the pictures of studios.
class SpaceDrawer {
public:
    SpaceDrawer();
    ~SpaceDrawer();
    void resize(int width, int height) { stage.resize(width, height); }

    /// Brings `picture()` up to date and returns the part that changed. With `settle`, nothing is left for later calls.
    Area draw(bool settle);
    const Target& picture() const { return stage.picture; }

private:
    Picture photograph(const Studio& studio);

    Scenery scenery;
    Stage stage;
};
