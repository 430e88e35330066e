#pragma once
#include "engine/data/ordered_map.h"
#include <vector>

/// What a repair costs.
struct CarPreparingTypeGLD {
    std::string defaultName;
    int CarOpeType = 0;
    OrderedMap<std::string, float> CarLevelPirceDic;  ///< by the car's class
};

/// A market of the older level map.
struct CarMarketGLD {
    int ID = 0;
    std::vector<std::string> carLevels;  ///< the classes sold there
    int LockPopularityLevel = 0, LockMoney = 0;
    std::string MarketName;
};

/// A popularity level and all that it grants.
struct CarPopularityLevelGLD {
    int CarPopularity = 0;  ///< the amount at which it begins
    int Level = 0;
    int Delta = 0;  ///< from there to the next level
    int RewardCoin = 0, MoreGold = 0;
    int RefitPort = 0, SellPort = 0, BarnPort = 0;
    int BrokenRate = 0;
    std::string RefitType;
    int RewardExp = 0, SuspensionCost = 0, DialogExp = 0, GiveCash = 0, PriceOffCash = 0, PriceOffExp = 0;
    int ShelfPartsCash = 0;            ///< the most that a customer pays for parts off the player's shelf
    std::vector<std::string> OpeList;  ///< the sets of repairs that new cars draw from
    int RentTimeMin = 0, RentTimeMax = 0;
    OrderedMap<std::string, int> RentRewardDic;
    std::vector<int> RaceRewards{0, 0, 0};

    float progressAt(double popularity) const;  ///< 0 to `Delta`
    float shareAt(double popularity) const;     ///< 0 to 1
};

enum class CarTERMSTyp { CarLevel, Car, Color, Property, Score, Refit };
enum class CarOrderRewardType { Poplarity, Gem, RefitBox, CarBox };

/// The kinds of terms that a buyer may set.
struct CarOrderTERMS {
    int dimension = 0;  ///< 0 normal, 1 special
    std::vector<CarTERMSTyp> carOrderTERMSTypes;
};

/// The terms and rewards of a buyer's order of so many stars.
struct CarOrderTERMSStarLevel {
    int StarLevel = 0;
    CarTERMSTyp type = CarTERMSTyp::Car;
    int typePCT = 0;
    int PopularityCount = 0, GemCount = 0, CarBoxCount = 0, RefitBoxCount = 0;
    int TERMSCount1 = 0, TERMSCount1PCT = 0, TERMSCount2 = 0, TERMSCount2PCT = 0;  ///< normal, then special
    OrderedMap<::CarOrderRewardType, int> CarOrderRewardType;                      ///< the counts above 0
};
