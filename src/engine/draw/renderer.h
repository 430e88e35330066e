#pragma once
#include "engine/draw/screen_drawer.h"
#include "engine/draw/space_drawer.h"

/// Turns the world into one picture. Needs an open graphics context.
class Renderer {
public:
    Renderer(int width, int height);
    void resize(int width, int height);

    /// Brings the picture up to date, however many frames have passed. False when it is as it was.
    bool draw() { return draw(false); }
    const Target& picture() const { return screen; }
    const std::vector<Area>& changes() const { return changed; }  ///< of the last `draw`
    bool viewMoved() const { return space.viewMoved(); }          ///< so that the last `draw` had the `movingScale`
    Picture capture();                                            ///< the screen as it is now, with smooth edges

    float movingScale = 1;  ///< of the 3D view while it moves, if the processor draws it; the interface stays sharp

private:
    bool draw(bool settle);

    ScreenDrawer drawer;
    SpaceDrawer space;
    Target screen;
    std::vector<Area> changed;
};
