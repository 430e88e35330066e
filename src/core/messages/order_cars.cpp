/*
 * Finds the car for an order whose `Type` and `DialogGroup` are already set. A sale takes one of
 * the player's own cars, and a discount only the name of a model. Other kinds follow a recipe: the
 * group's own from `GameData::orderCars` if there is one, else the usual one for the kind.
 * `follow` settles the model first, because the car is built from it, and then adds star, repairs,
 * part and further cars.
 */
#include "core/messages/order_cars.h"
#include "core/cars/car_stock.h"
#include "core/draws.h"
#include "core/market/market.h"
#include "core/market/market_levels.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/tables/order_tables.h"

namespace {
constexpr int photoSets = 9;
constexpr int anyKind = -1, fuelKind = 0;
constexpr int discountLevelOffset = -2;

/// For chats that name no car.
const OrderedMap<PhoneMessageType, OrderCar> usualCars{
    {PhoneMessageType::Repair, {.drawnRepairs = true}},
    {PhoneMessageType::Refit, {.burnsPetrol = true, .star = OrderCar::drawnStar}},
    {PhoneMessageType::BuyCar, {.star = 5, .drawnRepairs = true}},
    {PhoneMessageType::FindCar, {.onlyNamed = true}},
    {PhoneMessageType::CarRace, {.burnsPetrol = true, .star = OrderCar::drawnStar}},
};

// Without repairs in the recipe, the car keeps what `CarStock::Make` gave it. A drawn list
// replaces that, while single repairs are added to it, and `RandomOpePos` runs once the list is
// complete.
void addRepairs(CarData& car, const OrderCar& recipe) {
    if (recipe.repairs.empty() && recipe.repairLists.empty()) return;
    if (!recipe.repairLists.empty()) {
        // A drawn model may be electric and have no engine to service. A story's car gets its whole list.
        const CarConfiguration* model = GameData::AllCarConfigurationDic.find(car.Type);
        int kind = recipe.look.model.empty() && model ? model->CarType : fuelKind;
        car.AllOpeList = GameData::GetOpeListById(drawOne(recipe.repairLists), kind);
    }
    for (OpeType type : recipe.repairs) car.AllOpeList.emplace_back(std::make_shared<OpeData>())->Type = type;
    car.RandomOpePos();
}

CarPtr carThatLooks(const OrderCar::Look& look, bool drawnRepairs = false) {
    CarPtr car = CarStock::Make(look.model, drawnRepairs);
    if (look.colour > 0) car->ColorIndex = look.colour;
    return car;
}

void follow(const OrderCar& recipe, MessageItem& order) {
    int kind = recipe.burnsPetrol ? fuelKind : anyKind;
    order.CarType =
        recipe.look.model.empty() ? Messages::GetRandomUnlockedCar(kind, 0, recipe.noSuperCar) : recipe.look.model;
    // Such an order gets a model but no `SelfCar`.
    if (recipe.onlyNamed) return;

    order.SelfCar = carThatLooks({order.CarType, recipe.look.colour}, recipe.drawnRepairs);
    CarData& car = *order.SelfCar;
    // With `noStar`, the star from `CarStock::Make` stays.
    if (recipe.star != OrderCar::noStar) car.CarStar = Market::GetRandomCarStar(recipe.star, -1, -1);
    car.TrumpIndex = recipe.king;
    addRepairs(car, recipe);
    if (PartPtr part = GameData::PartDataAllDic.valueOr(recipe.part))  // the player has not paid for it
        car.CurPartDic[groupKey(part->Type)] = car.DefaultPartDic[groupKey(part->Type)] = part;
    for (const OrderCar::Look& look : recipe.furtherLooks) order.TempCars.push_back(carThatLooks(look));
    if (order.DialogGroup != SingleChat::overpricedCar) return;
    // The owner has paid 540,000 for a car that sells for 520,000, a loss of 20,000.
    car.BuyPrice = car.GetPrice = 540000;
    car.StaticSellPrice = 520000;
}

bool choosePlayersCar(MessageItem& order) {
    std::vector<CarPtr> cars;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->CanInSellOrder()) cars.push_back(car);
    if (cars.empty()) return false;
    // This points to the car in the player's stock and is no copy, so a change made through the
    // order reaches the player's car.
    order.SelfCar = drawOne(cars);
    order.CarBuyNum = std::to_string(order.SelfCar->BuyCarNum);
    order.CarType = order.SelfCar->Type;
    return true;
}

/// One whose market is open: on a card that first asks for coins or a race, no discount is of any use.
void chooseDiscountedModel(MessageItem& order) {
    constexpr int patience = 100;
    Saved<std::string> latest("ComPriceOffCar");
    // After 100 draws the last model stands, even if its market is closed. A model without a row
    // in `CurCarTypeGldDic` is accepted at once.
    for (int draw = 0; draw < patience; ++draw) {
        order.CarType = Messages::GetRandomUnlockedCar(anyKind, discountLevelOffset, false, latest);
        const CurGLD* level = GameData::CurCarTypeGldDic.find(order.CarType);
        if (!level || MarketLevels::isOpen(*level)) break;
    }
    // Stored only after the loop, so that each draw avoids the model of the previous discount and
    // not the one just rejected.
    latest = order.CarType;
}
}

bool chooseOrderCar(MessageItem& order) {
    if (order.Type == PhoneMessageType::SellCar) {
        if (!choosePlayersCar(order)) return false;
    } else if (order.Type == PhoneMessageType::PriceOff) {
        chooseDiscountedModel(order);
    } else if (const OrderCar* own = GameData::orderCars.find(order.DialogGroup)) {
        follow(*own, order);
    } else if (const OrderCar* usual = usualCars.find(order.Type)) {
        follow(*usual, order);
    }
    // Discounts, races and orders without a model keep the `BgIndex` they had.
    bool hasPhotos = order.Type != PhoneMessageType::PriceOff && order.Type != PhoneMessageType::CarRace;
    if (hasPhotos && !order.CarType.empty()) order.BgIndex = drawBetween(1, photoSets);
    return true;
}
