#include "engine/core/log.h"
#include "engine/core/world.h"
#include <algorithm>
#include <cmath>

struct Tween::State : Ending {
    Ref<Living> owner, hungOn;  // lives as long as the first; cancelled with the second
    double start = 0;
    float length = 0;
    Ease ease = Ease::linear;
    std::function<void(float)> apply;
    std::function<void()> done;
    bool repeats = false, backAndForth = false;
};

static const char* const easeNames[] = {"linear",   "quadIn",     "quadOut", "quadInOut", "cubicIn",
                                        "cubicOut", "cubicInOut", "backIn",  "backOut"};
bool fromText(const std::string& text, Ease& value) {
    for (size_t i = 0; i < std::size(easeNames); ++i)
        if (text == easeNames[i]) {
            value = Ease(i);
            return true;
        }
    return false;
}

float eased(Ease ease, float t) {
    auto cube = [](float x) { return x * x * x; };
    auto back = [](float x) { return x * x * (2.70158f * x - 1.70158f); };
    switch (ease) {
    case Ease::linear: return t;
    case Ease::quadIn: return t * t;
    case Ease::quadOut: return t * (2 - t);
    case Ease::quadInOut: return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
    case Ease::cubicIn: return cube(t);
    case Ease::cubicOut: return 1 - cube(1 - t);
    case Ease::cubicInOut: return t < 0.5f ? 4 * cube(t) : 1 - 4 * cube(1 - t);
    case Ease::backIn: return back(t);
    case Ease::backOut: return 1 - back(1 - t);
    }
    return t;
}

Tween Tween::delay(float seconds) {
    state->start += seconds;
    return *this;
}
Tween Tween::then(std::function<void()> done) {
    state->done = std::move(done);
    return *this;
}
Tween Tween::repeat(bool backAndForth) {
    state->repeats = true;
    state->backAndForth = backAndForth;
    return *this;
}
void Tween::cancel() {
    if (state && !state->ended) world().routines.release(*state);
}
std::shared_ptr<Ending> Tween::ending() const { return state ? std::shared_ptr<Ending>(state) : Ending::past(); }

Tween tween(Living* owner, float from, float to, float seconds, Ease ease, std::function<void(float)> apply) {
    return world().tweens.start(owner, seconds, ease, [=, apply = std::move(apply)](float share) {
        apply(share == 1 ? to : from + (to - from) * share);
    });
}
static Tween vectorTween(Node* node, vec3 Node::* field, vec3 to, float seconds, Ease ease) {
    vec3 from = node->*field;
    return world().tweens.start(node, seconds, ease,
                                [=](float share) { node->*field = share == 1 ? to : from + (to - from) * share; });
}
Tween moveTo(Node* node, vec3 position, float seconds, Ease ease) {
    return vectorTween(node, &Node::position, position, seconds, ease);
}
Tween scaleTo(Node* node, float scale, float seconds, Ease ease) {
    return vectorTween(node, &Node::scale, vec3(scale), seconds, ease);
}
Tween turnTo(Node* node, vec3 angles, float seconds, Ease ease) {
    auto wrapped = [](float degrees) {
        degrees = std::fmod(degrees, 360.0f);
        return degrees < 0 ? degrees + 360 : degrees;
    };
    vec3 from = node->angles, way, end;
    for (int axis = 0; axis < 3; ++axis) {
        way[axis] = std::remainder(angles[axis] - from[axis], 360.0f);
        end[axis] = wrapped(angles[axis]);
    }
    return world().tweens.start(node, seconds, ease, [=](float share) {
        for (int axis = 0; axis < 3; ++axis)
            node->angles[axis] = share == 1 ? end[axis] : wrapped(from[axis] + way[axis] * share);
    });
}
Tween tweenDelay(Living* owner, float seconds) {
    return world().tweens.start(owner, seconds, Ease::linear, [](float) {});
}
void cancelTweens(Node* node) { world().tweens.cancelAll(node); }

Tween Tweens::start(Living* owner, float seconds, Ease ease, std::function<void(float)> apply) {
    Tween tween;
    tween.state = std::make_shared<Tween::State>();
    auto& state = *tween.state;
    state.owner = owner;
    auto* part = dynamic_cast<Component*>(owner);
    state.hungOn = part ? &part->node() : owner;
    state.start = world().clocks.game;
    state.length = seconds;
    state.ease = ease;
    state.apply = std::move(apply);
    if (seconds <= 0) state.apply(1);
    all.push_back(tween.state);
    return tween;
}

void Tweens::cancelAll(Node* node) {
    for (auto& state : std::vector(all))
        if (state->hungOn == node && !state->ended) world().routines.release(*state);
}

void Tweens::after(float seconds, Living* owner, std::function<void()> call) {
    delayed.push_back({world().clocks.game + seconds, order++, owner != nullptr, owner, std::move(call)});
}

void Tweens::run() {
    double now = world().clocks.game + 1e-6;
    for (size_t i = 0, count = all.size(); i < count; ++i) {
        auto state = all[i];
        if (state->ended) continue;
        if (!state->owner) {
            world().routines.release(*state);
            continue;
        }
        if (now < state->start) continue;
        float share = state->length > 0 ? float((now - state->start) / state->length) : 1;
        if (state->repeats) {
            float round = std::fmod(share, state->backAndForth ? 2.0f : 1.0f);
            share = round > 1 ? 2 - round : round;
        }
        bool last = share >= 1 && !state->repeats;
        guarded("tween", [&] { state->apply(last ? 1 : eased(state->ease, share)); });
        if (!last || state->ended) continue;
        world().routines.release(*state);
        if (state->done) guarded("tween end", state->done);
    }
    std::erase_if(all, [](auto& state) { return state->ended; });

    std::vector<Delayed> due;
    for (auto& call : delayed)
        if (now >= call.due) due.push_back(std::move(call));
    std::erase_if(delayed, [&](auto& call) { return now >= call.due; });
    std::sort(due.begin(), due.end(),
              [](auto& a, auto& b) { return a.due != b.due ? a.due < b.due : a.order < b.order; });
    for (auto& call : due)
        if (!call.owned || call.owner) guarded("delayed call", call.call);
}
