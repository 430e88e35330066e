#pragma once
#include <string>

/// Books gains and costs. Screens go through `ZubCurrencyBarControl`, which also shows the change.
struct Money {
    /// Stores the new amount, never below 0, adds to the earned or the spent total and tells the hub.
    static void Add(const std::string& currency, float change);
};
