#pragma once
#include "core/garage/parking_slot.h"

/// A place in the yard where a car waits for its buyer. The sale goes on while the game is closed.
struct CarSellPort : ParkingSlot {
    enum : int { selling = 1, sold = 2 };
    CarSellPort(int index, const CarSpaceGld& row);

    Saved<DateTime> Timer;  ///< end of the sale

    CarPtr Car() const;  ///< null when it holds none
    int64_t secondsLeft() const;

    /// Moves an owned car here, starts its sale, counts it and tells the yard.
    /// False, and nothing changes, when the port is not free or the car not owned.
    bool startSale(CarPtr car);
    bool isJustStarted() const;  ///< the car is yet to be seen driving in
    /// The sale counts from the car's arrival, unless car or time have changed since it set off with `timerAtStart`.
    void restartOnArrival(const CarPtr& car, DateTime timerAtStart);
    bool finishIfDue();  ///< true when it has just become `sold`

    /// Frees the port and gives up its car for good; the caller pays for it. Null when there was none, so that no car
    /// is paid for twice.
    CarPtr handOver();
};
