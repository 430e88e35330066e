#pragma once
#include "engine/draw/screen_drawer.h"
#include "engine/draw/space_drawer.h"

/// Turns the world into one picture. Needs an open graphics context.
class Renderer {
public:
    Renderer(int width, int height);
    void resize(int width, int height);

    /// Brings the picture up to date, however many frames have passed. False when it is as it was: skip the swap.
    bool draw() { return draw(false); }
    void present(int windowWidth, int windowHeight);  ///< into the middle of the window, before the swap
    Picture capture();                                ///< the screen as it is now, with smooth edges

private:
    bool draw(bool settle);

    ScreenDrawer drawer;
    SpaceDrawer space;
    Target screen;
};
