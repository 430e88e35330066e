#pragma once
#include "engine/core/ease.h"
#include "engine/core/node.h"
#include "engine/core/routine.h"
#include <glm/common.hpp>

/// A value on its way. Bound to its owner, a node or a component: it ends silently with it, or when the tweens of that
/// node are cancelled. What must outlive scenes takes `&world().root()` as its owner.
class Tween {
public:
    struct State;
    Tween delay(float seconds);
    Tween then(std::function<void()> done);            ///< not called when cancelled
    Tween repeat(bool backAndForth = false);           ///< without end
    Tween times(int runs, bool backAndForth = false);  ///< there and back are two runs
    Tween realTime();                                  ///< goes on while the game is paused
    bool running() const;
    void cancel();
    std::shared_ptr<Ending> ending() const;

private:
    friend class Tweens;
    std::shared_ptr<State> state;
};

/// The free form: `apply` gets the value in every frame from the end of the delay on, at last exactly `to`.
Tween tween(Living* owner, float from, float to, float seconds, Ease ease, std::function<void(float)> apply);

/// The same for vectors, colours and whatever else has a `mix(from, to, share)`.
template<class Value, class Apply>
    requires std::is_class_v<Value> && requires(Value value) { mix(value, value, 0.5f); }
Tween tween(Living* owner, Value from, Value to, float seconds, Ease ease, Apply apply) {
    return tween(owner, 0.0f, 1.0f, seconds, ease,
                 [=](float share) mutable { apply(share == 1 ? to : Value(mix(from, to, share))); });
}

// These start from the pose that the node has when the delay is over. Places are in the parent's space.
Tween moveTo(Node* node, vec3 position, float seconds, Ease ease = Ease::linear);
Tween moveXTo(Node* node, float x, float seconds, Ease ease = Ease::linear);
Tween moveYTo(Node* node, float y, float seconds, Ease ease = Ease::linear);
Tween moveZTo(Node* node, float z, float seconds, Ease ease = Ease::linear);
Tween turnTo(Node* node, vec3 angles, float seconds, Ease ease = Ease::linear);  ///< the short way round
Tween scaleTo(Node* node, float scale, float seconds, Ease ease = Ease::linear);
Tween scaleTo(Node* node, vec3 scale, float seconds, Ease ease = Ease::linear);
/// On a smooth way from the first point through all others.
Tween moveAlong(Node* node, const std::vector<vec3>& points, float seconds, Ease ease = Ease::linear);

Tween tweenDelay(Living* owner, float seconds);  ///< a timer that can be cancelled, also with the owner's tweens
void cancelTweens(Node* node);                   ///< of exactly this node and its components
void cancelTweensBelow(Node* node);              ///< and of everything below it

/// All tweens in the order of their start, and the delayed calls.
class Tweens {
public:
    Tween start(Living* owner, float seconds, Ease, std::function<void(float share)> apply);
    void cancelAll(const std::function<bool(const Node&)>& isMeant);
    void after(float seconds, Living* owner, std::function<void()> call);  ///< without owner: outlives everything
    void run();

private:
    struct Delayed {
        double due;
        bool owned;
        Ref<Living> owner;
        std::function<void()> call;
    };
    void makeDueCalls();
    std::vector<std::shared_ptr<Tween::State>> all;
    std::vector<Delayed> delayed;
};
