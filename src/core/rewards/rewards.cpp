/*
 * Adds reward lines to the player's stores, choosing the store by `AssetType`. Each line's amount
 * is first multiplied by the rate in the options, which also carry the labels for reports. The
 * list version grants line by line and gathers the cars made.
 */
#include "core/rewards/rewards.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/events.h"
#include "core/money.h"
#include "core/rewards/energy.h"
#include "core/zub_keys.h"

namespace {
constexpr int sellGoal = 2, orderGoal = 3;

void report(const std::string& kind, int amount, const GrantOptions& options) {
    if (kind == ZubKeys::GemKey && !options.gemPosition.empty())
        Analytics::SendEventByDic("Coin_get", {{"position", options.gemPosition}, {"number", std::to_string(amount)}});
    Money::report(kind, amount, options.label);
}
}

Rewards::Cars Rewards::grant(const RewardData& line, const GrantOptions& options) {
    const std::string& kind = line.AssetType;
    int amount = line.AssetAmount * options.rate;
    Cars cars;
    if (kind == ZubKeys::GoldKey || kind == ZubKeys::GemKey) {
        Money::addUnbooked(kind, amount);
        report(kind, amount, options);
    } else if (kind == ZubKeys::DriveOilKey) {
        Energy::Add(kind, amount);
        // Cash, gems and fuel are reported; tickets, cards, parts and skins are not.
        report(kind, amount, options);
    } else if (kind == ZubKeys::RvTicketKey || kind == ZubKeys::CardRepairKey || kind == ZubKeys::CardBrokenKey) {
        Money::addUnbooked(kind, amount);
    } else if (kind == ZubKeys::Card5StarCarKey) {
        Money::addUnbooked(kind, amount, line.AssetId);
    } else if (kind == ZubKeys::RefitKey) {
        GameData::SetPartAmount(line.AssetId, GameData::GetPartAmount(line.AssetId) + amount);
        ZubEvents::RefitRefreshItemAc();  // the shop may lie above the tuning screen, which has it on the bill
    } else if (kind == ZubKeys::DialogSkinKey) {
        GameData::HaveNewDialogSkin += 1;
        // `Order` serves as the skin's number here, while for cars it is the king variant.
        GameData::SetDialogSkinUnlockState(line.Order, 1);
    } else if (kind == ZubKeys::CarKey) {
        // One separate car for each unit, stored at once and also returned to the caller.
        for (int made = 0; made < amount; ++made)
            CarStock::keep(cars.emplace_back(CarStock::makeReward(line.AssetId, line.Order, options.usedCars)));
    }
    // Raised for every line, even one whose kind matched no branch, and after the stores have
    // changed.
    granted(line, options);
    return cars;
}

Rewards::Cars Rewards::grant(const std::vector<RewardData>& lines, const GrantOptions& options) {
    Cars cars;
    for (const RewardData& line : lines)
        for (auto& car : grant(line, options)) cars.push_back(car);
    return cars;
}

GrantOptions Rewards::forLoginDay() { return {.label = "登录奖励", .gemPosition = "七日登录"}; }

GrantOptions Rewards::forGoal(int goalType) {
    // The numbers match `Goals::sales` and `Goals::orders`; any other type gets the label for
    // levels.
    return {.label = goalType == sellGoal ? "挑战奖励" : goalType == orderGoal ? "订单奖励" : "冲级奖励"};
}
