/*
 * Keeps a tag above its car and fades it by distance and overlap. `follow` sets the car and the
 * placing; each late frame then compares this tag's screen place with those of its siblings.
 */
#include "racing/screens/racer_tag.h"
#include "engine/space/space.h"

COMPONENT(RacerTag);

void RacerTag::follow(Node* car, const Rundo::Statistics& racer) {
    target = car;
    if (NameText) NameText->text = racer.racerDetails.racerName;
    Widget::of(node())->follows = [this] { return ui::placeAt(onScreen()); };
}

// Without a camera or a car the depth is 0, which `onLateFrame` takes as too near, so the tag is
// hidden.
vec3 RacerTag::onScreen() const {
    constexpr vec3 aboveRoof{0, 1.75f, 0};
    auto camera = Camera::main();
    return camera && target ? camera->toScreen(target->position + aboveRoof) : vec3(0);
}

bool RacerTag::isCovered() const {
    constexpr vec2 room{130, 40};
    vec3 own = onScreen();
    return std::ranges::any_of(node().parent()->childList(), [&](const Node* tag) {
        vec3 other = tag->find<RacerTag>()->onScreen();
        // The tag itself is among the children, but is not nearer than itself and so never counts.
        return other.z > seenBetween.x && other.z < own.z && all(lessThan(abs(vec2(other - own)), room));
    });
}

void RacerTag::onLateFrame() {
    float away = onScreen().z, &alpha = Widget::of(node())->alpha;
    bool seen = away > seenBetween.x && away < seenBetween.y && !isCovered();
    // Alpha moves by six times the frame time in either direction, but nearer than 1 it drops to 0
    // at once.
    alpha = away < 1 ? 0 : flat::share(alpha + (seen ? 6 : -6) * world().clocks.frame);
}
