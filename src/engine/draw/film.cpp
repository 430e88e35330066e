#include "engine/draw/film.h"

Film::Film(glm::ivec2 pixels) {
    picture.make(pixels.x, pixels.y, false);
    picture.clear(vec4(0));
}

bool Film::expose(const Sight& sight, const Target& smooth) {
    bool changed = sight.placeChanged || view != sight.view;
    std::vector<uint64_t> serials{sight.place ? sight.place->serial : 0};
    for (const Sight::Thing& thing : sight.things) {
        serials.push_back(thing.serial);
        changed |= thing.changed || !thing.touched.empty();
    }
    if (!changed && serials == shown) return false;
    view = sight.view;
    shown = std::move(serials);

    only(picture.all());
    smooth.clear(sight.background);
    glViewport(0, 0, picture.width, picture.height);
    const Shot shot = sight.shot(picture);
    if (sight.place) sight.place->draw(shot);
    sight.drawThings(shot);
    everywhere();
    copy(smooth, picture, picture.all());
    return true;
}

Picture Film::read() const {
    Picture plain{picture.width, picture.height, picture.read()};
    for (auto& pixel : plain.pixels)
        if (pixel.a > 0 && pixel.a < 255) pixel = {glm::min(glm::ivec3(pixel) * 255 / int(pixel.a), 255), pixel.a};
    return plain;
}
