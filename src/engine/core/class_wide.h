#pragma once
#include <cstdint>
#include <utility>

namespace detail {
inline uint64_t worldsMade = 0;
}

/// A class-wide variable that starts afresh with every world, so that tests do not see each other.
template<class T> class ClassWide {
public:
    ClassWide(T initial = {}) : initial(initial), value(initial) {}
    T& operator*() {
        if (worldNumber != detail::worldsMade) {
            worldNumber = detail::worldsMade;
            value = initial;
        }
        return value;
    }
    T* operator->() { return &**this; }
    operator T&() { return **this; }
    T& operator=(T next) { return **this = std::move(next); }

private:
    T initial, value;
    uint64_t worldNumber = 0;
};
