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
    Saved<float> EarningTimer;     ///< seconds into the current step of earning
    Saved<float> AllEarningTimer;  ///< minutes earned since the last collection

    CarPtr Car() const;        ///< null when none is on show, or it is no longer owned
    bool putOn(CarData& car);  ///< false, and nothing changes, unless the stand is open and empty
    void takeOff();
    void freeIfCarIsGone();
};

struct Showroom {
    static inline SlotTable<CarRefitPort> AllCarRefitPortDic{CarSpaceType::Show};  ///< `AllCarRefitPortDic()[0].State`
    static inline int SelectIndex = afresh(SelectIndex);                           ///< the stand in view
    static inline Event<> slotOpenedAc;
    static inline Event<> UpdateRefitEaringStateAc;

    static float Earnings();      ///< Gold waiting on all stands
    static float takeEarnings();  ///< empties the stands; the caller pays the sum out
};
