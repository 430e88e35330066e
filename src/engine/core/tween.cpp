/*
 * Moves values over time and makes delayed calls. Helpers such as moveTo wrap a field of a node in
 * an apply function and hand it to Tweens::start, which keeps a shared State in its list; the
 * returned Tween is a handle on that State, and its chained calls adjust it. Once a frame run()
 * steps the States in the order of their start, drops the ended ones and then makes the delayed
 * calls that are due. Field references stay usable because step() checks the owner before it
 * applies anything.
 */
#include "engine/core/tween.h"
#include "engine/core/curve.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include <algorithm>
#include <cmath>
#include <optional>

// The start is read from the game clock at creation. It is a time on whichever clock is chosen, so
// the two must change together, as in realTime().
struct Tween::State : Ending {
    static constexpr double endless = HUGE_VAL;
    Ref<Living> owner;
    Ref<Node> node;  ///< whose cancelling ends it
    const double* clock = &world().clocks.game;
    double start = *clock;
    float length = 0;
    double runs = 1;
    bool backAndForth = false;
    Ease ease = Ease::linear;
    std::function<void(float)> apply;
    std::function<void()> done;

    void end() {
        if (!ended) world().routines.release(*this);
    }
    void step();
};

// Works out the share from the time passed, not from the previous step. With length 2, at 2.5 s
// the position is 1.25 runs: a plain repeat gives 0.25, there and back gives 0.75.
void Tween::State::step() {
    if (!owner) return end();
    if (*clock + Clocks::slack < start) return;
    double passed = std::max(*clock - start, 0.0);
    bool last = length <= 0 || passed + Clocks::slack >= runs * length;
    // The share to finish on: an even number of runs there and back ends where it began, the
    // others at the target.
    double share = backAndForth && std::fmod(runs, 2) == 0 ? 0 : 1;
    if (!last) share = backAndForth ? std::abs(std::remainder(passed / length, 2)) : std::fmod(passed / length, 1);
    // A failed apply ends the tween without calling done.
    if (!guarded("tween", [&] { apply(eased(ease, float(share))); })) return end();
    // The apply function may itself have cancelled the tween, and then done must not be called.
    if (!last || ended) return;
    // Ended before done is called, so that done already finds running() false.
    end();
    if (done) guarded("end of a tween", done);
}

Tween Tween::delay(float seconds) {
    state->start += seconds;
    if (state->length <= 0 && seconds > 0) state->apply(0);  // it has jumped to its end already, too early
    return *this;
}

Tween Tween::then(std::function<void()> done) {
    state->done = std::move(done);
    return *this;
}

Tween Tween::repeat(bool backAndForth) {
    state->runs = State::endless;
    state->backAndForth = backAndForth;
    return *this;
}

// The length is that of one run: three runs of 2 s take 6 s.
Tween Tween::times(int runs, bool backAndForth) {
    state->runs = runs;
    state->backAndForth = backAndForth;
    return *this;
}

Tween Tween::realTime() {
    // Shifts the start by the gap between the clocks, so that a delay survives in either order of
    // calls. With game at 10, real at 14 and a start of 12, the new start is 16, still 2 s ahead.
    // It must come before the clock is switched.
    state->start += world().clocks.real - *state->clock;
    state->clock = &world().clocks.real;
    return *this;
}

// The owner is asked too, since a tween whose owner has gone is marked as ended only at its next
// step.
bool Tween::running() const { return state && !state->ended && state->owner; }

void Tween::cancel() {
    if (state) state->end();
}

std::shared_ptr<Ending> Tween::ending() const { return state ? state : Ending::past(); }

namespace {
// A share of 1 returns the target itself, because the sum can round: from 1e8 to 1 in floats it
// would give 0.
template<class Value> Value between(Value from, Value to, float share) {
    return share == 1 ? to : from + (to - from) * share;
}

/// An empty `Ref` that was handed over as a pointer is a fault of the caller, not a crash.
Node& existing(Node* node) { return *Ref<Node>(node); }

// The starting value is read at the first call, not here, so a delayed tween sets out from what
// the field holds when the delay is over.
template<class Value> Tween tweenField(Node* node, Value& field, Value to, float seconds, Ease ease) {
    return world().tweens.start(node, seconds, ease, [&field, to, from = std::optional<Value>()](float share) mutable {
        if (!from) from = field;
        field = between(*from, to, share);
    });
}

// Brings each angle into 0 up to but excluding 360. The second step is needed because mod of a
// tiny negative angle such as -0.000001 rounds to 360 itself.
vec3 wrapped(vec3 degrees) {
    vec3 within = glm::mod(degrees, 360.0f);
    return glm::mix(within, vec3(0), glm::greaterThanEqual(within, vec3(360)));
}
}

Tween tween(Living* owner, float from, float to, float seconds, Ease ease, std::function<void(float)> apply) {
    return world().tweens.start(owner, seconds, ease,
                                [=, apply = std::move(apply)](float share) { apply(between(from, to, share)); });
}

Tween moveTo(Node* node, vec3 position, float seconds, Ease ease) {
    return tweenField(node, existing(node).position, position, seconds, ease);
}
Tween moveXTo(Node* node, float x, float seconds, Ease ease) {
    return tweenField(node, existing(node).position.x, x, seconds, ease);
}
Tween moveYTo(Node* node, float y, float seconds, Ease ease) {
    return tweenField(node, existing(node).position.y, y, seconds, ease);
}
Tween moveZTo(Node* node, float z, float seconds, Ease ease) {
    return tweenField(node, existing(node).position.z, z, seconds, ease);
}
Tween scaleTo(Node* node, vec3 scale, float seconds, Ease ease) {
    return tweenField(node, existing(node).scale, scale, seconds, ease);
}
Tween scaleTo(Node* node, float scale, float seconds, Ease ease) { return scaleTo(node, vec3(scale), seconds, ease); }

Tween turnTo(Node* node, vec3 angles, float seconds, Ease ease) {
    vec3& field = existing(node).angles;
    auto turn = [&field, angles, from = std::optional<vec3>()](float share) mutable {
        if (!from) from = field;
        vec3 way = angles - *from;
        // Leaves at most half a turn on each axis: from 350 to 10 the difference of -340 becomes
        // 20, and halfway the angle is 360, stored as 0.
        for (int axis = 0; axis < 3; ++axis) way[axis] = std::remainder(way[axis], 360.0f);
        field = wrapped(share == 1 ? angles : *from + way * share);
    };
    return world().tweens.start(node, seconds, ease, turn);
}

Tween moveAlong(Node* node, const std::vector<vec3>& points, float seconds, Ease ease) {
    vec3& field = existing(node).position;
    return world().tweens.start(node, seconds, ease,
                                [&field, way = Spline(points)](float share) { field = way.at(share); });
}

// Applies nothing; it serves through then() and ending().
Tween tweenDelay(Living* owner, float seconds) {
    return world().tweens.start(owner, seconds, Ease::linear, [](float) {});
}

void cancelTweens(Node* node) {
    world().tweens.cancelAll([node](const Node& each) { return &each == node; });
}

void cancelTweensBelow(Node* node) {
    world().tweens.cancelAll([node](const Node& each) { return each.isWithin(node); });
}

Tween Tweens::start(Living* owner, float seconds, Ease ease, std::function<void(float)> apply) {
    auto state = std::make_shared<Tween::State>();
    auto* component = dynamic_cast<Component*>(owner);
    state->owner = owner;
    // A component's tween is filed under its node, so cancelling the tweens of the node reaches
    // it. For an owner that is neither, this stays null and cancelAll passes over it.
    state->node = component ? &component->node() : dynamic_cast<Node*>(owner);
    state->length = seconds;
    state->ease = ease;
    state->apply = std::move(apply);
    // Without a length the target is reached before this returns. The State is listed all the
    // same, so done follows in a later run().
    if (seconds <= 0 && owner) state->apply(eased(ease, 1));
    all.push_back(state);
    Tween handle;
    handle.state = std::move(state);
    return handle;
}

// Only ends the States and leaves them in the list, so it may be called from within a step without
// upsetting the indices in run().
void Tweens::cancelAll(const std::function<bool(const Node&)>& isMeant) {
    for (auto& state : all)
        if (state->node && isMeant(*state->node)) state->end();
}

void Tweens::after(float seconds, Living* owner, std::function<void()> call) {
    // Whether there was an owner is stored apart, since an empty Ref alone could not tell a call
    // without owner from one whose owner has gone.
    delayed.push_back({world().clocks.game + seconds, owner != nullptr, owner, std::move(call)});
}

void Tweens::run() {
    // By index: a step may start further tweens, which get their first step in the next frame.
    for (size_t i = 0, count = all.size(); i < count; ++i)
        if (!all[i]->ended) all[i]->step();
    std::erase_if(all, [](auto& state) { return state->ended; });
    makeDueCalls();
}

// Due calls are moved out of the list before the first is made, because a call may use after() and
// so change the list; what it adds waits for a later frame. Calls go by due time, and those of
// equal time in the order they were added. The owner is checked just before each call.
void Tweens::makeDueCalls() {
    auto waits = [now = world().clocks.game + Clocks::slack](const Delayed& call) { return now < call.due; };
    if (std::ranges::all_of(delayed, waits)) return;
    auto firstDue = std::stable_partition(delayed.begin(), delayed.end(), waits);
    std::vector<Delayed> due(std::make_move_iterator(firstDue), std::make_move_iterator(delayed.end()));
    delayed.erase(firstDue, delayed.end());
    std::ranges::stable_sort(due, {}, &Delayed::due);
    for (auto& call : due)
        if (!call.owned || call.owner) guarded("delayed call", call.call);
}
