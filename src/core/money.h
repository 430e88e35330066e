#pragma once
#include "engine/core/event.h"
#include <string>

/// Books gains and costs. Screens go through `ZubCurrencyBarControl`, which also shows the change.
struct Money {
    /// Stores the new amount, never below 0, adds to the earned or the spent total and tells the hub.
    static void Add(const std::string& currency, float change);

    /// A gain or, negative, a cost with its reason, as a room has reported it to `GameData::SendEventByCoins`.
    struct Entry {
        std::string currency, reason;
        float change;
    };
    static inline Event<const Entry&> Reported;
};
