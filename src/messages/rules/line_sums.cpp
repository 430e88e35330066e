#include "messages/rules/line_sums.h"
#include "core/cars/repair.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"
#include <algorithm>

namespace {
const MessageItem& order() { return *Messages::CurMessage; }

float one() { return 1; }
float listPrice() { return float(GameData::CarReallyPrice(order().CarType)); }
float marketPrice() { return float(order().GetCurGLD().CurPrice); }
float salePrice() { return float(LineRules::salePrice()); }
float score() { return float(Messages::TotalScore); }
float reward() { return float(order().RewardDic.valueOr(ZubKeys::GoldKey)); }
float halfTopUp() { return float(Popularity::GetCurPopGld()->GiveCash / 2); }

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

/// Twice the price of the parts that the latest refit bought with cash.
float partsSum() {
    float sum = 0;
    for (auto& [group, part] : Repair::PartChangeDic)
        if (part && part->GetCurrencyKey() == ZubKeys::GoldKey) sum += 2 * float(part->CostValue);
    return sum;
}

struct Sum {
    float factor;
    float (*base)();
    std::vector<std::string> lines;

    float value() const { return factor * base(); }
};

const Sum* ruleFor(const std::vector<Sum>& table, const std::string& line) {
    auto found = std::ranges::find_if(table, [&](const Sum& sum) { return std::ranges::count(sum.lines, line) > 0; });
    return found == table.end() ? nullptr : &*found;
}

// clang-format off
/// The same on the button and in the bubble that it leads to.
const std::vector<Sum> offers{
    {1,     orderCarPrice, {"S_Beatles_6_5", "R_Car_sell2_3_4", "S_Golf_R_3_2", "R_Car_sell2_5_1", "R_Car_order_4_1"}},
    {1.2f,  orderCarPrice, {"S_Beatles_6_4"}},
    {0.1f,  listPrice,     {"S_Balvo_Civic_3_2", "R_Car_order_2_1", "S_Huge_Fit_3_2", "S_Huracan_1_6"}},
    {0.8f,  listPrice,     {"S_Dont_chat_2_1"}},
    {1,     repairSum,     {"S_Mini_1_22"}},
    {1,     marketPrice,   {"R_Car_Lumbra1_2_1"}},
    {23000, one,           {"S_Balvo_AE86_3_5"}},
    {35000, one,           {"S_Balvo_AE86_3_4"}},
};
const std::vector<Sum> onButtonsOnly{
    {1, partsSum, {"S_911_1_22"}},
};
const std::vector<Sum> inBubblesOnly{
    {1, score,         {"S_911_1_22"}},
    {1, orderCarPrice, {"S_Mustang_5_1", "S_R8_1_13"}},
    {1, salePrice,     {"R_Car_Lumbra2_2_2", "R_Car_order2_3_2"}},
    {1, reward,        {"R_Car_Discount_2_3", "R_Car_Discount_1_4"}},
};

const std::vector<Sum> redPacks{
    {0.2f,    listPrice,     {"S_Mustang_4_5"}},
    {0.3f,    listPrice,     {"S_Supra_Ilvane_3_3"}},
    {1,       listPrice,     {"S_Balvo_Civic_4_4"}},
    {-0.8f,   listPrice,     {"S_Dont_chat_2_4"}},
    {1,       score,         {"S_Audi_A6_4_6", "S_86_3_4", "S_911_1_24", "S_Crash_4S_6_3", "S_Mini_1_25"}},
    {1,       repairSum,     {"R_Car_Lumbra3_3_3", "S_Civic_Wash_3_4", "S_Dunmarsh_end_3_7", "S_Fat_Fix_brz86_2_7",
                              "S_Dunmarsh_god_4_2", "R_Winter_Games_3_2"}},
    {100000,  one,           {"S_Fix_Jesko_3_4"}},
    {-540000, one,           {"S_R8_1_10"}},
    {10000,   one,           {"S_Benz_S680_1_20", "S_Model3_4_2"}},
    {1,       partsSum,      {"S_GTR_4_3", "S_Modify_86_3_5"}},
    {1,       orderCarPrice, {"S_Mustang_5_5", "S_Beatles_6_7", "R_Car_order_5_1", "S_Benz_S680_1_23"}},
    {1.2f,    orderCarPrice, {"S_Beatles_6_6"}},
    {0.8f,    orderCarPrice, {"S_Supra_Ilvane_4_2"}},
    {1,       halfTopUp,     {"S_Buy_Jesko_3_5"}},
};
const std::vector<Sum> redPacksOfSales{
    {1, salePrice, {"R_Car_Lumbra2_3_3", "R_Car_order2_4_1"}},
};
const std::vector<Sum> redPacksForCars{
    {-1,     marketPrice,   {"R_Car_Lumbra1_2_7"}},
    {-1,     orderCarPrice, {"R_Car_sell2_6_2", "S_Golf_R_4_1", "R_Car_sell2_5_3"}},
    {-23000, one,           {"S_Balvo_AE86_3_7"}},
    {-35000, one,           {"S_Balvo_AE86_3_6"}},
};
// clang-format on
constexpr float usualTip = 0.1f, salePremium = 1.2f;  // of the list price

std::optional<float> cashInText(const std::vector<Sum>& ownRules, const std::string& line) {
    const Sum* rule = ruleFor(ownRules, line);
    if (!rule) rule = ruleFor(offers, line);
    return rule ? std::optional(rule->value()) : std::nullopt;
}
}

std::optional<float> cashInBubble(const std::string& line) { return cashInText(inBubblesOnly, line); }
std::optional<float> cashOnButton(const std::string& targetLine) { return cashInText(onButtonsOnly, targetLine); }
float orderCarPrice() { return order().SelfCar ? float(GameData::CarReallyPrice(*order().SelfCar)) : listPrice(); }

int LineRules::salePrice() { return truncateToInt(listPrice() * salePremium); }

RedPack LineRules::redPackOf(const DialogLine& line) {
    if (const Sum* rule = ruleFor(redPacks, line.Id)) return {rule->value()};
    if (const Sum* rule = ruleFor(redPacksOfSales, line.Id)) return {.amount = rule->value(), .isBooked = false};
    if (const Sum* rule = ruleFor(redPacksForCars, line.Id)) return {.amount = rule->value(), .isCarPrice = true};
    return {order().CarType.empty() ? 0 : listPrice() * usualTip};
}
