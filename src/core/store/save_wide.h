#pragma once
#include "engine/core/class_wide.h"

namespace detail {
inline uint64_t gamesReplaced = 0;
}

/// A `ClassWide` that holds something of the saved game. It also starts afresh when the cloud's game takes that one's
/// place.
template<class T> class SaveWide {
public:
    T& operator*() {
        if (std::exchange(game, detail::gamesReplaced) != detail::gamesReplaced) value = T{};
        return *value;
    }
    T* operator->() { return &**this; }
    operator T&() { return **this; }
    T& operator=(T next) { return **this = std::move(next); }

private:
    ClassWide<T> value;
    uint64_t game = 0;
};
