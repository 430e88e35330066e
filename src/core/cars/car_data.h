#pragma once
#include "core/cars/ope_data.h"
#include "core/cars/part_data.h"
#include "core/tables/car_tables.h"
#include "core/tables/market_tables.h"

/// One car, whoever owns it. To make one: fill in `Type` and `CarStar`, then call `Init`.
struct CarData {
    /// From 1, the colour of all cars set up from now on; 0 lets them draw. Every car in a file carries it, so reading
    /// a car sets it.
    static int StaticColor;
    static constexpr int unset = -9999;

    bool InRepair = false;
    bool IsAlerts = true;  ///< marked as new in the barn's lists
    bool IsNew = true;
    bool IsSelect = false;
    bool IsECD = false, UseRvECD = false;  ///< inspected on the market; paid for by a video
    bool IsBroken = false;
    std::string BrokenName = "水泡车";
    std::string Type;
    bool IsShow = false;  ///< stands in the showroom
    bool IsRefit = false;
    bool IsEarnRV = false;               ///< a video has raised its income there
    int GetChanel = 0;                   ///< 0 takes a barn slot, 1 came for an order, 2 a reward
    std::shared_ptr<::CarStar> CarStar;  ///< its own copy of its row; may be null
    int BuyPrice = 0;                    ///< asked
    int SellPrice = 0;
    int GetPrice = 0;                            ///< paid
    int StaticSellPrice = 0;                     ///< above 0, it replaces the car's value
    std::shared_ptr<CarAttrition> carAttrition;  ///< its own copy of its row; may be null
    std::vector<OpePtr> AllOpeList;              ///< in the order of the work
    int BuyCarNum = 0;
    std::string BuyTimeStamp;  ///< seconds since 1970
    int RentState = 0, RentEvent = 0;
    std::string RentSlot;
    int DefaultBodyHeight = unset, DefaultWheelWide = unset, DefaultWheelEulr = unset;  ///< taken from the 3D car
    int BodyHeight = unset, WheelWide = unset, WheelEulr = unset;
    int ColorIndex = 1;                                  ///< from 1, among the colours of its type
    PartMap DefaultPartDic, CurPartDic, PreviewPartDic;  ///< from the factory, fitted, tried on
    std::vector<std::string> SpareParts;                 ///< paid for on this car, and taken off: ids
    std::vector<int> SpareStance;                        ///< likewise: height, width and angle, or nothing
    std::vector<std::string> ShelfParts;                 ///< from the player's shelf, fitted or taken off: ids
    int TrumpIndex = -1;                                 ///< from 0, the king car's variant
    bool TrumpPartSave = false;                          ///< the king car has got its parts

    /// Draws the repairs, if asked to, and the colour, and fits the factory's parts.
    void Init(bool pRandomOpes);
    void RandomOpePos();          ///< draws the looks and places of the repairs
    bool CorrectTrumpPartData();  ///< fits a king car's parts, once; true when it did

    const CarConfiguration& configuration() const;  ///< throws for a type that the sheet lacks
    int Stars() const { return CarStar ? CarStar->Star : 0; }
    bool isKingCar() const { return TrumpIndex >= 0; }
    bool hasPaidPart(const std::string& group) const;  ///< fitted in the place of the factory's
    bool hasPaidParts() const;  ///< fitted, or kept beside it: whoever gives the car away loses them
    glm::vec4 Color() const;    ///< of `ColorIndex`, or else the type's first
    std::string NameKey() const { return "txt_name_car_" + Type; }
    std::string GetModelPrefab(const PartData& pData) const;

    bool IsClear() const { return IsBodyClear() && IsNacelleClear(); }  ///< no repair is left
    bool IsBodyClear() const;
    bool IsNacelleClear() const;
    bool CanInRandom() const;
    bool CanInSellOrder() const;
    bool RearEngine() const { return RearEngine(Type); }
    static bool RearEngine(const std::string& pType);
    static bool SuperSportCar(const std::string& pType);

    // Scores, by a key of ZubKeys::CarScoreKeys. Without `pDic`, with the fitted parts.
    int GetBaseScoreByType(const std::string& pScoreKey);
    int GetAddScoreByType(const std::string& pScoreKey, const PartMap* pDic = nullptr) const;
    int GetScoreByType(const std::string& pKey, const PartMap* pDic = nullptr);
    int GetTotalScore(const PartMap* pDic = nullptr);
    int GetTotalBaseScore();

    int GetRentPrice() const;
    void SetRentState(int pState, const std::string& pSlot);

    MEMBERS(StaticColor, InRepair, IsAlerts, IsNew, IsSelect, IsECD, UseRvECD, IsBroken, BrokenName, Type, IsShow,
            IsRefit, IsEarnRV, GetChanel, CarStar, BuyPrice, SellPrice, GetPrice, StaticSellPrice, carAttrition,
            AllOpeList, BuyCarNum, BuyTimeStamp, RentState, RentEvent, RentSlot, DefaultBodyHeight, DefaultWheelWide,
            DefaultWheelEulr, BodyHeight, WheelWide, WheelEulr, ColorIndex, DefaultPartDic, CurPartDic, PreviewPartDic,
            TrumpIndex, TrumpPartSave, SpareParts, SpareStance, ShelfParts);
    NULL_WHEN_EMPTY(Type, BuyTimeStamp);
    void afterReading();
};
