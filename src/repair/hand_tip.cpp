/*
 * Shows a looping hand hint that either presses one spot or drags along a path. Both modes begin
 * in `appear`, which cancels the running tweens and resets alpha, scale and input, so one mode can
 * follow the other directly. The finger's parent carries the place, while pressing scales the
 * finger itself.
 */
#include "repair/hand_tip.h"
#include "engine/ui/key_parts.h"

COMPONENT(ComHandTip);

void ComHandTip::restAt(vec2 place) {
    appear(false);
    Finger->parent()->position = vec3(place, 0);
}

void ComHandTip::restOn(Ref<Node> key, vec2 beside) {
    restAt(ui::placeOf(key) + beside);
    // Has to follow `restAt`, whose `appear` has just switched input off.
    node().findOrAdd<PartOfKey>()->key = key;
    node().find<Widget>()->takesInput = true;
}

void ComHandTip::moveAlong(const std::vector<vec2>& places, float seconds) {
    appear(true);
    std::vector<vec3> way;
    for (vec2 place : places) way.emplace_back(place, 0);
    // The list needs at least one place, as `front` has no answer for an empty one.
    Finger->parent()->position = way.front();
    ::moveAlong(Finger->parent(), way, seconds).repeat();
}

void ComHandTip::Hide() {
    cancelTweensBelow(&node());
    node().hide();
}

void ComHandTip::appear(bool drags) {
    constexpr float pressedScale = 0.86f, pressTime = 0.45f;
    cancelTweensBelow(&node());
    node().show();
    auto all = node().find<Widget>();
    all->alpha = 0;
    all->takesInput = false;
    fadeTo(all, 1, 0.2f);
    Finger->scale = vec3(drags ? pressedScale : 1);
    Ripple->alpha = drags ? 0.8f : 0;
    Ripple->node().scale = vec3(0.5f);
    if (drags) return;
    scaleTo(Finger, pressedScale, pressTime, Ease::sineInOut).repeat(true);
    // Starts 0.45 s late, when the finger is first fully pressed, and spreads for 0.9 s.
    tween(this, 0, 1, 2 * pressTime, Ease::quadOut,
          [this](float share) {
              Ripple->alpha = 1 - share;
              Ripple->node().scale = vec3(0.3f + share);
          })
        .delay(pressTime)
        .repeat();
}
