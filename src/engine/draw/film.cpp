/*
 * Compares view, serials and change flags with those of the last drawing, and redraws only the
 * area that was filled before or will be now. A large area in motion without a graphics card is
 * drawn roughly, and `rough` remembers that a smooth drawing is still owed.
 */
#include "engine/draw/film.h"
#include "engine/draw/patch.h"

static constexpr size_t mostSmoothPixels = 330'000;  // that fit into a frame without a graphics card

static Area filledBy(const Sight& sight, const Shot& shot, Area whole) {
    if (sight.place) return whole;
    Area all;
    for (const Sight::Thing& thing : sight.things)
        all.add(Patch::of(thing.extent.all, shot.toScreen * thing.mover->place, whole).area);
    return all;
}

Film::Film(glm::ivec2 pixels) {
    picture.make(pixels.x, pixels.y, size_t(pixels.x) * pixels.y > mostSmoothPixels);
    picture.clear(vec4(0));
}

bool Film::expose(const Sight& sight, const Smoother& smoother, bool settle) {
    // After `spoil` the empty `view` counts as a change, and as no movement, so that drawing is
    // smooth.
    bool changed = sight.placeChanged || view != sight.view;
    std::vector<uint64_t> serials{sight.place ? sight.place->serial : 0};
    for (const Sight::Thing& thing : sight.things) {
        serials.push_back(thing.serial);
        changed |= thing.changed || !thing.touched.empty();
    }
    constexpr int callsToRest = 3;
    const bool wasMoving = rests < callsToRest && view;
    rests = changed || serials != shown ? 0 : rests + 1;
    const bool smooths = settle || rests >= callsToRest || !wasMoving || hasGraphicsCard();
    // After a rough drawing at `rests` 0, calls 1 and 2 stop here and call 3 draws smoothly.
    if (rests > 0 && !(rough && smooths)) return false;
    view = sight.view;
    shown = std::move(serials);

    const Shot shot = sight.shot(picture);
    // The old area is included so that what has moved away gets wiped.
    Area area = std::exchange(filled, filledBy(sight, shot, picture.all()));
    area.add(filled);
    auto drawAll = [&](const Shot& part) {
        clearTo(sight.background);
        if (sight.place) sight.place->draw(part);
        sight.drawThings(part);
    };
    rough = !smooths && area.size() > mostSmoothPixels;
    if (rough) drawRoughly(picture, area, shot, drawAll);
    else smoother.draw(picture, area, GL_COLOR_BUFFER_BIT, shot, drawAll);
    return true;
}

Picture Film::read() const {
    Picture plain{picture.width, picture.height, picture.read()};
    // Divides the cover out again: 64 at cover 128 becomes 64 * 255 / 128 = 127.
    for (auto& pixel : plain.pixels)
        if (pixel.a > 0 && pixel.a < 255) pixel = {glm::min(glm::ivec3(pixel) * 255 / int(pixel.a), 255), pixel.a};
    return plain;
}
