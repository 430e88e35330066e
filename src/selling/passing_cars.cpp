/*
 * Sends one car after another past the yard, from the start of a lane to the mirrored x. Each
 * round plans the whole way as a Journey, waits until no popup is open and the way is free, then
 * paints a child node and moves it. Planned places and shown positions both come from start and
 * step, and must stay equal for the check to hold.
 */
#include "selling/passing_cars.h"
#include "engine/space/surface.h"
#include "framework/popups/dialog_manager.h"
#include "selling/journey.h"

COMPONENT(PassingCars);

Routine PassingCars::sendCars() {
    constexpr float firstPause = 3;    // seconds: most visits to the yard are short
    Random whim(world().frameNumber);  // the game's luck stays as it is
    auto anyOf = [&](const auto& choices) { return choices[size_t(whim.whole(0, int(choices.size())))]; };
    for (size_t sent = 0;; ++sent) {
        co_await tweenDelay(this, sent == 0 ? firstPause : whim.between(pause.x, pause.y));
        // The lanes take turns; start.x mustn't be 0, or there is no direction to normalise.
        const vec3 start = lanes[sent % lanes.size()], end{-start.x, start.y, start.z};
        const vec3 step = glm::normalize(end - start) * speed * float(World::frameLength);
        const int frames = int(glm::distance(start, end) / glm::length(step));
        Journey journey;
        for (int frame = 0; frame < frames; ++frame) journey.add(start + step * float(frame), step);
        co_await until([&] { return !ZubDialogManager::hasPopup() && journey.isFree(); });

        passing = anyOf(node().childList());
        passing->position = start;
        passing->angles.y = 90 * glm::sign(step.x);
        passing->findNode("Body")->find<Surface>()->colour = anyOf(paints);
        passing->show();
        // frame grows only when advance() says so, and the car stands still in a pause.
        for (int frame = 0; frame < frames; co_await nextFrame())
            if (journey.advance()) passing->position = start + step * float(++frame);
        std::exchange(passing, nullptr)->hide();
    }
}
