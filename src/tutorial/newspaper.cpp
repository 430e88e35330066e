/*
 * Plays the opening newspaper: it grows and spins in, shows a tip, waits for a press on the
 * background, folds up, fades and destroys its own node.
 */
#include "tutorial/newspaper.h"
#include "core/analytics.h"
#include "framework/buttons/button.h"
#include "framework/sound/sound_manager.h"

COMPONENT(Newspaper);

Routine Newspaper::beRead() {
    constexpr float whirlTime = 0.5f, tipTime = 0.1f, foldTime = 0.3f, fadeTime = 0.5f;
    Paper->scale = vec3(0);
    // Not awaited, so that growing and spinning share the same half second.
    scaleTo(Paper, 1, whirlTime);
    playSound("_Sounds/effect_flyout");
    co_await tween(this, 0, -360, whirlTime, Ease::quadOut, [this](float angle) { Paper->angles.z = angle; });
    co_await fadeTo(Tip, 1, tipTime);

    // Shared instead of captured by reference, because the handler stays attached after the wait
    // is over.
    auto pressed = std::make_shared<bool>(false);
    Background->node().find<ZubCommButtonView>()->OnClickAc.add(this, [pressed] { *pressed = true; });
    co_await until([pressed] { return *pressed; });
    Analytics::SendEvent("F_Newspaper_ck");

    fadeTo(Tip, 0, tipTime);
    scaleTo(Paper, 0, foldTime, Ease::backIn);
    // The fold runs unawaited for 0.3 seconds, which leaves 0.2 before the background starts to
    // fade.
    co_await seconds(0.5);
    co_await fadeTo(Background, 0, fadeTime);
    node().destroy();
}
