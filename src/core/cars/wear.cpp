/*
 * Converts between a car's stars and its wear, and prices the car by that wear.
 */
#include "core/cars/wear.h"
#include "core/game_data.h"
#include <algorithm>

CarAttrition wearOf(const CarData& car) {
    if (car.carAttrition) return *car.carAttrition;
    // Sorted as a copy, leaving the shared list's order alone.
    std::vector<CarAttrition> rows = GameData::AllCarAttritionList;
    std::ranges::sort(rows, {}, &CarAttrition::attrition);
    // With five rows, 0 stars picks the lowest attrition and 7 stars the highest.
    CarAttrition wear = rows.empty() ? CarAttrition{} : rows[std::clamp(car.Stars(), 1, int(rows.size())) - 1];
    wear.ReallyAttrition = wear.attrition;
    wear.SellCarPriceRange = "1";
    if (car.CarStar) {
        wear.years = car.CarStar->Years;
        wear.mileage = car.CarStar->Km;
    }
    return wear;
}

int starsOf(const CarAttrition& wear) {
    auto isWorse = [&](const CarAttrition& row) { return row.attrition < wear.attrition; };
    // For rows of 10, 20 and 30, an attrition of 20 gives 2.
    return 1 + int(std::ranges::count_if(GameData::AllCarAttritionList, isWorse));
}

float basePriceOf(const CarData& car) { return wearOf(car).GetPriceRange() * float(GameData::CarReallyPrice(car)); }
