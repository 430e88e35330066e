#pragma once
#include "engine/data/saved.h"

/// A slot from which a car is rented out.
struct RentSlotData {
    std::string Id;
    int Index = 0;
    int LockType = 0;  ///< 0 open, 1 open until `UnlockTime`, others open from `Price` popularity
    int Price = 0;
    float RewardDuration = 20, RewardTime = 0;

    Saved<std::string> InUseCar() const { return Saved<std::string>("RentSlotInUse_" + Id); }
    Saved<DateTime> UnlockTime() const { return Saved<DateTime>("RentSlotTime_" + Id, DateTime::of(1990, 1, 1)); }
    bool IsLocked() const;
};

/// Something that happens to a rented car.
struct RentEventData {
    int Id = 0;
    bool IsRv = false;
    int RewardType = 0;
    std::string RewardKey;
    int RewardVale = 0;
    std::string RewardName;

    std::string GetNameKey() const;
    std::string GetBtnTxtKey(int pBtnIndex) const;
};
