/*
 * Draws the cars on offer in the selected market, stores them and passes a bought one on to the
 * player. A seat's car shows in three places that have to agree: the cached CarMarketItem, the
 * entry in MarketCarDic and the saved state. The first call of seats() for a market builds the
 * cache from the other two. After that, generate sets cache and record, fill adds the state and
 * saves, and handOver empties all three.
 */
#include "core/market/seats.h"
#include "core/cars/car_stock.h"
#include "core/cars/car_types.h"
#include "core/cars/repair.h"
#include "core/cars/special_cars.h"
#include "core/cars/wear.h"
#include "core/draws.h"
#include "core/market/market.h"
#include "core/market/market_levels.h"
#include "core/tables/progress_tables.h"
#include "engine/core/log.h"

namespace {
constexpr int goodWearRows = 2;  // the sheet begins with them
// For a record whose counter has never numbered a car.
constexpr const char* firstCars[] = {SpecialCar::second, SpecialCar::first, SpecialCar::pickUp};
constexpr int cheapFirstCars = 2, priceOfFirstCars = 2000;

// Seat 2 of market 0 is stored under CarSpaceState_2_0. A key never written reads as UnLock, which
// SpaceState resolves by the sheet.
Saved<int> stateOf(int seat) {
    return Saved<int>(formatText("CarSpaceState_{0}_{1}", seat, MarketSeats::CurLevel()), int(CarSpaceState::UnLock));
}

CarPtr& recordOf(int seat) {
    return GameData::SaveData->MarketCarDic[std::to_string(MarketSeats::CurLevel())][std::to_string(seat)];
}

int drawWhole(CommonParamType range) { return truncateToInt(Market::CommonParamRange(range)); }

// Copies the sheet's row, so the drawn values stay with this one car; a row beyond the sheet's end
// gives default wear.
std::shared_ptr<CarAttrition> drawWear(int row) {
    auto& rows = GameData::AllCarAttritionList;
    auto wear = std::make_shared<CarAttrition>(row < int(rows.size()) ? rows[row] : CarAttrition{});
    wear->ReallyAttrition = wear->attrition + drawWhole(CommonParamType::PropertyRange);
    wear->CarPreparingNum = drawWhole(CommonParamType::RepairCoefficientRange);
    wear->SellCarPriceRange = formatText("{0}", Market::CommonParamRange(CommonParamType::SellCarPriceRange));
    return wear;
}

/// The caller saves the car record.
void generate(CarMarketItem& seat, const std::string& type, bool inGoodShape) {
    int row = inGoodShape ? drawBetween(0, goodWearRows - 1) : Market::CarAttritionindex();
    CarPtr car = CarStock::Make(type, true);
    // The order counts: the stars are drawn from the wear, and CarReallyPrice gets the car with
    // both in place.
    car->carAttrition = drawWear(row);
    const CarAttrition& wear = *car->carAttrition;
    car->CarStar = Market::GetRandomCarStar(starsOf(wear), wear.mileage, wear.years);
    car->BuyPrice = truncateToInt(Market::CommonParamRange(CommonParamType::BuyCarPriceRange) *
                                  float(GameData::CarReallyPrice(*car)));
    // Seat and record share one car object, so a later change through seat.carData also reaches
    // the record.
    seat.carData = recordOf(seat.index) = car;
    seat.carDataKey() = type;
    seat.attritionIndex() = row;
    seat.ReallyAttrition() = wear.ReallyAttrition;
    seat.BuyCarPrice() = car->BuyPrice;
}

// Before the first sale, the first three seats of market 0 get fixed models, and the first two
// seats of whichever market is built cost 2000; seat 2 keeps its drawn price.
void generateFirst(CarMarketItem& seat, const std::vector<std::string>& types) {
    bool beginner = Market::AllCarSales() == 0;
    bool scripted = beginner && MarketSeats::CurLevel() == 0 && seat.index < int(std::size(firstCars));
    generate(seat, scripted ? firstCars[seat.index] : drawOne(types), false);
    if (beginner && seat.index < cheapFirstCars) seat.BuyCarPrice() = seat.carData->BuyPrice = priceOfFirstCars;
}

// Must not call seats() or GameCardDatas(): the market has no entry until this returns, so they
// would start building again.
MarketSeats::Seats buildSeats() {
    std::vector<std::string> types = MarketSeats::CarTypeList();
    MarketSeats::Seats seats;
    for (int index = 0; index < int(GameData::AllCarSpaceGldList.size()); ++index) {
        CarMarketItem& seat = seats.emplace_back(CarMarketItem{.index = index});
        // A seat that is not full loses any leftover record. A full one keeps its car only if the
        // market still offers the model; else it gets a first car.
        if (MarketSeats::SpaceState(index) != CarSpaceState::Full) recordOf(index) = nullptr;
        else if (recordOf(index) && std::ranges::count(types, seat.carDataKey().get())) seat.carData = recordOf(index);
        else if (!types.empty()) generateFirst(seat, types);
    }
    GameData::SaveCarRecord();
    return seats;
}

void fill(int seat, const std::string& type, bool inGoodShape) {
    generate(MarketSeats::seats().at(seat), type, inGoodShape);
    MarketSeats::SetCarSpaceState(seat, CarSpaceState::Full);
    GameData::SaveCarRecord();
}
}

int MarketSeats::CurLevel() { return MarketLevels::selectedMarket(); }

std::vector<std::string> MarketSeats::CarTypeList() {
    // The sheet counts markets from 1, CurLevel from 0: market 0 reads row 1. Without a row there
    // are no models, and drawCar returns false.
    const CarMarketGLD* market = GameData::AllCarMarketGLDDic.find(CurLevel() + 1);
    return market ? typesOfClasses(market->carLevels) : std::vector<std::string>{};
}

std::map<int, MarketSeats::Seats>& MarketSeats::GameCardDatas() {
    if (!m_GameCardDatas->contains(CurLevel())) m_GameCardDatas->emplace(CurLevel(), buildSeats());
    return m_GameCardDatas;
}

CarSpaceState MarketSeats::GetCarSpaceState(int index) { return CarSpaceState(stateOf(index).get()); }

void MarketSeats::SetCarSpaceState(int index, CarSpaceState state) { stateOf(index) = int(state); }

CarSpaceState MarketSeats::SpaceState(int seat) {
    using enum CarSpaceState;
    // A seat never touched, whose row has the flag unset, counts as Full; that is how a new market
    // gets cars before any state is stored.
    CarSpaceState stored = GetCarSpaceState(seat);
    if (stored == Empty || stored == Full) return stored;
    return rowOf(seat).UnLock ? UnLock : Full;  // here the sheet's flag means "can be unlocked"
}

const CarSpaceGld& MarketSeats::rowOf(int seat) { return GameData::AllCarSpaceGldList.at(seat); }

int MarketSeats::CarNum() {
    return int(std::ranges::count_if(seats(), [](const CarMarketItem& seat) {
        CarSpaceState state = SpaceState(seat.index);
        return state == CarSpaceState::Full || (state == CarSpaceState::Empty && seat.Timer() < GameData::NowTime());
    }));
}

Saved<int> MarketSeats::ChangeCarRVCount(int seat) { return Saved<int>(formatText("ChangeCarRVCountKey_{0}", seat)); }

bool MarketSeats::countSwap(int seat) {
    // Swaps one to four return false; the fifth returns true and sets the counter back to 0.
    if ((ChangeCarRVCount(seat) += 1) < RVPlayedCount) return false;
    ChangeCarRVCount(seat) = 0;
    return true;
}

bool MarketSeats::drawCar(int seat, bool inGoodShape) {
    std::vector<std::string> types = CarTypeList();
    if (types.empty()) return false;
    fill(seat, drawOne(types), inGoodShape);
    return true;
}

bool MarketSeats::drawCarOfType(int seat, const std::string& type) {
    if (seat < 0 || seat >= int(seats().size()) || !std::ranges::count(CarTypeList(), type)) {
        logs::warning("没有这台车或没有这个车位");
        return false;
    }
    fill(seat, type, false);
    return true;
}

void MarketSeats::ExitRefrushCar() {
    for (const CarMarketItem& seat : seats())
        if (SpaceState(seat.index) == CarSpaceState::Empty) drawCar(seat.index);
}

CarPtr MarketSeats::handOver(int seat) {
    CarMarketItem& item = seats().at(seat);
    // Taken out by exchange, so a second call for the same seat finds null and changes nothing.
    CarPtr car = std::exchange(item.carData, nullptr);
    if (!car) return nullptr;
    recordOf(seat) = nullptr;
    SetCarSpaceState(seat, CarSpaceState::Empty);
    item.Timer() = GameData::NowTime() + minutesEmpty * minutes;

    car->GetPrice = car->BuyPrice;
    car->InRepair = true;  // a launch then leads to the workshop; the yard would clear it away
    CarStock::keep(car);
    if (Market::AllCarSales() == 1) GameData::CurFtueStep = 1;
    GameData::CurCar = car;
    return car;
}
