#pragma once
#include "engine/data/date_time.h"

// Sums that grow with the player's level, by what the yard earns in a minute there.

inline constexpr int64_t longestPaidAbsence = 2 * hours;
inline constexpr int leastGemsForTopUp = 3;

int cashForMinutes(int64_t count);       ///< what the yard earns in so many
int offlineIncome(int64_t secondsAway);  ///< cash for each whole minute
int gemsForCash(int cash);               ///< the price of a top-up
