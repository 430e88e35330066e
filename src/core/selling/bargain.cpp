/*
 * Weighs one car against one buyer's order and rolls for the sale. The constructor fixes the
 * shares that the car earns and the rate of the buyer's own offer; after that the chance moves
 * with the asked rate and with the bids left, which are read afresh from the key store. When a
 * roll succeeds, the car leaves the player before the order is used up.
 */
#include "core/selling/bargain.h"
#include "core/cars/car_stock.h"
#include "core/cars/colours.h"
#include "core/cars/wear.h"
#include "core/draws.h"
#include "core/selling/quick_sales.h"
#include "core/zub_keys.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr int sure = 100, highestFloor = 6;  // chances

bool hasColour(const CarData& car, const std::string& hex) {
    // Colours match by name, so two different hex values with the same name key agree. A hex
    // without a name matches nothing.
    std::string name = colourNameKey(hex);
    return car.CurPartDic.has(groupKey(PartType::Color)) && !name.empty() && name == colourNameKey(hexOf(paintOf(car)));
}

int shareOf(CarTERMSTyp kind, const CarOrderTERMSStarLevel& row) {
    using enum CarTERMSTyp;
    if (kind == CarLevel || kind == Car) return row.typePCT;
    return kind == Color || kind == Property ? row.TERMSCount1PCT : row.TERMSCount2PCT;
}

int rateOf(int offer, const CarData& car) {
    int base = truncateToInt(basePriceOf(car));
    // A base below 1 truncates to 0 and cannot be divided by. Otherwise an offer of 75000 on a
    // base of 50000 gives 150.
    if (base <= 0) return Bargain::maxRate;
    return std::clamp(truncateToInt(float(offer) / float(base) * 100), Bargain::minRate, Bargain::maxRate);
}
}

int saleScoreOf(CarData& car) {
    float left = float(wearOf(car).ReallyAttrition);
    int score = 0;
    for (auto& key : ZubKeys::CarScoreKeys) {
        // Wear scales only the base score, rounded down per key: 55 at 90 left gives 49, and an
        // added score of 10 counts in full, making 59.
        score += truncateToInt(std::floor(float(car.GetBaseScoreByType(key)) * left * 0.01f));
        score += car.GetAddScoreByType(key);
    }
    return score;
}

bool meets(CarData& car, const OrderTerm& term) {
    std::optional<int> least = parseInt(term.value);
    switch (term.kind) {
    case CarTERMSTyp::CarLevel: return car.configuration().Level == term.value;
    case CarTERMSTyp::Car: return car.Type == term.value;
    case CarTERMSTyp::Color: return hasColour(car, term.value);
    case CarTERMSTyp::Property: return least && wearOf(car).attrition >= *least;
    case CarTERMSTyp::Score: return least && saleScoreOf(car) >= *least;
    case CarTERMSTyp::Refit: break;
    }
    PartPtr part = car.CurPartDic.valueOr(term.value);
    return part && part->isTuningPart();
}

Bargain::Bargain(CarOrder order, CarPtr car)
    : order(order), BidSelfCar(std::move(car)), carneedLBR(CarOrderNeedLBR()),
      BuyerBidRate(rateOf(order.TakeMoney(), *BidSelfCar)), nowRate(BuyerBidRate) {}

int Bargain::CarOrderNeedLBR() const {
    CarOrderTERMSStarLevel row = order.starRow();
    int sum = 0;
    for (const OrderTerm& term : order.carOrderTERMSTypeIndexList())
        if (meets(*BidSelfCar, term)) sum += shareOf(term.kind, row);
    return sum;
}

void Bargain::ask(int rate) { nowRate = std::clamp(rate, minRate, maxRate); }

int Bargain::CarBidPirce() const { return truncateToInt(basePriceOf(*BidSelfCar) * float(nowRate) * 0.01f); }

int Bargain::CarBidProfit() const { return truncateToInt(double(CarBidPirce()) - BidSelfCar->BuyPrice); }

int Bargain::NowLBR() const {
    if (m_MustDeal) return sure;
    int bids = std::clamp(order.CarBidCount().get(), 0, CarOrder::CarBidMaxCount);
    int lost = DealRateDownValue * (CarOrder::CarBidMaxCount - bids);
    // Shares of 100, two bids left and a rate 10 above the buyer's give 90 - 3 - 10 = 77.
    int chance = truncateToInt(float(carneedLBR * BuyerDealRateValue) * 0.01f) - lost + BuyerBidRate - nowRate;
    // The floor is 6 with two or three bids left, 3 with one and 0 with none.
    return std::clamp(chance, std::min(DealRateDownValue * bids, highestFloor), sure - lost);
}

bool Bargain::canBid() const { return order.CarBidCount() > 0 && order.isOpen() && CarStock::owns(*BidSelfCar); }

bool Bargain::bid() {
    if (!canBid()) return false;
    // Spent before the roll, so `NowLBR` already counts this bid: the first of three is rolled
    // with two left.
    order.CarBidCount() -= 1;
    if (drawBetween(0, sure - 1) >= NowLBR()) return false;
    QuickSales::takeAway(BidSelfCar);
    CarStock::countSale(*BidSelfCar);
    BuyerOrders::countBuyerGone();
    BuyerOrders::consume(order);
    return true;
}
