/*
 * Spends and refills firework charges, counts launches towards the car, and draws the look and the
 * cash of each firework. The counts and the refill clock live in `GameData`, so `launch` and
 * `refill` both change charges through `AddFireworks`, which tells the listeners.
 */
#include "core/activities/fireworks.h"
#include "core/analytics.h"
#include "core/cars/special_cars.h"
#include "core/clock_ahead.h"
#include "core/draws.h"
#include "core/game_data.h"
#include "core/rewards/rewards.h"
#include "core/zub_keys.h"

namespace {
constexpr int cashPrizes[] = {88, 888, 8888};
constexpr float chanceOfCash = 0.5f;
}

RewardData Fireworks::prize() {
    return {.AssetType = ZubKeys::CarKey, .Order = 0, .AssetId = SpecialCar::gift, .AssetAmount = 1};
}

bool Fireworks::isWon() { return GameData::FireworksPlayNum >= GameData::FireworksRewardNum; }

void Fireworks::AddFireworks(int pCount) {
    int before = GameData::CurFireworks;
    GameData::CurFireworks += pCount;
    // The refill clock starts only when a full stock is broken into. Below that it already runs,
    // and a restart would throw away the time waited so far.
    if (pCount < 0 && before == GameData::MaxFireworksCount) GameData::FireworksDateTime = GameData::NowTime();
    if (pCount != 0) CountChangeAc();
}

RefillState Fireworks::refill() {
    int missing = GameData::MaxFireworksCount - GameData::CurFireworks;
    if (missing <= 0) return {};
    limitWait(GameData::FireworksDateTime, 0);
    Refilled refilled = refillSince(GameData::FireworksDateTime, missing, GameData::FireworksFillTime);
    if (refilled.units > 0) {
        // The clock is moved first, because `AddFireworks` raises `CountChangeAc` and listeners
        // should find count and clock in step.
        GameData::FireworksDateTime = refilled.clock;
        AddFireworks(refilled.units);
    }
    return refilled.state;
}

bool Fireworks::launch() {
    Analytics::SendEvent("fireworks_click");
    AddFireworks(-1);
    // Equality lets just one launch win, while `isWon` stays true for later ones too.
    bool wins = (GameData::FireworksPlayNum += 1) == GameData::FireworksRewardNum;
    FireworksPlayedAc();
    if (!wins) return false;
    Analytics::SendEvent("Get_fireworks_award");
    Rewards::grant(prize());
    prizeIsUntold = true;
    return true;
}

int Fireworks::drawFirework(int kinds) {
    std::vector<int>& bag = *FireworkList;
    // A new bag is filled only once the old one is used up, so three kinds give 0,0,1,1,2,2 and
    // each appears twice in six draws. `kinds` must be at least 1.
    if (bag.empty())
        for (int kind = 0; kind < kinds; ++kind) bag.insert(bag.end(), 2, kind);
    auto drawn = bag.begin() + world().random.whole(0, int(bag.size()));
    int kind = *drawn;
    bag.erase(drawn);
    return kind;
}

int Fireworks::dropCash() {
    if (GameData::FireworksPlayNum == GameData::FireworksRewardNum) return 0;  // that one brings the car
    int amount = world().random.share() < chanceOfCash ? drawOne(cashPrizes) : 0;
    if (amount > 0) Rewards::grant({.AssetType = ZubKeys::GoldKey, .AssetAmount = amount});
    Analytics::SendEventByDic("fireworks_tap", {{"award", std::to_string(amount)}});
    return amount;
}
