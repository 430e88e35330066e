/*
 * Runs the coroutines of components: a `co_await` parks the coroutine's handle and its Wait in a
 * shared state, and a pass resumes those that are due. Starting a routine registers its state with
 * the world's Routines. Waiters of an Ending are queued when it is released, and `goOn` resumes
 * them. A coroutine that has just ended, or was stopped while running, is queued too and destroyed
 * later, since its code is still on the call stack. Ended states leave the list at the end of a
 * pass.
 */
#include "engine/core/log.h"
#include "engine/core/world.h"
#include <algorithm>

// Shared by the promise, the Routine handles and the list of all routines, so it outlives the
// coroutine frame. Being an Ending, it can itself be waited for.
struct RoutineState : Ending {
    Component* owner = nullptr;
    const ComponentClass* ownerClass = nullptr;
    std::coroutine_handle<> frame;
    Wait wait;
    uint64_t frameNumber = 0, pass = 0;  // when the wait began
    bool onStack = true;                 // running now, perhaps below other calls
    bool stopping = false;               // stopped while running: goes on to its next wait

    const char* ownerName() const { return ownerClass->name.c_str(); }
};

// The deadline is fixed by this call: at clock 12.5, `seconds(2)` is due from 14.5 on.
Wait seconds(double time) { return {Wait::Kind::gameTime, world().clocks.game + time}; }
Wait realSeconds(double time) { return {Wait::Kind::realTime, world().clocks.real + time}; }

void Wait::await_suspend(std::coroutine_handle<> frame) {
    auto& routines = world().routines;
    // Moved out first: the wait stored below would otherwise hold the state that holds it, and
    // neither would be freed.
    auto self = std::move(waiter);
    self->frame = frame;
    self->frameNumber = world().frameNumber;
    self->pass = routines.pass;
    self->onStack = false;
    if (self->stopping) {
        routines.release(*self);
        // This Wait lies inside the frame that is given up, so destroying it is left to `goOn`.
        routines.finished.push_back(frame);
        return;
    }
    if (ending) ending->waiters.push_back(self);
    self->wait = std::move(*this);
}

void Routine::promise_type::begin(Component& owner) {
    state = std::make_shared<RoutineState>();
    state->owner = &owner;
    state->ownerClass = &owner.classInfo();
    world().routines.add(state);
}
// With an inactive owner, AtStart suspends and ends the routine before its body runs.
Routine::promise_type::AtStart Routine::promise_type::initial_suspend() { return {state->owner->active()}; }
void Routine::promise_type::end(std::coroutine_handle<> frame) noexcept {
    state->onStack = false;
    world().routines.release(*state);
    world().routines.finished.push_back(frame);
}
void Routine::promise_type::unhandled_exception() {
    // The exception is still being handled here, so the bare `throw` hands it on to `guarded`.
    guarded(("routine of " + state->ownerClass->name).c_str(), [] { throw; });
}

bool Routine::running() const { return state && !state->ended; }
void Routine::stop() {
    if (state) world().routines.stop(*state);
}
std::shared_ptr<Ending> Routine::ending() const { return state ? std::shared_ptr<Ending>(state) : Ending::past(); }

std::shared_ptr<Ending> Ending::past() {
    static const auto over = std::make_shared<Ending>(Ending{true, {}});
    return over;
}

void Routines::run(Moment moment) {
    ++pass;
    // By index: those that start meanwhile wait for the next pass.
    for (size_t i = 0, count = all.size(); i < count; ++i) {
        RoutineState& state = *all[i];
        if (isDue(state, moment)) resume(state);
        goOn();
    }
    goOn();
    std::erase_if(all, [](auto& state) { return state->ended; });
}

bool Routines::isDue(RoutineState& state, Moment moment) {
    const Wait& wait = state.wait;
    // A wait that began in this pass is not looked at before the next one.
    if (state.ended || state.onStack || state.pass == pass) return false;
    if (moment == Moment::frameEnd) return wait.kind == Wait::Kind::frameEnd;
    bool laterFrame = state.frameNumber < world().frameNumber;
    switch (wait.kind) {
    case Wait::Kind::frame: return laterFrame;
    // Because of the later frame, even `seconds(0)` waits.
    case Wait::Kind::gameTime: return laterFrame && world().clocks.game + Clocks::slack >= wait.until;
    case Wait::Kind::realTime: return laterFrame && world().clocks.real + Clocks::slack >= wait.until;
    case Wait::Kind::condition: {
        bool met = false;
        if (!guarded(state.ownerName(), [&] { met = wait.condition(); })) stop(state);
        // The condition may have stopped its own routine, whose frame is then gone.
        return met && !state.ended;
    }
    default: return false;
    }
}

void Routines::resume(RoutineState& state) {
    state.wait = {};  // lets go of what its condition held
    state.onStack = true;
    state.frame.resume();
}

void Routines::goOn() {
    // A resumed routine may lead back here; the outer loop then takes up what was queued.
    if (goingOn) return;
    goingOn = true;
    while (!ready.empty() || !finished.empty()) {
        // Taken out before the loop, as destructors of a frame's locals may queue more.
        auto frames = std::move(finished);
        finished.clear();
        for (auto frame : frames) frame.destroy();
        if (ready.empty()) continue;
        auto state = ready.front();
        ready.erase(ready.begin());
        if (!state->ended) resume(*state);
    }
    goingOn = false;
}

size_t Routines::count() const {
    return std::count_if(all.begin(), all.end(), [](auto& state) { return !state->ended; });
}

void Routines::add(const std::shared_ptr<RoutineState>& state) {
    state->owner->hasRoutines = true;
    all.push_back(state);
}

void Routines::release(Ending& ending) {
    ending.ended = true;
    for (auto& waiter : ending.waiters)
        if (!waiter->ended) ready.push_back(waiter);
    ending.waiters.clear();
}

void Routines::stop(RoutineState& state) {
    if (state.ended) return;
    if (state.onStack) {
        state.stopping = true;
        return;
    }
    release(state);
    state.wait.ending = {};  // that holds its waiters: the two would keep each other for ever
    state.frame.destroy();
}

void Routines::stopAll(Component& owner) {
    if (!owner.hasRoutines) return;
    // Copies keep the states alive and the loop valid while frames are destroyed.
    std::vector<std::shared_ptr<RoutineState>> owned;
    for (auto& state : all)
        if (state->owner == &owner) owned.push_back(state);
    for (auto& state : owned) stop(*state);
}

void Routines::stopAll() {
    for (auto& state : std::vector(all)) stop(*state);
    goOn();
}
