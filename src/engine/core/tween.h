#pragma once
#include "engine/core/node.h"
#include "engine/core/routine.h"

enum class Ease { linear, quadIn, quadOut, quadInOut, cubicIn, cubicOut, cubicInOut, backIn, backOut };
bool fromText(const std::string& text, Ease& value);
float eased(Ease, float share);

/// A value on its way. Bound to its owner, a node or a component: it ends silently with it, or when the tweens
/// of that node are cancelled.
class Tween {
public:
    struct State;
    Tween delay(float seconds);
    Tween then(std::function<void()> done);   ///< not called when cancelled
    Tween repeat(bool backAndForth = false);  ///< without end
    void cancel();
    std::shared_ptr<Ending> ending() const;

private:
    friend class Tweens;
    std::shared_ptr<State> state;
};

/// The free form: `apply` gets the value in every frame from the end of the delay on, at last exactly `to`.
Tween tween(Living* owner, float from, float to, float seconds, Ease ease, std::function<void(float)> apply);
Tween moveTo(Node* node, vec3 position, float seconds, Ease ease = Ease::linear);
Tween turnTo(Node* node, vec3 angles, float seconds, Ease ease = Ease::linear);  ///< the short way round
Tween scaleTo(Node* node, float scale, float seconds, Ease ease = Ease::linear);
Tween tweenDelay(Living* owner, float seconds);  ///< a timer that is cancelled with the owner's tweens
void cancelTweens(Node* node);

class Tweens {
public:
    Tween start(Living* owner, float seconds, Ease, std::function<void(float share)> apply);
    void cancelAll(Node* node);
    void after(float seconds, Living* owner, std::function<void()> call);  ///< without owner: outlives everything
    void run();

private:
    struct Delayed {
        double due;
        uint64_t order;
        bool owned;
        Ref<Living> owner;
        std::function<void()> call;
    };
    std::vector<std::shared_ptr<Tween::State>> all;
    std::vector<Delayed> delayed;
    uint64_t order = 0;
};
