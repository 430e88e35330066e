#pragma once
#include "engine/data/json.h"

/// A car model.
struct CarConfiguration {
    enum Kind { Fuel, Electric, HumanPowered };

    std::string Type;
    std::string Level;  ///< its class: "D" to "SSS"
    float Price = 0, Gem = 0;
    int Popularity = 0, ExpNum = 0;
    int Earnings = 0, KingEarnings = 0;  ///< in the showroom
    int SellTimer = 0;                   ///< seconds until a buyer comes
    std::string MetalTex;
    std::string DefaultWheel, DefaultEngine;  ///< ids of parts
    int SellRVAddPrice = 0;
    OrderedMap<std::string, int> ScoreDic;
    int Score_Control = 0, Score_Nitro = 0, Score_Acc = 0, Score_TopSp = 0;
    int GearNum = 0, TopSpeed = 0, TopShowSpeed = 0, EngineTorque = 0, BodyWeight = 0, NitroAddedSpeed = 0;
    float AccTime = 1, NitroTime = 2;  ///< seconds
    int CarType = Fuel;                ///< a Kind
    std::string defaultName;

    std::string NameKey() const { return "txt_name_CarConfiguration_id_" + Type; }
    std::string DesKey() const { return "txt_name_CarConfiguration_des_" + Type; }
    std::string BuyTxtKey() const { return "txt_buycar_des_" + Type; }
    std::string GetLevelSpritePath() const;
    int GetTotalScore() const;
    float GetControlScorePct() const { return float(Score_Control) / 200; }
    float GetAccScorePct() const { return float(Score_Acc) / 100; }
    float GetTopScorePct() const { return float(Score_TopSp) / 600; }
};

/// A grade of wear. A car carries a copy, in which the market fills in what the sheet does not.
struct CarAttrition {
    int attrition = 0;  ///< percent
    int weight = 0, years = 0, mileage = 0;
    std::string SellCarPriceRange;
    int CarPreparingNum = 0, ReallyAttrition = 0, DealRate = 0;

    float GetPriceRange() const;
    std::string DesKey() const { return "txt_des_CarAttrition_attrition_" + std::to_string(attrition); }

    template<class Visit> void members(Visit&& visit) {
        std::string writtenOnly = DesKey();
        visit("DesKey", writtenOnly);
        VISIT_MEMBERS(visit, attrition, weight, years, mileage, SellCarPriceRange, CarPreparingNum, ReallyAttrition,
                      DealRate);
    }
    NULL_WHEN_EMPTY(SellCarPriceRange);
};

/// The car types that an amount of popularity unlocks.
struct CarPopularity {
    int Popularity = 0;
    std::vector<std::string> lockType;
};

enum class CarSpaceType { Sell, Barn, Show };

/// A slot of yard, barn or showroom, and its price.
struct CarSpaceGld {
    int Index = 0;        ///< from 1 within its kind
    bool UnLock = false;  ///< open from the start
    int Popularity = 0;   ///< the level from which it can be bought
    int Money = 0;
    std::string MoneyType;
    int Money2 = 0;
    std::string MoneyType2;
    CarSpaceType carSpaceType = CarSpaceType::Sell;

    static std::vector<CarSpaceGld> allOfKind(CarSpaceType kind);  ///< by rising `Index`
};

enum class CommonParamType {
    BuyCarPriceRange,
    SellCarPriceRange,
    SellCarGemRange,
    SellCarGemPopularityRange,
    SellCarFrothPrice,
    SellCarWashPrice,
    SellCarRustPrice,
    SellCarClssingPrice,
    SellCarOilPrice,
    SellCarPlatePrice,
    SellCarBatteryPrice,
    BuyCarPrice,
    SellCarPrice,
    PropertyRange,
    RefitCarPrice,
    RefrushCarCount,
    NoRepairPriceRange,
    RepairCoefficientRange,
    BidCoefficientRange
};

/// A named range of values.
struct CommonConfigGld {
    CommonParamType Type{};
    float minValue = 0, maxValue = 0;
};

struct CarDealer {
    int Id = 0;
    std::string IconPath;

    std::string DesKey() const { return "txt_des_CarDealer_" + std::to_string(Id); }
};

/// A step of the barn's size.
struct CarBarnGld {
    int Seat = 0, Popularity = 0, NeedMoney = 0;
};
