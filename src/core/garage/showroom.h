#pragma once
#include "core/garage/parking_slot.h"
#include "engine/core/event.h"
#include "engine/data/afresh.h"

/// A stand in the showroom. What it has earned stays with it when the car is changed.
struct CarRefitPort : ParkingSlot {
    enum : int { showing = 1 };
    CarRefitPort(int index, const CarSpaceGld& row);

    Saved<std::string> CarKey;     ///< into the owned cars; stays behind when the car is taken off
    Saved<float> EarningsPrice;    ///< Gold, not yet collected
    Saved<float> EarningTimer;     ///< `secondsIntoStep`, as last stored
    Saved<float> AllEarningTimer;  ///< minutes earned since the last collection
    float secondsIntoStep;         ///< counted in memory: each write would rewrite the file

    CarPtr Car() const;        ///< null when none is on show, or it is no longer owned
    bool putOn(CarData& car);  ///< false, and nothing changes, unless the stand is open and empty
    void takeOff();
    void freeIfCarIsGone();
    void boostCar();           ///< for good, on whatever stand it will be
    bool isFull() const;       ///< it has earned for an hour, and waits for the player to collect
    bool earn(float seconds);  ///< true when a step ends in this time and pays; the rest of the time is lost
    void storeTimer();
};

struct Showroom {
    static constexpr float stepSeconds = 5;

    static inline SlotTable<CarRefitPort> AllCarRefitPortDic{CarSpaceType::Show};  ///< `AllCarRefitPortDic()[0].State`
    static inline int SelectIndex = afresh(SelectIndex);                           ///< the stand in view
    static inline Event<> slotOpenedAc;
    static inline Event<> UpdateRefitEaringStateAc;  ///< the badge on the showroom's key looks at the sum again
    static inline Event<> PlayEarningAnimAc;         ///< the stand in view has earned a step

    static int rateOf(const CarData& car);     ///< Gold a minute, without a boost
    static float stepOf(const CarData& car);   ///< the same for a step
    static float boostOf(const CarData& car);  ///< its factor
    static bool earn(float seconds);           ///< lets the time pass on all stands; true when one has earned
    static void storeTimers();
    static void matchCars();  ///< frees stands without a car, and marks exactly those cars as shown that stand there

    static double Earnings();      ///< Gold waiting on all stands
    static double takeEarnings();  ///< empties the stands; the caller pays the sum out
    static double collect();       ///< the same, and unless there was nothing, every stand begins a new hour
};
