#pragma once
#include "engine/draw/canvas.h"
#include <map>
#include <memory>

/// Turns the world into one picture. Needs an open graphics context.
class Renderer {
public:
    Renderer(int width, int height);
    void draw();
    Picture capture();  ///< the screen as it is now

private:
    const Texture* sprite(const std::string& path);

    Letters letters;
    Canvas canvas{letters};
    CanvasDrawer drawer;
    Target screen;
    std::map<std::string, std::unique_ptr<Texture>> sprites;
};
