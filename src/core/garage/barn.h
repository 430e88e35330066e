#pragma once
#include "core/garage/parking_slot.h"
#include "engine/core/event.h"
#include "engine/data/afresh.h"

struct CarBarnPort : ParkingSlot {
    CarBarnPort(int index, const CarSpaceGld& row);

    CarPtr SelfCarData;         ///< whom the barn list shows here; never saved
    Saved<int> UnLockRedPoint;  ///< -1 until the list has once shown that this slot can be bought
};

/// The barn's room. Bought cars need a slot; gifts and cars for orders may stand outside the count.
struct Barn {
    static inline SlotTable<CarBarnPort> AllCarBarnPortDic{CarSpaceType::Barn};  ///< `AllCarBarnPortDic()[0].State`
    static inline int RefitState = afresh(RefitState);  ///< -1: the running refit began in the barn, and returns there
    static inline Event<> BarnRedPoint;                 ///< the main screen asks `wantsAttention` again
    static inline Event<> UpdateCarBarnUIAc;            ///< the barn has grown

    static int CarBarnCarNum();  ///< cars that take a slot
    static int openPortCount();
    static bool IsBarnFull();
    static bool canGrow();         ///< a closed place can be bought at the player's level
    static bool wantsAttention();  ///< it is full, or holds a car that the player has not seen
    static bool hasNewKing();      ///< a king car that he has not seen
    static void markCarsSeen();
    static void parkCars();                       ///< deals the bought cars out to the open places, in their order
    static bool offersRefit(const CarData& car);  ///< it has five stars and is of a model that takes parts
};
