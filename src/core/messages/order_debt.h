#pragma once
#include "engine/data/ordered_map.h"
#include <string>

/// What the player would lose if the running chat ended now: the price of a car that has not come yet, or the pay of a
/// finished order. It is saved, so that the next launch makes up for a chat that was cut off.
struct OrderDebt {
    using Amounts = OrderedMap<std::string, double>;  ///< by currency

    static Amounts owed();
    static void Note(const Amounts& owed);  ///< in place of what was noted
    static bool settle();                   ///< books it; false when nothing was owed
};
