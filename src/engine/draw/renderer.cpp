#include "engine/draw/renderer.h"
#include "engine/data/files.h"
#include "engine/ui/widget.h"
#include <malloc.h>

static Renderer* current;

/// A software rasteriser takes and returns tens of megabytes a frame. Unless the program keeps them, the system clears
/// every page anew: six cars took 27 ms instead of 10.
static void keepFreedMemory() {
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
}

Renderer::Renderer(int width, int height) : letters(programFolder() + "/res/fonts/") {
    current = this;
    keepFreedMemory();
    resize(width, height);
    ui::textWidth = [](const std::string& text, Font font, float size) {
        return current->canvas.width(text, font, size);
    };
    ui::sprite = [](const std::string& path) { return current->sprite(path); };
}

void Renderer::resize(int width, int height) {
    width = std::max(width, 1);
    height = std::max(height, 1);
    screen.make(width, height, false);
    space.resize(width, height);
    ui::setScreen({width, height});
}

const Texture* Renderer::sprite(const std::string& path) {
    auto [place, fresh] = sprites.try_emplace(path);
    std::string bytes;
    if (fresh && resources().read(path + ".png", bytes))
        if (auto picture = Picture::fromPng(bytes)) place->second = std::make_unique<Texture>(*picture);
    return place->second.get();
}

bool Renderer::draw(bool settle) {
    Area changed = space.draw(settle);
    canvas.begin({screen.width, screen.height});
    ui::draw(canvas);
    canvas.end();
    return drawer.show(canvas, space.picture(), changed, screen) > 0;
}

void Renderer::present(int windowWidth, int windowHeight) {
    bool sameSize = windowWidth == screen.width && windowHeight == screen.height;
    everywhere();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, screen.width, screen.height, 0, 0, windowWidth, windowHeight, GL_COLOR_BUFFER_BIT,
                      sameSize ? GL_NEAREST : GL_LINEAR);
}

Picture Renderer::capture() {
    draw(true);
    Picture picture{screen.width, screen.height, screen.read()};
    for (auto& pixel : picture.pixels) pixel.a = 255;
    return picture;
}
