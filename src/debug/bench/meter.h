#pragma once
#include <functional>

/// Milliseconds that a piece of work takes.
struct Cost {
    double usual = 0;       ///< by the clock: the middle of all runs
    double unhindered = 0;  ///< the same, but of the calling thread plus the slowest other: its time on free cores
    double processor = 0;   ///< the same, summed over all threads
};

Cost measure(int runs, const std::function<void()>& work);
double processorSeconds();  ///< of all threads, since the start
double threadSeconds();     ///< of the calling one
int megabytesInUse();       ///< the most that the process has had
int megabytesNow();
