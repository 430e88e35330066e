/*
 * Works out what an offered car costs and turns a bought one into the player's property. The price
 * functions build on each other: listed repairs give the repair cost, which with the discount
 * factor gives the inspected price, the profit and the bill. They change nothing, whereas keep
 * stores the car and then updates the customer's order, the tutorial and the discount order.
 */
#include "market/rules/purchase.h"
#include "core/cars/car_stock.h"
#include "core/events.h"
#include "core/garage/barn.h"
#include "core/market/market.h"
#include "core/market/market_levels.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/tables/progress_tables.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "market/rules/offers.h"
#include <cmath>

namespace {
constexpr int scoreOfBestBargain = 2;
constexpr float bestBargain = 0.5f, usualBargain = 0.8f;
constexpr float guessedRepairPrice = 1000;

void finishLesson(const CarData& car) {
    // Read once, so the new step set by one line cannot trigger the next.
    int step = GameData::CurFtueStep;
    if (step == Offers::CheckFtueStep1) GameData::CurFtueStep = TutorialStep::firstRepair;
    if (step == Offers::CheckFtueStep2) GameData::CurFtueStep = TutorialStep::secondRepair;
    if (step == Offers::CheckFtueStep3) {
        GameData::FtueCar_86000 = std::to_string(car.BuyCarNum);
        GameData::CurFtueStep = TutorialStep::thirdRepair;
    }
}
}

std::vector<OpePtr> Purchase::repairs(const CarData& car) {
    std::vector<OpePtr> listed = car.AllOpeList;
    // Works on a copy: the car keeps its ignition fault, but no report lists it and no price
    // counts it.
    std::erase_if(listed, [](const OpePtr& repair) { return repair->Type == OpeType::Ignition; });
    return listed;
}

float Purchase::repairPrice(const CarData& car, OpeType type) {
    const CarPreparingTypeGLD* prices = GameData::AllCarPreparingTypeGLDDic.find(int(type));
    // A repair without a table row costs nothing.
    return prices ? prices->CarLevelPirceDic.valueOr(car.configuration().Level) : 0;
}

float Purchase::repairCost(const CarData& car) {
    float sum = 0;
    for (const OpePtr& repair : repairs(car)) sum += repairPrice(car, repair->Type);
    return sum;
}

float Purchase::priceInspected(const CarData& car) {
    // Repairs dearer than the car leave 0, not a negative price. Asking 10800 with repairs of 1500
    // and a factor of 0.5 gives 9300 * 0.5 = 4650.
    return std::trunc(std::max(float(car.BuyPrice) - repairCost(car), 0.f) * factor(car.Type));
}

float Purchase::Profit(const CarData& car) { return float(GameData::CarReallyPrice(car)) - priceInspected(car); }

float Purchase::deposit(const CurGLD& level) { return float(level.CurPrice) * MarketLevels::CarDeposit; }

float Purchase::taskFactor(const std::string& carType) {
    return Tasks::CarSaleTask.appliesTo(carType) ? Tasks::CarSaleTask.discount.get() : 1;
}

float Purchase::factor(const std::string& carType) {
    // During a bargain the discount order is ignored altogether, not multiplied in.
    if (!Messages::CurMessage || Messages::CurMessage->DialogGroup != SingleChat::bargain) return taskFactor(carType);
    return Messages::TotalScore == scoreOfBestBargain ? bestBargain : usualBargain;
}

Purchase::Bill Purchase::billFor(const CarData& car) {
    float factor = Purchase::factor(car.Type), asked = float(car.BuyPrice);
    float deposit = Purchase::deposit(GameData::CurCarTypeGldDic.at(car.Type));
    // Without an inspection the player pays for the car as if it had no faults.
    float cut = car.IsECD ? repairCost(car) : 0;
    float guessedCut = car.IsECD ? guessedRepairPrice * float(repairs(car).size()) : 0;
    bool sentByCustomer = Messages::CurMessage && Messages::CurMessage->Type == PhoneMessageType::FindCar;

    float price = std::max((asked - cut) * factor, 0.f);
    // The deposit comes off only if one was paid: a price of 8500 with a deposit of 1000 leaves
    // 7500 to pay.
    float pay = std::max(sentByCustomer || Market::withoutDeposit ? price : price - deposit, 0.f);
    float estimate = factor * (asked - (Market::withoutDeposit ? 0 : deposit) - guessedCut);
    // The guess takes 1000 per repair. If two repairs really cost 2500, an asking price of 10000
    // and a deposit of 1000 give an estimate of 7000 but only 6500 to pay, and the lower figure
    // counts.
    return {.needed = std::min(estimate, pay), .pay = pay, .price = int(price)};
}

void Purchase::keep(const CarPtr& car) {
    // Asked once, before NowBuyCount rises, so that the channel and the count follow the same
    // answer.
    bool forDiscountOrder = Tasks::CarSaleTask.appliesTo(car->Type);
    car->IsAlerts = true;
    car->InRepair = GameData::FtueFinished();  // a launch then leads to the workshop; the yard would clear it away
    // Customers send the player here past a full garage, and the shop, opened at the market, may fill it.
    if (forDiscountOrder || Barn::IsBarnFull()) car->GetChanel = CarStock::forOrder;
    CarStock::keep(car);
    if (const MessagePtr& order = Messages::CurMessage; order && order->Type == PhoneMessageType::FindCar) {
        order->CarBuyNum = std::to_string(car->BuyCarNum);
        Messages::saveWork();
    }
    finishLesson(*car);
    if (forDiscountOrder) Tasks::CarSaleTask.NowBuyCount += 1;
    ZubEvents::UpdateCoinCarStateAc(car->Type);
    // Not announced during the tutorial or while a customer's message is open.
    if (car->InRepair && !Messages::CurMessage) ZubEvents::BuySceneGetCarAc(car);
}
