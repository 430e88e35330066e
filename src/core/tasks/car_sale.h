#pragma once
#include "core/game_data.h"

/// A customer's discount order: some cars of one type, cheaper for a few minutes, and a reward for buying them all.
struct CarSale {
    Saved<int> State{"CarSaleStateKey"};  ///< 1 while it runs
    Saved<std::string> CarType{"SaleCarTypeKey"}, CustomerId{"SaleCarCustomerId"};
    Saved<float> discount{"CarSaleDiscountKey", 1};  ///< factor on the price
    Saved<int> BuyCarCount{"CarSaleBuyCarCount", 1}, NowBuyCount{"CarSaleNowBuyCount", 1};
    Saved<DateTime> Timer{"CarSaleTimer", [] { return GameData::yesterday(); }};  ///< its end
    Saved<int> RewardPrice{"SaleCarRewardPrice"}, RewardExp{"SaleCarRewardExp"};

    bool isComplete() const { return NowBuyCount >= BuyCarCount; }
    /// The market asks this, and not the time: an order ends only once the player is back in the yard.
    bool appliesTo(const std::string& type) const { return State == 1 && CarType.get() == type && !isComplete(); }
    bool hasRunOut() const;  ///< or can't be filled, since the sheets no longer have such a car
};
