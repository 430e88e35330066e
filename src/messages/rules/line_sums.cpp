#include "messages/rules/line_sums.h"
#include "core/cars/repair.h"
#include "core/messages/single_chats.h"
#include "core/popularity.h"
#include "core/tables/order_tables.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"
#include <algorithm>

namespace {
const MessageItem& order() { return *Messages::CurMessage; }

float listPrice() { return float(GameData::CarReallyPrice(order().CarType)); }
float orderCarPrice() { return order().SelfCar ? float(GameData::CarReallyPrice(*order().SelfCar)) : listPrice(); }

float repairSum() {
    const CarData& car = *order().SelfCar;
    float sum = 0;
    for (const OpePtr& operation : car.AllOpeList) {
        const auto* prices = GameData::AllCarPreparingTypeGLDDic.find(int(operation->Type));
        if (prices && operation->Type != OpeType::Ignition)
            sum += prices->CarLevelPirceDic.valueOr(car.configuration().Level);
    }
    return sum;
}

/// Twice the price of the new parts that cash buys. Those from the player's shelf have cost him none, and come at any
/// price by videos, boxes and races: all of them together bring no more than a car of his level costs.
float partsSum() {
    const CarPtr& car = order().SelfCar;
    float bought = 0, fromShelf = 0;
    for (auto& [group, part] : Repair::PartChangeDic) {
        if (!part || part->GetCurrencyKey() != ZubKeys::GoldKey) continue;
        bool wasOwned = car && std::ranges::count(car->ShelfParts, part->Id);
        (wasOwned ? fromShelf : bought) += 2 * float(part->CostValue);
    }
    return bought + std::min(fromShelf, float(Popularity::GetCurPopGld()->ShelfPartsCash));
}

float baseOf(SumOf sum) {
    switch (sum) {
    case SumOf::one: return 1;
    case SumOf::price: return listPrice();
    case SumOf::worth: return orderCarPrice();
    case SumOf::market: return float(order().GetCurGLD().CurPrice);
    case SumOf::sale: return float(LineRules::salePrice());
    case SumOf::work: return repairSum();
    case SumOf::parts: return partsSum();
    case SumOf::bill: return float(Messages::TotalScore);
    case SumOf::reward: return float(order().RewardDic.valueOr(ZubKeys::GoldKey));
    case SumOf::halfATopUp: return float(Popularity::GetCurPopGld()->GiveCash / 2);
    }
    return 0;
}

float valueOf(const LineFacts& facts) { return facts.factor * baseOf(facts.of); }

/// The sum that the line has for that use, if any.
const LineFacts* sumFor(LineFacts::Use use, const std::string& line) {
    const LineFacts* facts = GameData::lineFacts.find(line);
    return facts && facts->use == use ? facts : nullptr;
}

/// A plain sum counts from the player's choice on. The parts of a refit are forgotten with the next one, so their price
/// is fixed as soon as a key shows it.
BillMoment momentOf(SumOf sum) {
    if (sum == SumOf::one) return BillMoment::choice;
    return sum == SumOf::parts ? BillMoment::button : BillMoment::bubble;
}

constexpr float usualTip = 0.1f, salePremium = 1.2f;  // of the list price
}

void noteBill(const std::string& line, BillMoment now) {
    if (const LineFacts* bill = sumFor(LineFacts::Use::bill, line); bill && momentOf(bill->of) == now)
        Messages::TotalScore = truncateToInt(valueOf(*bill));
}

std::optional<float> cashInBubble(const std::string& line) {
    if (sumFor(LineFacts::Use::bill, line)) return float(Messages::TotalScore);
    const LineFacts* cash = sumFor(LineFacts::Use::cash, line);
    return cash ? std::optional(valueOf(*cash)) : std::nullopt;
}

std::optional<float> cashOnButton(const std::string& targetLine) {
    const LineFacts* bill = sumFor(LineFacts::Use::bill, targetLine);
    return bill ? std::optional(valueOf(*bill)) : cashInBubble(targetLine);
}

int LineRules::salePrice() { return truncateToInt(listPrice() * salePremium); }

RedPack LineRules::redPackOf(const DialogLine& line) {
    const LineFacts* pay = sumFor(LineFacts::Use::pay, line.Id);
    if (!pay) return {order().CarType.empty() ? 0 : listPrice() * usualTip};
    bool buysCar = pay->factor < 0 && order().Type == PhoneMessageType::BuyCar;
    return {.amount = valueOf(*pay),
            .isBooked = pay->of != SumOf::sale,
            .isCarPrice = buysCar && line.Id != SingleChat::forgottenPrice};
}
