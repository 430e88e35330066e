#pragma once
#include "engine/core/life.h"
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <tuple>

/// The part of an event that does not depend on what it passes on.
class EventList {
public:
    void clear() { listeners = nullptr; }

protected:
    using Key = std::array<char, 16>;  // tells equal subscriptions: the bytes of the member pointer
    struct Listener {
        Ref<Living> owner;
        Key key;
        std::function<void(void*)> call;
    };
    void append(Listener);
    void removeLatest(Living* owner, const Key&);
    void raise(void* arguments) const;
    template<class Operation> static Key keyOf(Operation operation) {
        static_assert(sizeof operation <= sizeof(Key));
        Key key{};
        std::memcpy(key.data(), &operation, sizeof operation);
        return key;
    }

private:
    std::vector<Listener>& own();
    std::shared_ptr<std::vector<Listener>> listeners;  // copied before a change that a running raise must not see
};

/// An ordered list of listeners, each bound to a living owner and ended by that owner's death.
/// A raise reaches exactly those who listened when it began; a raise without listeners does nothing.
///     ZubEvents::GetNewCarAc.add(this, &GameYard::showNewCar);      ZubEvents::GetNewCarAc(car);
template<class... Args> class Event : public EventList {
public:
    template<class Owner, class Base, class... Taken> void add(Owner* owner, void (Base::*operation)(Taken...)) {
        append({owner, keyOf(operation), [owner, operation](void* pack) {
                    std::apply([&](auto&... args) { (owner->*operation)(args...); },
                               *static_cast<std::tuple<Args&...>*>(pack));
                }});
    }
    template<class Owner, class Call> void add(Owner* owner, Call call) {
        append({owner, {}, [call = std::move(call)](void* pack) mutable {
                    std::apply(call, *static_cast<std::tuple<Args&...>*>(pack));
                }});
    }
    /// Replaces all listeners: for callbacks that have one taker at a time.
    template<class Owner, class Call> void set(Owner* owner, Call call) {
        clear();
        add(owner, call);
    }
    /// Removes the latest equal subscription, if any.
    template<class Owner, class Base, class... Taken> void remove(Owner* owner, void (Base::*operation)(Taken...)) {
        removeLatest(owner, keyOf(operation));
    }
    void operator()(Args... args) const {
        std::tuple<Args&...> pack(args...);
        raise(&pack);
    }
};
