/*
 * Draws ring, stars, confetti and veil directly from their settings and `extent`, keeping no state
 * between frames. Even the falling papers are worked out anew each time from the game clock.
 */
#include "engine/ui/widgets/shapes.h"
#include "engine/core/world.h"
#include <cmath>
#include <glm/trigonometric.hpp>

COMPONENT(Ring);
COMPONENT(Stars);
COMPONENT(Confetti);
COMPONENT(Veil);

namespace {
constexpr float trackRim = 8;     // of a ring, on both sides
constexpr float starStep = 1.3f;  // in sizes of a star
}

void Ring::paint(Canvas& canvas, const Ground&) {
    // The track is wider than the ring by the rim on both sides and just reaches the widget's
    // edge: with extent 200 and thick 20 the radius is 82, and half the track's 36 brings it to
    // 100.
    float radius = (extent.x - thick) / 2 - trackRim;
    canvas.ring(extent / 2.f, radius, thick + 2 * trackRim, 1, styles::colour(track));
    canvas.ring(extent / 2.f, radius, thick, left ? -fill : fill, styles::colour(colour));
}

// The last star has no step after it: 5 stars of size 40 need 40 * (1.3 * 4 + 1) = 248.
float Stars::contentWidth() { return size * (starStep * (of - 1) + 1); }

void Stars::paint(Canvas& canvas, const Ground& ground) {
    char32_t sign = styles::icon("star");
    Glyph glyph = fonts::shape({&sign, 1}, Font::Icons)[0];
    vec2 first((extent.x - contentWidth()) / 2, extent.y / 2 + 0.375f * size);
    for (int i = 0; i < of; ++i) {
        Colour colour = styles::colour(i < lit ? "star" : ground.outlined ? "star.dark" : "star.light");
        Letter star{sign, glyph, size, first + vec2(size * starStep * i, 0)};
        canvas.write({&star, 1}, {colour, colour});
    }
}

void Confetti::paint(Canvas& canvas, const Ground&) {
    static const char* const colours[] = {"red", "green", "blue", "purple", "section", "white"};
    const Canvas::Pose own = canvas.pose;
    float seconds = float(world().clocks.game);
    Random random(7);  // the same papers in every frame
    for (int i = 0; i < count; ++i) {
        vec2 share{random.share(), random.share()};
        // fmod brings a paper that has left the bottom back to the top. Each paper must draw the
        // same number of random values in the same order, or the following ones would jump.
        share.y = std::fmod(share.y + random.between(0.04f, 0.09f) * seconds, 1.f);
        canvas.pose = own.turned(share * extent, random.between(0.f, 360.f) + 60 * seconds);
        float length = random.between(10.f, 24.f);
        canvas.box({{-length / 2, -6}, {length, 12}, 4}, styles::colour(colours[i % std::size(colours)]));
    }
}

void Veil::paint(Canvas& canvas, const Ground&) {
    // `centre` counts from the middle with y up, while the canvas has y down.
    canvas.veil(extent, styles::colour(colour), extent / 2.f + vec2(centre.x, -centre.y), radius, softness);
}
