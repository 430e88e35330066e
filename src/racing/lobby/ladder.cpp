/*
 * Works out from the reached level, the player's popularity and the saved counts of wins what a
 * level on the map offers, and hands out its prize. A node's state builds on isOpen, so a level
 * can lie within reach and still be locked by popularity. claimPrize goes through offersPrize
 * first and then branches by the kind of prize into a car, a market or another reward. The car
 * list and marketFor serve the choice of a car for a race.
 */
#include "racing/lobby/ladder.h"
#include "core/analytics.h"
#include "core/cars/car_save_data.h"
#include "core/cars/car_stock.h"
#include "core/cars/king_cars.h"
#include "core/cars/special_cars.h"
#include "core/game_data.h"
#include "core/market/market_levels.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/popularity.h"
#include "core/rewards/rewards.h"
#include "core/tables/car_tables.h"
#include "core/tables/market_tables.h"
#include "core/zub_keys.h"

namespace {
constexpr int lastKing = 102, lastChapter = 12;
}

bool Ladder::isRace(const RaceLevel& level) {
    return level.m_RaceLevelType == RaceLevelType::AllCarLevel ||
           level.m_RaceLevelType == RaceLevelType::SpecifyCarLevel;
}

bool Ladder::waitsForWins(const RaceLevel& level) {
    // With 3 wins asked, a level with 2 saved wins still waits; the third ends it.
    return isRace(level) && GameData::levelRaceNum(level.LevelId) < level.DriverNumber;
}

void Ladder::passWonLevel() {
    const RaceLevel* level = GameData::AllRaceLevelDic.find(GameData::GetLevelId());
    if (level && isRace(*level) && !waitsForWins(*level)) GameData::UpdateLevelId(level->LevelId, level->NextLevelId);
}

std::string Ladder::winningPlaces(const RaceLevel& level) {
    return level.WinRank == 1 ? texts::of("ui_race_first_wins")
                              : formatText(texts::of("ui_race_first_x_win"), level.WinRank);
}

bool Ladder::isOpen(const RaceLevel& level, int reached) {
    return (level.LevelId == 0 || level.LevelId <= reached) && Popularity::CarPopularityLevel() >= level.UnlockLevel;
}

Ladder::State Ladder::stateOf(const RaceLevel& level, int reached) {
    if (!isOpen(level, reached)) return locked;
    bool prizeWaits = isReward(level) && GameData::CanGetLevelReward(level.LevelId);
    // A reward level behind the reached one whose prize still waits comes out as passed + 1, which
    // is current; the sum relies on the order of the enum.
    return State((level.LevelId == reached ? current : passed) + prizeWaits);
}

bool Ladder::wasJustOpened(const RaceLevel& level, int reached) {
    // At reached 5 this is race level 5 or reward level 4: a reward level counts as new when the
    // level after it is reached.
    return isOpen(level, reached) && (isReward(level) ? level.LevelId + 1 == reached : level.LevelId == reached);
}

bool Ladder::offersPrize(const RaceLevel& level) {
    if (!level.m_RewardData || !GameData::CanGetLevelReward(level.LevelId)) return false;
    const RewardData& prize = *level.m_RewardData;
    if (prize.AssetType == marketPrize) {
        const CurGLD* market = GameData::CurCarTypeGldDic.find(prize.AssetId);
        return market && !MarketLevels::IsUnLock(market->LockOrder);
    }
    bool isKing = prize.AssetType == ZubKeys::CarKey && prize.Order >= 0;
    return !isKing || KingCars::GetCarKingState(prize.AssetId, prize.Order) != 1;
}

CarPtr Ladder::claimPrize(const RaceLevel& level) {
    if (!offersPrize(level)) return nullptr;
    const RewardData& prize = *level.m_RewardData;
    Analytics::SendEventByDic("Race_Challenge_Reward_Collected",
                              {{"race_challenge_id", std::to_string(GameData::GetLevelId())}});
    GameData::UpdateGetLevelReward(level.LevelId);
    if (prize.AssetType == ZubKeys::CarKey) return UnLockCar(prize.AssetId, prize.Order);
    if (prize.AssetType == marketPrize) MarketLevels::unlockAsGift(prize.AssetId);
    else Rewards::grant(prize);
    // A null result doesn't mean that nothing was given: an opened market or another reward ends
    // here too.
    return nullptr;
}

CarPtr Ladder::UnLockCar(const std::string& pType, int pTrumpType) {
    Analytics::SendEvent("Get_Car_Race_award");
    CarPtr car = CarStock::makeReward(pType, pTrumpType);
    CarStock::keep(car);
    if (GameData::Abtest_GP_ABCTest == 0 && pTrumpType == lastKing) Messages::AddMessageInQue(SingleChat::ending);
    return car;
}

bool Ladder::fitsClass(const CarData& car, const std::string& carClass) {
    return carClass.empty() || car.configuration().Level == carClass;
}

std::vector<CarPtr> Ladder::eligibleCars(const std::string& carClass) {
    std::vector<CarPtr> cars;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->IsClear() && car->Type != SpecialCar::sled && car->Stars() > 4) cars.push_back(car);
    // False sorts before true and the score is negated: for class A, cars of that class with 300
    // and 200 come before one of another class with 500.
    std::ranges::stable_sort(cars, {},
                             [&](auto& car) { return std::pair(!fitsClass(*car, carClass), -car->GetTotalScore()); });
    return cars;
}

const CurGLD* Ladder::marketFor(const std::string& carClass) {
    int chapter = std::min(Popularity::CarPopularityLevel(), lastChapter);
    for (auto& [type, market] : GameData::CurCarTypeGldDic) {
        const CarConfiguration* model = GameData::AllCarConfigurationDic.find(type);
        if (carClass.empty() ? market.CurGroupID == chapter : model && model->Level == carClass) return &market;
    }
    // Nothing matched. This can be null as well, so callers have to test the result.
    return GameData::CurCarTypeGldDic.find(SpecialCar::first);
}
