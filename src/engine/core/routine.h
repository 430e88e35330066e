#pragma once
#include "engine/core/life.h"
#include <coroutine>
#include <functional>
#include <memory>

class Component;
struct RoutineState;

/// Something that ends once, and the routines that wait for it.
struct Ending {
    bool ended = false;
    std::vector<std::shared_ptr<RoutineState>> waiters;
    static std::shared_ptr<Ending> past();  ///< has always been over
};

/// What a routine can wait for. Something already done costs no frame.
struct Wait {
    enum class Kind { frame, frameEnd, gameTime, realTime, condition, ending } kind = Kind::frame;
    double until = 0;
    std::function<bool()> condition = {};
    std::shared_ptr<Ending> ending = {};
    std::shared_ptr<RoutineState> waiter = {};

    bool await_ready() const { return ending ? ending->ended : condition ? condition() : false; }
    void await_suspend(std::coroutine_handle<>);
    void await_resume() const {}
};
inline Wait nextFrame() { return {Wait::Kind::frame}; }
inline Wait endOfFrame() { return {Wait::Kind::frameEnd}; }
Wait seconds(double);  ///< of game time, which a pause stops
Wait realSeconds(double);
template<class Condition> Wait until(Condition condition) { return {Wait::Kind::condition, 0, std::move(condition)}; }
/// Until it is destroyed.
template<class T> Wait gone(Ref<T> thing) {
    return until([thing] { return !thing; });
}

/// Work that runs over several frames and reads from top to bottom. A routine is a member function of a component:
///     Routine GameGarage::OpenDoor() { co_await seconds(1); Door->hide(); }
/// Calling it runs it to its first wait. It dies with its component, or when that is hidden.
/// `co_await OpenDoor()` goes on in the frame in which it ends; a stopped routine counts as ended.
class Routine {
public:
    struct promise_type;
    bool running() const;
    void stop();
    std::shared_ptr<Ending> ending() const;

private:
    std::shared_ptr<RoutineState> state;
};

struct Routine::promise_type {
    explicit promise_type(auto& owner, const auto&...) { begin(owner); }
    void begin(Component& owner);

    struct AtStart {
        bool ownerActive;
        bool await_ready() const { return ownerActive; }
        void await_suspend(std::coroutine_handle<promise_type> frame) const { frame.promise().end(frame); }
        void await_resume() const {}
    };
    struct AtEnd {
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<promise_type> frame) const noexcept { frame.promise().end(frame); }
        void await_resume() const noexcept {}
    };
    Routine get_return_object() {
        Routine routine;
        routine.state = state;
        return routine;
    }
    AtStart initial_suspend();
    AtEnd final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();
    void end(std::coroutine_handle<>) noexcept;

    Wait await_transform(Wait wait) {
        wait.waiter = state;
        return wait;
    }
    template<class Thing> Wait await_transform(const Thing& thing) {
        return {Wait::Kind::ending, 0, {}, thing.ending(), state};
    }

    std::shared_ptr<RoutineState> state;
};

/// False for a lambda too, whose type is not complete within its own body.
template<class Owner> constexpr bool ownsRoutines = [] {
    if constexpr (requires { sizeof(Owner); }) return std::is_base_of_v<Component, Owner>;
    return false;
}();

/// Refuses at compile time what would dangle after the first wait.
template<class Owner, class... Parameters> struct std::coroutine_traits<Routine, Owner, Parameters...> {
    static_assert(ownsRoutines<std::remove_reference_t<Owner>>,
                  "a routine is a member function of a component; a lambda would lose its captures");
    static_assert((!std::is_reference_v<Parameters> && ...), "a routine takes its parameters by value");
    static_assert((!std::is_pointer_v<Parameters> && ...), "a routine takes a Ref, not a pointer");
    using promise_type = Routine::promise_type;
};

/// All running routines, in the order in which they were started.
class Routines {
public:
    enum class Moment { midFrame, frameEnd };
    void run(Moment moment);  ///< goes on with those whose wait is over
    void goOn();              ///< and with those whose routine or tween has just ended
    void stopAll(Component&);
    void stopAll();
    void release(Ending&);  ///< it has ended; its waiters go on in this frame
    size_t count() const;   ///< of those still running

private:
    friend struct Wait;
    friend class Routine;
    friend struct Routine::promise_type;
    void add(const std::shared_ptr<RoutineState>&);
    bool isDue(RoutineState&, Moment);
    void resume(RoutineState&);
    void stop(RoutineState&);
    std::vector<std::shared_ptr<RoutineState>> all, ready;
    std::vector<std::coroutine_handle<>> finished;
    uint64_t pass = 0;
    bool goingOn = false;
};
