/*
 * Gathers the player's cars for blending one king car, and brings a finished king car into the
 * stock. `KingBlend` only points at owned cars, which stay in the stock until `consumeCars`
 * removes them.
 */
#include "core/cars/king_blend.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/rewards/goals.h"
#include "core/shop/shop.h"
#include <algorithm>

// `cars` takes its size from `slotTypes`, which must therefore stay declared before it. The row is
// kept by reference and has to outlive the blend.
KingBlend::KingBlend(const CarKingGld& king)
    : slotTypes(KingCars::blendSlots(king)), cars(slotTypes.size()), king(king) {}

std::vector<CarPtr> KingBlend::candidates(size_t slot) const {
    std::vector<CarPtr> found;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (KingCars::fitsSlot(*car, slotTypes.at(slot)) && !std::ranges::count(cars, car)) found.push_back(car);
    return found;
}

int KingBlend::filled() const {
    return int(std::ranges::count_if(cars, [](const CarPtr& car) { return car && CarStock::owns(*car); }));
}

int KingBlend::needed() const { return king.CarId == SpecialCar::conceptCar ? int(slotTypes.size()) : king.NeedCarNum; }

void KingBlend::consumeCars() {
    // The slot is emptied before its car is removed. `remove` passes over empty slots and cars no
    // longer owned.
    for (CarPtr& car : cars) CarStock::remove(std::exchange(car, nullptr));
}

void crownKingCar(const CarPtr& car) {
    // Comes first, because it sets the state that `checkReunionStory` reads.
    CarStock::keep(car);
    KingCars::checkReunionStory();
    Shop::AddKingCarAc(car->Type);
}

CarPtr kingCarToShow(const CarKingGld& king) {
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->Type == king.CarId && car->TrumpIndex == king.TypeId) return car;
    return CarStock::makeKing(king);
}

std::optional<int> goalThatGives(const CarKingGld& king) {
    auto& levels = Goals::table(Goals::level);  // loads the days as well
    bool byLevel = king.UnlockType == KingCars::byLevel;
    auto isTheKing = [&](const RewardData& line) { return line.AssetId == king.CarId && line.Order == king.TypeId; };
    std::optional<int> found;
    // The last match wins. For days the result is `Id` plus one, so 6 becomes 7.
    for (auto& [id, goal] : byLevel ? levels : GameData::MixLoginRewardDic)
        if (std::ranges::any_of(goal.RewardList, isTheKing)) found = byLevel ? goal.TargetNum : goal.Id + 1;
    return found;
}
