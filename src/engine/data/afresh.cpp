/*
 * Runs the registered resets, in the order of their registration, whenever a world begins.
 */
#include "engine/data/afresh.h"
#include <vector>

// Static within a function, so that it exists when initialisers in other files register.
static std::vector<std::function<void()>>& resets() {
    static std::vector<std::function<void()>> all;
    return all;
}

void onEveryLaunch(std::function<void()> reset) { resets().push_back(std::move(reset)); }

void startAfresh() {
    for (auto& reset : resets()) reset();
}
