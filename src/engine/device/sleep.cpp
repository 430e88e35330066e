/*
 * Measures the machine's sleep and replays it to the world as a pause and a return.
 */
#include "engine/device/sleep.h"
#include "engine/core/world.h"
#include <ctime>

static double secondsOn(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

/// The one clock goes on meanwhile, the other stands still.
double secondsAsleep() { return secondsOn(CLOCK_BOOTTIME) - secondsOn(CLOCK_MONOTONIC); }

void tellOfSleep(int64_t seconds) {
    const auto now = world().clocks.device;
    // With the clock at 1000, 600 seconds asleep make it read 400 during the pause.
    world().clocks.device = [&] { return now() - seconds; };
    world().appPaused(true);
    world().clocks.device = now;
    world().appPaused(false);
}
