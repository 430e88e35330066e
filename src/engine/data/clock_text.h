#pragma once
#include "engine/data/date_time.h"
#include "engine/data/text.h"

// How much time is left, for a label that counts down.

/// "04:59". From the hundredth minute on it grows longer.
inline std::string minuteClock(int64_t seconds) {
    return formatText("{0:D2}:{1:D2}", seconds / minutes, seconds % minutes);
}
/// "02:04:59"
inline std::string hourClock(int64_t seconds) {
    return formatText("{0:D2}:{1}", seconds / hours, minuteClock(seconds % hours));
}
