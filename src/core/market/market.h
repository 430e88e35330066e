#pragma once
#include "core/cars/special_cars.h"
#include "core/game_data.h"
#include "core/tables/car_tables.h"
#include "core/tables/market_tables.h"
#include "engine/core/event.h"
#include "engine/data/afresh.h"

/// How a visit to the market began or ended, as it is reported.
enum class MarketResult { entered, boughtBroken, bought, left };

/// Which level the market opens, and the draws and numbers that every new car gets, wherever it is made.
struct Market {
    /// The car type of the level that was last entered.
    static inline std::string CurLevel = afresh(CurLevel, SpecialCar::first);
    static inline int TrumpIndex = afresh(TrumpIndex, -1);           ///< 0 or more: one offer becomes that king car
    static inline bool UsedFiveStarCard = afresh(UsedFiveStarCard);  ///< the next offers hold a five-star car
    static inline bool withoutDeposit = afresh(withoutDeposit);      ///< entered by a short cut; the yard clears it
    static inline Event<int, int> SetCarStarAc;                      ///< a cheat: offer, star

    /// A star of 0 or less is drawn by the weights of `CurLevel`; negative kilometres and years, from the star's
    /// ranges.
    static std::shared_ptr<CarStar> GetRandomCarStar(int pStar, int pKm, int pYear);
    static int CarStarKey();  ///< never five while the tutorial runs
    static int CarKm(const CarStar& carStar);
    static int CarYears(const CarStar& carStar);
    static std::string BrokenCarName();
    static int CarAttritionindex();                       ///< into `GameData::AllCarAttritionList`, by weight
    static float CommonParamRange(CommonParamType type);  ///< 1 for a range that the sheet lacks

    /// The number of the newest car. Setting it counts a bought car for the tasks; the caller saves the car record.
    static int AllCarSales();
    static void setAllCarSales(int value);
    static int64_t DateTimeToTimeStamp(DateTime dateTime);  ///< from local time to seconds since 1970 UTC

    static void SendEventForBuyCar(MarketResult state);
};
