#pragma once
#include <cstdint>

double secondsAsleep();  ///< since this machine was started

/// A machine that falls asleep tells nobody. Once awake, the game hears that it was put away then, and is back.
void tellOfSleep(int64_t seconds);
