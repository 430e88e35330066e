/*
 * Flies a rocket to a random point around its burst and then sets off the stages, which wait out
 * their own delays side by side. A stage either plays its particles or emits them one by one, each
 * with the speed that lets it come to rest on the figure's line. `isBurning` holds until the dusk
 * is gone and no particles play.
 */
#include "events/fireworks/firework.h"
#include "engine/space/pose.h"
#include "framework/sound/sound_manager.h"
#include <algorithm>

COMPONENT(FireworkStage);
COMPONENT(Firework);

Routine FireworkStage::burn() {
    co_await seconds(delay);
    auto sparks = node().find<Particles>();
    if (figure.empty()) sparks->play();
    else drawFigure(*sparks);
}

/// The air stops a spark after its speed divided by the drag.
void FireworkStage::drawFigure(Particles& sparks) {
    for (size_t corner = 0; corner + 1 < figure.size(); ++corner) {
        // Corners 100 apart with a spacing of 14 give int(7.14) = 7 steps; closer ones still get
        // one spark. A segment leaves out its end, which starts the next one, so no spark is
        // doubled there.
        int steps = std::max(1, int(glm::distance(figure[corner], figure[corner + 1]) / spacing));
        for (int step = 0; step < steps; ++step) {
            vec2 goal = mix(figure[corner], figure[corner + 1], float(step) / float(steps));
            float speed = glm::length(goal) * sparks.drag;
            node().angles = anglesOf(turnTowards(vec3(goal, 0), {0, 0, 1}));
            sparks.speed = {speed, speed};
            sparks.emit(1);
        }
    }
}

Routine Firework::launch(vec2 from) {
    constexpr float climbTime = 0.95f;  // to the bang of its sound
    constexpr float duskTime = 0.5f, glowTime = 1.4f;
    burning = true;
    playSound("events/firework");
    fadeTo(Dusk, 1, duskTime, Ease::quadOut);
    Random& luck = world().random;
    Burst->position += vec3(luck.between(-burstArea.x, burstArea.x), luck.between(-burstArea.y, burstArea.y), 0);
    Rocket->position = vec3(from, 0);
    playParticles(Rocket);
    moveXTo(Rocket, Burst->position.x, climbTime, Ease::sineInOut);
    co_await moveYTo(Rocket, Burst->position.y, climbTime, Ease::quadOut);

    stopParticles(Rocket);
    for (auto& stage : Burst->findAll<FireworkStage>()) stage->burn();
    co_await seconds(glowTime);
    co_await fadeTo(Dusk, 0, duskTime, Ease::quadIn);
    // Sparks may outlast the dusk, and the launcher destroys these objects as soon as `burning` is
    // false.
    co_await until([all = node().findAll<Particles>()] {
        return std::ranges::none_of(all, [](auto& sparks) { return sparks->playing(); });
    });
    burning = false;
}
