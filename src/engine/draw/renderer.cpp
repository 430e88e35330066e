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
    space.film([&](const Sprite& sprite) { return settle || drawer.shows(sprite); });
    Area changed = space.draw(settle);
    return drawer.show(space.picture(), changed, screen) > 0;
}

void Renderer::present(int windowWidth, int windowHeight) {
    everywhere();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    if (windowWidth != screen.width || windowHeight != screen.height) {
        constexpr GLfloat margin[] = {0.02f, 0.06f, 0.12f, 1};
        glClearBufferfv(GL_COLOR, 0, margin);
    }
    int left = (windowWidth - screen.width) / 2, bottom = (windowHeight - screen.height) / 2;
    glBlitFramebuffer(0, 0, screen.width, screen.height, left, bottom, left + screen.width, bottom + screen.height,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Picture Renderer::capture() {
    draw(true);
    Picture picture{screen.width, screen.height, screen.read()};
    for (auto& pixel : picture.pixels) pixel.a = 255;
    return picture;
}
