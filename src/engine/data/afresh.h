#pragma once
#include <functional>
#include <type_traits>

/// Has `reset` called whenever a new world begins: at launch, at a restart and for each test.
void onEveryLaunch(std::function<void()> reset);
/// Called by the world as it begins.
void startAfresh();

/// Makes a plain class-wide variable start afresh with every world, so that tests do not see each other:
///     static inline int RaceLap = afresh(RaceLap, 2);
template<class T> T afresh(T& variable, std::type_identity_t<T> initial = {}) {
    onEveryLaunch([&variable, initial] { variable = initial; });
    return initial;
}
