#include "racing/screens/racer_tag.h"
#include "engine/space/space.h"

COMPONENT(RacerTag);

void RacerTag::follow(Node* car, const Rundo::Statistics& racer) {
    target = car;
    if (NameText) NameText->text = racer.racerDetails.racerName;
    Widget::of(node())->follows = [this] { return ui::placeAt(onScreen()); };
}

vec3 RacerTag::onScreen() const {
    constexpr vec3 aboveRoof{0, 1.75f, 0};
    auto camera = Camera::main();
    return camera && target ? camera->toScreen(target->position + aboveRoof) : vec3(0);
}

void RacerTag::onLateFrame() {
    float away = onScreen().z;
    Widget::of(node())->alpha = flat::share(away - seenBetween.x) * flat::share((seenBetween.y - away) / 8);
}
