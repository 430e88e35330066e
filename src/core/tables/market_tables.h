#pragma once
#include "engine/core/event.h"
#include "engine/data/json.h"

/// A level of the market: the card that leads to the offers of one car type.
struct CurGLD {
    enum Lock { ByPopularity, ByVideo, ByChallenge, ByGems };

    int index = 0;  ///< its place among all levels, from 1
    int LockOrder = 0;
    int CurGroupID = 0, CurID = 0;  ///< its chapter, and its place there
    std::string CarTypeID, CurGroupName, CurName;
    int CurPrice = 0;
    int LockType = ByPopularity;  ///< a Lock
    float LockMoney = 0;

    bool IsUnlock() const;
    std::string ChapterName() const;
};

/// A car's condition. A car carries a copy, with its own years and kilometres.
struct CarStar {
    int Weight = 0, Profit = 0, Star = 0, Years = 0, Km = 0;

    // The rest of its row; empty for stars that the sheet lacks.
    const OrderedMap<std::string, int>& levelWeightDic() const;  ///< how often it is drawn, by car type
    const OrderedMap<std::string, int>& levelProfitDic() const;  ///< percent of the list price, by chapter "1" to "15"
    const std::vector<int>& YearsRange() const;
    const std::vector<int>& KmRange() const;

    MEMBERS(Weight, Profit, Star, Years, Km);
};

struct OfflineGld {
    int Level = 0;
    int EarnNum = 0;  ///< per minute away
};

/// A king car: its parts, its look, and the way to get it.
struct CarKingGld {
    std::string CarId, CarName, CarDes, CarKingFileName;
    int TypeId = 0;                                       ///< the variant; a car's `TrumpIndex`
    OrderedMap<std::string, std::string> RefitPartDic;    ///< ids by part group
    std::string WeiYiId, QianChunId, JinFengId, WheelId;  ///< tail wing, front lip, air intake, wheels
    std::string Ebv, Material;
    std::string UnlockType, UnlockTypeLevel;
    int UnlockTypeNum = 0, UnlockScore = 0, UnlockMoney = 0, NeedCarNum = 0;
    std::string IconPath;

    static const CarKingGld* find(const std::string& carId, int typeId);  ///< or null
    std::string Key() const { return CarId + "_" + std::to_string(TypeId); }
    std::string GetIcon() const { return "plomek/" + IconPath; }
    std::string GetName() const;
    std::string GetDes() const;
    std::vector<std::string> NeedCarList() const;  ///< the types whose five-star cars are blended into it

    static inline Event<const std::string&> RefreshProgressAc;
    static inline Event<> RefreshStateAc;
};
