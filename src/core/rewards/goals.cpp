/*
 * Decides which daily gifts and one-time goals can be claimed, and records the claims. The days
 * depend on `LoginDay`, a count of claims, together with `ComLoginTime`, the day of the last one.
 * The other goals compare `Progress` with their target and keep their own claimed mark.
 */
#include "core/rewards/goals.h"
#include "core/cars/special_cars.h"
#include "core/clock_ahead.h"
#include "core/popularity.h"
#include "core/selling/sell_yard.h"
#include <algorithm>

namespace {
bool dayIsDue() { return !wasToday(GameData::ComLoginTime); }

// True once the player has been given the gift car and this goal would hand it out too;
// `hasClaimable` then skips the goal.
bool paysGiftedCar(const MixRewardGld& goal) {
    return std::ranges::count(goal.RewardList, SpecialCar::gift, &RewardData::AssetId) > 0 &&
           GameData::GiveGoldenLandoverState != 0;
}
}

const OrderedMap<int, MixRewardGld>& Goals::table(int kind) {
    if (GameData::MixLoginRewardDic.empty()) GameData::InitMixReward();
    switch (kind) {
    case level: return GameData::MixLevelUpRewardDic;
    case sales: return GameData::MixChallengeRewardDic;
    case orders: return GameData::MixOrderRewardDic;
    default: return inLaterWeek() ? GameData::MixLoginCycleDic : GameData::MixLoginRewardDic;
    }
}

bool Goals::hasClaimable(int kind) {
    if (kind == login) return dayIsDue();
    return std::ranges::any_of(table(kind), [kind](auto& entry) {
        const MixRewardGld& goal = entry.second;
        // The points do not wait for a level's celebration, as the rows do.
        if (kind == level) return Popularity::CarPopularityLevel() >= goal.TargetNum && !isClaimed(goal);
        return isClaimable(goal) && !paysGiftedCar(goal);
    });
}

bool Goals::hasAnyClaimable() {
    return hasClaimable(login) || hasClaimable(level) || hasClaimable(sales) || hasClaimable(orders);
}

// The seventh claim does not switch the table at once: the first week stays until the next day is
// due.
bool Goals::inLaterWeek() { return GameData::LoginDay > daysAWeek || (GameData::LoginDay == daysAWeek && dayIsDue()); }

int Goals::currentDay() {
    int claims = std::max(GameData::LoginDay.get(), 0);
    // After 3 claims this is 3, the index of the fourth day. After 7 it stays 7 until a new day is
    // due, then turns to 0.
    return claims % daysAWeek == 0 && !dayIsDue() ? claims : claims % daysAWeek;
}

int Goals::daysUntil(int day) {
    int ahead = day - currentDay();
    // Once today's gift is taken, `currentDay` already points at the next one, so one day is
    // added: that gift is 1 day away.
    return ahead < 0 || dayIsDue() ? ahead : ahead + 1;
}

const MixRewardGld* Goals::claimDay() {
    // Must be looked up before the two fields change, since both the table and the day index
    // follow from them.
    const MixRewardGld* gift = dayIsDue() ? table(login).find(currentDay()) : nullptr;
    if (!gift) return nullptr;
    GameData::ComLoginTime = GameData::Today();
    GameData::LoginDay += 1;
    return gift;
}

int Goals::Progress(const MixRewardGld& goal) {
    if (goal.Type == level) return SellYard::CurLevel;
    return goal.Type == sales ? GameData::GetMixCarTotalSellNum : GameData::MixOrderFinishNum;
}

bool Goals::isClaimable(const MixRewardGld& goal) { return Progress(goal) >= goal.TargetNum && !isClaimed(goal); }

bool Goals::isHidden(const MixRewardGld& goal) { return goal.Type == orders && paysGiftedCar(goal); }

bool Goals::claim(const MixRewardGld& goal) {
    if (!isClaimable(goal)) return false;
    goal.GainState() = 1;
    return true;
}
