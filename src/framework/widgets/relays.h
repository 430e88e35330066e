#pragma once
#include "engine/engine.h"
#include "engine/space/collider.h"

/// Makes an object with a collider tappable. The scene decides what a tap is, and then asks `at`:
///     car->findOrAdd<GameTappedHandler>()->TappedEvent.add(this, &GameYard::showCar);
///     if (auto target = GameTappedHandler::at(pointer.position)) target->ProcessTappedEvent();
class GameTappedHandler : public Component {
public:
    Event<> TappedEvent, PressedEvent;

    void ProcessTappedEvent() { TappedEvent(); }
    void ProcessPressedEvent() { PressedEvent(); }
    /// That of the nearest collider which the main camera sees there; null when this has none.
    static Ref<GameTappedHandler> at(vec2 screenPosition);
};

/// Passes on the collisions of the colliders on its object, with the other one.
class ComCollisionEvent : public Component {
public:
    Event<Ref<Collider>> OnCollisionEnterAc, OnCollisionExitAc;

    void onCreate() override;
};

/// Passes on the marks that an animation of its object reaches.
class GameAnimatorEvents : public Component {
public:
    Event<std::string> OnAnimEventAc;

    void OnAnimEvents(std::string pKey) { OnAnimEventAc(pKey); }
    ACTIONS(OnAnimEvents);
};

/// An anchor that a scene offers to whoever asks.
class GameSceneHolder : public Component {
public:
    static inline Ref<GameSceneHolder> Instance;
    BIND_OPTIONAL(Node, PlatformModel);

    void onFirstFrame() override { Instance = this; }
};
