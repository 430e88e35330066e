#pragma once
#include "core/records.h"
#include "engine/data/saved.h"

enum class CarSpaceState { Empty, Full, UnLock };

/// An offer's slot on the seat market. What it stores belongs to the market level last chosen.
struct CarMarketItem {
    int index = 0;
    CarSpaceState spaceState = CarSpaceState::Empty;
    CarPtr carData;

    Saved<int> ReallyAttrition() const;  ///< this one is shared by all levels
    Saved<std::string> carDataKey() const;
    Saved<int> attritionIndex() const;
    Saved<int> BuyCarPrice() const;
    Saved<DateTime> Timer() const;  ///< yesterday at first

private:
    std::string key(const char* pattern) const;
};

enum class CarPropertyType { OutlookScore, AccelerationScore, TopspeedScore, ControlScore, OverlandScore };

struct CarProPertyScore {
    CarPropertyType propertyType;
    int Score;
};
