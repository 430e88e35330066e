#include "core/rewards/goals.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/selling/sell_yard.h"
#include <algorithm>

namespace {
constexpr const char* carOfTheUpdate = "1035000";

bool dayIsDue() { return GameData::ComLoginTime.get() < GameData::Today(); }

bool paysGiftedCar(const MixRewardGld& goal) {
    return std::ranges::count(goal.RewardList, carOfTheUpdate, &RewardData::AssetId) > 0 &&
           GameData::GiveGoldenLandoverState != 0;
}
}

const OrderedMap<int, MixRewardGld>& Goals::Table(int kind) {
    if (GameData::MixLoginRewardDic.empty()) GameData::InitMixReward();
    switch (kind) {
    case level: return GameData::MixLevelUpRewardDic;
    case sales: return GameData::MixChallengeRewardDic;
    case orders: return GameData::MixOrderRewardDic;
    default: return InLaterWeek() ? GameData::MixLoginCycleDic : GameData::MixLoginRewardDic;
    }
}

bool Goals::HasClaimable(int kind) {
    if (kind == login) return dayIsDue();
    return std::ranges::any_of(Table(kind), [kind](auto& entry) {
        const MixRewardGld& goal = entry.second;
        // The points do not wait for a level's celebration, as the rows do.
        if (kind == level) return Popularity::CarPopularityLevel() >= goal.TargetNum && !IsClaimed(goal);
        return IsClaimable(goal) && !paysGiftedCar(goal);
    });
}

bool Goals::HasAnyClaimable() {
    return HasClaimable(login) || HasClaimable(level) || HasClaimable(sales) || HasClaimable(orders);
}

bool Goals::InLaterWeek() { return GameData::LoginDay > daysAWeek || (GameData::LoginDay == daysAWeek && dayIsDue()); }

int Goals::CurrentDay() {
    int claims = std::max(GameData::LoginDay.get(), 0);
    return claims % daysAWeek == 0 && !dayIsDue() ? claims : claims % daysAWeek;
}

int Goals::DaysUntil(int day) {
    int ahead = day - CurrentDay();
    return ahead < 0 || dayIsDue() ? ahead : ahead + 1;
}

const MixRewardGld* Goals::ClaimDay() {
    const MixRewardGld* gift = dayIsDue() ? Table(login).find(CurrentDay()) : nullptr;
    if (!gift) return nullptr;
    GameData::ComLoginTime = GameData::Today();
    GameData::LoginDay += 1;
    return gift;
}

int Goals::Progress(const MixRewardGld& goal) {
    if (goal.Type == level) return SellYard::CurLevel;
    return goal.Type == sales ? GameData::GetMixCarTotalSellNum : GameData::MixOrderFinishNum;
}

bool Goals::IsClaimable(const MixRewardGld& goal) { return Progress(goal) >= goal.TargetNum && !IsClaimed(goal); }

bool Goals::IsHidden(const MixRewardGld& goal) { return goal.Type == orders && paysGiftedCar(goal); }

bool Goals::Claim(const MixRewardGld& goal) {
    if (!IsClaimable(goal)) return false;
    goal.GainState() = 1;
    return true;
}
