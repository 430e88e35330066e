/*
 * Turns physics results into events: a ray finds the tappable object under a screen point, and
 * collider contacts reach one pair of events.
 */
#include "framework/widgets/relays.h"
#include "engine/space/camera.h"

COMPONENT(GameTappedHandler);
COMPONENT(ComCollisionEvent);
COMPONENT(GameAnimatorEvents);
COMPONENT(GameSceneHolder);

Ref<GameTappedHandler> GameTappedHandler::at(vec2 screenPosition) {
    constexpr float reach = 500;  // metres
    auto camera = Camera::main();
    auto hit = camera ? castRay(camera->rayThrough(screenPosition), reach, onlyLayer(0)) : std::nullopt;
    // The nearest hit decides: a collider without a handler hides a tappable one behind it.
    return hit ? hit->collider->node().find<GameTappedHandler>() : nullptr;
}

void ComCollisionEvent::onCreate() {
    for (auto& collider : node().findAll<Collider>()) {
        // The search also reaches objects below, whose contacts are not passed on.
        if (&collider->node() != &node()) continue;
        collider->onTouch.add(this, [this](Ref<Collider> other) { OnCollisionEnterAc(other); });
        collider->onPart.add(this, [this](Ref<Collider> other) { OnCollisionExitAc(other); });
    }
}
