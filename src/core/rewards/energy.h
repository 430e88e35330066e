#pragma once
#include "engine/core/event.h"
#include "engine/data/date_time.h"
#include <string>

/// How far the next unit of a counter has come.
struct RefillState {
    enum { full, held, filling } phase = full;  ///< `held`: its clock lies in the future
    float progress = 1;                         ///< 0 to 1
    int secondsLeft = 0;
};

struct Refilled {
    int units;
    DateTime clock;  ///< moved on by whole periods, also those that a full counter swallowed
    RefillState state;
};
/// What the time since `clock` gives to a counter that lacks so many units.
Refilled refillSince(DateTime clock, int missing, int fillTime);

/// Named counters that refill with time, such as "DriveOil". `ZubKeys` stores them; a bar shows them and calls
/// `refill`.
struct Energy {
    static constexpr int FillTime = 300;  ///< seconds a unit, unless a bar has its own

    /// Negative to spend. What exceeds the capacity is lost. Raises `ZubEvents::PowerChangeAc`.
    static void Add(const std::string& name, int value);
    static RefillState refill(const std::string& name, int fillTime = FillTime);  ///< makes up for all time passed
};

/// The lives of the refit race.
struct Lives {
    static inline Event<> LifeChangeAc;

    static void AddLife(int count);
    static RefillState refill();
};
