#pragma once
#include "engine/core/event.h"
#include <string>

/// Books gains and costs. Screens go through `framework/currency/payment.h`, which also shows the change.
struct Money {
    /// For the few changes that analytics do not hear of, such as popularity.
    static constexpr const char* unreported = "";

    /// Books a gain or, negative, a cost, and reports it with its reason.
    static void add(const std::string& currency, double change, const std::string& reason);

    /// Whether the player can pay that. He sees whole amounts, so up to half a dollar may be missing.
    static bool covers(const std::string& currency, double price);

    // The two halves of `add`.
    /// Stores the new amount, never below 0, adds to the earned or the spent total and tells the hub.
    static void book(const std::string& currency, double change);
    static void report(const std::string& currency, double change, const std::string& reason);

    /// Changes the stored amount alone, past totals and events. `postfix` is the car type that a card is counted for.
    static void addUnbooked(const std::string& currency, double change, const std::string& postfix = "");

    /// A gain or, negative, a cost with its reason, as a room has reported it to `GameData::SendEventByCoins`.
    struct Entry {
        std::string currency, reason;
        double change;
    };
    static inline Event<const Entry&> reported;
};
