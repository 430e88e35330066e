#include "engine/draw/renderer.h"
#include "engine/ui/screen.h"
#include <malloc.h>

/// A software rasteriser takes and returns tens of megabytes a frame. Unless the program keeps them, the system clears
/// every page anew: six cars took 27 ms instead of 10.
static void keepFreedMemory() {
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_MMAP_THRESHOLD, 1 << 20);  // but pictures, which come and go with scenes, would leave holes in the heap
    mallopt(M_ARENA_MAX, 1);             // or each thread that loads something keeps a heap of its own
}

Renderer::Renderer(int width, int height) {
    keepFreedMemory();
    resize(width, height);
}

void Renderer::resize(int width, int height) {
    width = std::max(width, 1);
    height = std::max(height, 1);
    screen.make(width, height, false);
    drawer.invalidate();
    space.resize(width, height);
    ui::setScreen({width, height});
}

bool Renderer::draw(bool settle) {
    space.film([&](const Sprite& sprite) { return settle || drawer.shows(sprite); }, settle);
    changed = drawer.show(space.picture(), space.draw(settle, movingScale), screen);
    return !changed.empty();
}

Picture Renderer::capture() {
    draw(true);
    Picture picture{screen.width, screen.height, screen.read()};
    for (auto& pixel : picture.pixels) pixel.a = 255;
    return picture;
}
