#pragma once
#include "engine/core/class_wide.h"
#include <string>

/// The note for the popups that help a player who is short. `framework/currency/payment.h` writes it and opens them;
/// each reads it when it is created.
struct TopUp {
    static inline ClassWide<std::string> currency;
    static inline ClassWide<int> amount;      ///< what is offered
    static inline ClassWide<double> missing;  ///< for the price that he could not pay; 0 if he has only asked for more
};
