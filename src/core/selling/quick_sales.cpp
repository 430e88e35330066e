/*
 * Handles sales on the spot: it draws dealers' offers, prices and scraps cars, and takes sold cars
 * out of the player's hands. `takeAway` is the common step of scrapping and of a successful
 * `Bargain::bid`, and it keeps the current car and the showroom stands in line with the stock.
 */
#include "core/selling/quick_sales.h"
#include "core/cars/car_stock.h"
#include "core/cars/wear.h"
#include "core/draws.h"
#include "core/garage/showroom.h"
#include "core/market/market.h"
#include "core/selling/buyer_orders.h"
#include "engine/core/log.h"
#include <algorithm>

namespace {
using enum CommonParamType;
constexpr float recycledShare = 0.8f;

// Takes the first car in the record's order that is not clear. When there is none, nothing is
// chosen and nothing is saved.
void chooseNextInRepair() {
    for (auto& [number, car] : GameData::SaveData->AllCarDic) {
        if (car->IsClear()) continue;
        car->IsSelect = true;
        GameData::CurCar = car;
        return GameData::SaveCarRecord();
    }
}

void RecylceRefit(const CarData& car) {
    for (auto& [group, part] : car.CurPartDic) {
        PartPtr factory = car.DefaultPartDic.valueOr(group);
        // A part counts as tuned when its id or its star differs from the factory part of its
        // group, or when there is no factory part. Stock is counted by id alone.
        if (!part || (factory && factory->Id == part->Id && factory->Star == part->Star)) continue;
        logs::info(formatText("Part {0} of car {1} goes back into stock.", part->Id, car.BuyCarNum));
        GameData::SetPartAmount(part->Id, GameData::GetPartAmount(part->Id) + 1);
    }
}

int drawOffer(const CarData& car) {
    if (!car.IsClear()) return truncateToInt(Market::CommonParamRange(NoRepairPriceRange) * float(car.BuyPrice));
    // A price of 50000 with a `minValue` of 0.5 lists at 25000; with 80 left of its wear that is
    // 20000, and a drawn factor of 1.5 makes the offer 30000.
    float listed = car.configuration().Price * GameData::AllCommonParamDic.valueOr(SellCarPrice).minValue;
    return truncateToInt(Market::CommonParamRange(SellCarPriceRange) *
                         (listed * float(wearOf(car).ReallyAttrition) / 100));
}
}

SaleExtras SaleExtras::draw(const CarConfiguration& model) {
    return {truncateToInt(Market::CommonParamRange(SellCarGemPopularityRange) * float(model.Popularity)),
            truncateToInt(model.Gem * Market::CommonParamRange(SellCarGemRange))};
}

bool QuickSales::takeAway(CarPtr car) {
    bool wasCurrent = GameData::CurCar != nullptr;
    if (!CarStock::remove(car)) return false;
    // The removal itself may clear `CurCar`, so the pointer is compared before and after. A player
    // who had no current car is not given one.
    if (wasCurrent && !GameData::CurCar) chooseNextInRepair();
    for (CarRefitPort& stand : Showroom::AllCarRefitPortDic()) stand.freeIfCarIsGone();
    return true;
}

int QuickSales::recyclingPrice(const CarData& car) { return truncateToInt(basePriceOf(car) * recycledShare); }

bool QuickSales::recycle(CarPtr car) {
    // Must succeed before parts return to stock; a second call for the same car fails here and
    // cannot add them again.
    if (!takeAway(car)) return false;
    RecylceRefit(*car);
    GameData::AddSellCarNum(car->Type);
    return true;
}

std::vector<UserInfo> QuickSales::drawOffers(const CarData& car) {
    std::vector<CarDealer> dealers = BuyerOrders::dealersWithFaces();
    // The extras are drawn once and copied, so the offers differ in money and dealer but not in
    // popularity or coins.
    std::vector<UserInfo> offers(UserCount, {SaleExtras::draw(car.configuration())});
    for (UserInfo& offer : offers) {
        offer.money = drawOffer(car);
        offer.cost = UsedCost(car);
        if (dealers.empty()) continue;
        auto drawn = dealers.begin() + drawBetween(0, int(dealers.size()) - 1);
        // Points into the sheet, since the local copy is erased on the next line.
        offer.carDealer = GameData::AllCarDealerDic.find(drawn->Id);
        dealers.erase(drawn);
    }
    // Whole offers change places: 900, 700, 800 becomes 900, 800, 700. The ids are given
    // afterwards so that they match the final places.
    std::iter_swap(std::ranges::min_element(offers, {}, &UserInfo::money), offers.end() - 1);
    for (int place = 0; place < UserCount; ++place) offers[place].Id = place;
    return offers;
}

int QuickSales::deductionFor(const OpeData& repair, const CarData& car) {
    return truncateToInt(GameData::GetPriceDownByOpeType(repair.Type) * float(car.SellPrice));
}

int QuickSales::UsedCost(const CarData& car) {
    int sum = 0;
    for (const OpePtr& repair : car.AllOpeList)
        if (repair->DownPrice) sum += deductionFor(*repair, car);
    return sum;
}
