#pragma once
#include "core/selling/buyer_orders.h"

int saleScoreOf(CarData& car);                    ///< its parts' scores, and its model's as far as wear has left them
bool meets(CarData& car, const OrderTerm& term);  ///< a value that does not read is not met

/// One car held out to one order. A rate is a price in percent of the car's base price.
struct Bargain {
    static constexpr int minRate = 20, maxRate = 200;
    static constexpr int BuyerDealRateValue = 90;  ///< percent of the terms' shares that count for the chance
    static constexpr int DealRateDownValue = 3;    ///< points of chance that each bid costs

    Bargain(CarOrder order, CarPtr car);

    CarOrder order;
    CarPtr BidSelfCar;
    int carneedLBR;  ///< the shares of the terms that the car meets
    int BuyerBidRate, nowRate;
    bool m_MustDeal = false;

    void ask(int rate);  ///< held within the least and the most
    int CarBidPirce() const;
    int CarBidProfit() const;
    int NowLBR() const;  ///< the chance in percent

    bool canBid() const;  ///< a bid is left, the order is open and the car is the player's
    /// Uses a bid and rolls. When the buyer agrees, car and order are gone, and the caller pays in the same frame.
    bool bid();

private:
    int CarOrderNeedLBR() const;
};
