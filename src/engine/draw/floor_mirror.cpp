/*
 * Draws the mirrored place, then the things over it, and blurs the result into `soft`. Unhurried,
 * the place has a target of its own and is blurred once more on its way into `sharp`; hurried,
 * place and things share `sharp` and one blur.
 */
#include "engine/draw/floor_mirror.h"

/// Fills the bound picture with a blurred copy.
static void soften(const Target& from, bool hurried) {
    Program& blur = Program::shared("screen", "blur", hurried ? "#define QUICK\n" : "");
    blur.use();
    blur.set("uTexel", 1.f / vec2(from.width, from.height));
    from.colour.bind(0);
    fillTarget();
}

FloorMirror::FloorMirror(glm::ivec2 screen) {
    auto make = [&](Target& target, int timesSmaller, bool withDepth) {
        // The added 1 keeps tiny screens from giving an empty target: 5 / 8 + 1 is 1.
        target.make(screen.x / timesSmaller + 1, screen.y / timesSmaller + 1, withDepth);
    };
    make(room, 8, true);
    make(fine.sharp, 4, true);
    make(fine.soft, 4, false);
    make(quick.sharp, 6, true);
    make(quick.soft, 6, false);
}

void FloorMirror::draw(const Sight& sight, const Shot& shot, bool hurried) {
    const Shot mirrored{shot.light, shot.view, shot.toScreen * sight.place->mirror(), true};
    const Size& size = (lastHurried = hurried) ? quick : fine;
    const Target& behind = hurried ? size.sharp : room;  // each picture that is drawn into has to wait for the last
    behind.clear(sight.background);
    sight.place->drawReflected(mirrored);
    if (!hurried) {
        // This also binds `sharp`, which `soften` then fills.
        size.sharp.clear(sight.background);
        soften(room, hurried);
    }
    for (Sight::Pass pass : {Sight::Pass::solid, Sight::Pass::clear})
        sight.draw(pass, mirrored, [](auto& thing, auto) { return thing.reflected; });
    size.soft.bind();
    soften(size.sharp, hurried);
}
