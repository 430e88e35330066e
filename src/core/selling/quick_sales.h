#pragma once
#include "core/cars/car_data.h"

/// Popularity and coins that come with a sale to a dealer or for scrap.
struct SaleExtras {
    int popValue = 0, GemValue = 0;

    static SaleExtras draw(const CarConfiguration& model);
};

/// What one dealer offers.
struct UserInfo : SaleExtras {
    int Id = 0;  ///< its place among the offers
    int money = 0;
    int cost = 0;                          ///< the deductions as they stood when the offer was made
    const CarDealer* carDealer = nullptr;  ///< null when the sheet has too few
};

/// Selling a car on the spot, without a port of the yard. The caller pays.
struct QuickSales {
    static constexpr int UserCount = 3;

    /// Takes it out of the player's hands. If it was being worked on, the next unfinished car takes its place.
    static bool takeAway(CarPtr car);

    static int recyclingPrice(const CarData& car);
    static bool recycle(CarPtr car);  ///< its tuned parts go back into stock; false when it is not owned

    static std::vector<UserInfo> drawOffers(const CarData& car);         ///< of different dealers, the lowest last
    static int deductionFor(const OpeData& repair, const CarData& car);  ///< from its `SellPrice`
    static int UsedCost(const CarData& car);                             ///< for all repairs done the cheap way
};
