#include "engine/draw/film.h"

Film::Film(glm::ivec2 pixels) {
    constexpr int samples = 4;
    smooth.make(pixels.x, pixels.y, true, samples);
    resolved.make(pixels.x, pixels.y, false);
    developed.make(pixels.x, pixels.y, false);
}

bool Film::expose(const Sight& sight) {
    bool changed = sight.placeChanged || view != sight.view;
    std::vector<uint64_t> serials{sight.place ? sight.place->serial : 0};
    for (const Sight::Thing& thing : sight.things) {
        serials.push_back(thing.serial);
        changed |= thing.changed || !thing.touched.empty();
    }
    if (!changed && serials == shown) return false;
    view = sight.view;
    shown = std::move(serials);

    const Shot shot = sight.shot(smooth);
    smooth.clear(sight.background);
    if (sight.place) sight.place->draw(shot);
    sight.drawThings(shot);
    copy(smooth, resolved, resolved.all());

    developed.bind();
    Program::shared("screen", "develop").use();
    resolved.colour.bind(0);
    fillTarget();
    return true;
}

Picture Film::read() const {
    Picture picture{developed.width, developed.height, std::vector<glm::u8vec4>(developed.all().size())};
    developed.bind();
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}
