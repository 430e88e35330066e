#include "engine/draw/renderer.h"
#include "engine/data/files.h"
#include "engine/ui/widget.h"

static Renderer* current;

Renderer::Renderer(int width, int height) : letters(programFolder() + "/res/fonts/") {
    current = this;
    screen.make(width, height, false);
    ui::setScreen({width, height});
    ui::textWidth = [](const std::string& text, Font font, float size) {
        return current->canvas.width(text, font, size);
    };
    ui::sprite = [](const std::string& path) { return current->sprite(path); };
}

const Texture* Renderer::sprite(const std::string& path) {
    auto [place, fresh] = sprites.try_emplace(path);
    std::string bytes;
    if (fresh && resources().read(path + ".png", bytes))
        if (auto picture = Picture::fromPng(bytes)) place->second = std::make_unique<Texture>(*picture);
    return place->second.get();
}

void Renderer::draw() {
    canvas.begin({screen.width, screen.height});
    ui::draw(canvas);
    canvas.end();
    screen.bind();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    drawer.draw(canvas, screen, screen.all());
}

Picture Renderer::capture() {
    draw();
    Picture picture{screen.width, screen.height, screen.read()};
    for (auto& pixel : picture.pixels) pixel.a = 255;
    return picture;
}
