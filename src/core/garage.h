#pragma once
#include "core/records.h"
#include "core/tables/car_tables.h"
#include "engine/data/saved.h"

/// A slot of the barn.
struct CarBarnPort {
    int Index = 0;  ///< from 0
    CarSpaceGld spaceGld;
    CarPtr SelfCarData;  ///< the car that the barn's list shows here; never saved

    Saved<int> State() const;           ///< -1 locked, 0 open
    Saved<int> UnLockRedPoint() const;  ///< -1 until the list has shown that the slot can be bought
};

/// The barn's slots.
struct Barn {
    /// Made at first use, which also opens the slots that are free from the start.
    static OrderedMap<int, CarBarnPort>& AllCarBarnPortDic();
    static int OpenPortCount();
};
