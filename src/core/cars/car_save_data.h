#pragma once
#include "core/cars/car_data.h"

/// What the car file holds; `GameData::SaveData`. All keys are numbers written as text.
struct CarSaveData {
    using Cars = OrderedMap<std::string, CarPtr>;

    bool ShouldSave = false;
    int CarNum = 10000;                          ///< the last number given to a car
    Cars AllCarDic;                              ///< the player's, by `BuyCarNum`; none is null
    OrderedMap<std::string, Cars> MarketCarDic;  ///< offers by market level and space; null is an empty space
    Cars AllSellCarDic;                          ///< by sell slot; null is an empty slot

    int carsInBarnSlots() const;

    MEMBERS(ShouldSave, CarNum, AllCarDic, MarketCarDic, AllSellCarDic);
    void afterReading();
};
