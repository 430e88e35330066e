/*
 * Remembers which king cars have been obtained and tells whether others can be blended. The
 * obtained state is a saved number for each type and row, apart from the owned cars, so it
 * outlasts the car itself. `hasCarsFor` joins the checks: the row must be of the blended kind, not
 * yet obtained, open by `blendState` and supplied by `blendProgress`.
 */
#include "core/cars/king_cars.h"
#include "core/cars/car_save_data.h"
#include "core/cars/special_cars.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/popularity.h"
#include "core/selling/sell_yard.h"
#include "core/tasks/tasks.h"
#include "engine/data/text.h"
#include <algorithm>

namespace {
constexpr int reunionEdition = 100, reunionLevel = 13;

// The saved state is found again only by this key, so a changed format would make obtained king
// cars count as new.
Saved<int> stateOf(const std::string& carid, int type) {
    return Saved<int>(formatText("tCarKingState_{0}_{1}", carid, type));
}

int ownedToBlend(const std::string& type) {
    return int(std::ranges::count_if(GameData::SaveData->AllCarDic,
                                     [&](auto& owned) { return KingCars::fitsSlot(*owned.second, type); }));
}
}

bool KingCars::isBlended(const CarKingGld& king) {
    return king.UnlockType == "获得前一级王牌车" || king.UnlockType == "获得前一级Plomek";
}

int KingCars::GetCarKingState(const std::string& carid, int type) { return stateOf(carid, type); }

void KingCars::SetCarKingState(const std::string& carid, int type, int state) {
    stateOf(carid, type) = state;
    if (state == 1) Tasks::UpdateAchievementAc(GameAchievementType::GetCarKing);
}

bool KingCars::isObtained(const CarKingGld& king) { return GetCarKingState(king.CarId, king.TypeId) == 1; }

int KingCars::obtainedCount() {
    return int(std::ranges::count_if(GameData::AllCarKingTypeDic, [](auto& row) { return isObtained(row.second); }));
}

int KingCars::obtainedCount(const std::string& carLevel) {
    int count = 0;
    for (auto& [key, king] : GameData::AllCarKingTypeDic) {
        const CarConfiguration* model = GameData::AllCarConfigurationDic.find(king.CarId);
        count += model && model->Level == carLevel && isObtained(king);
    }
    return count;
}

// The king cars are checked first, so a player who lacks both is told of them. A type without a
// level row asks for no popularity.
KingCars::Blend KingCars::blendState(const CarKingGld& king) {
    if (obtainedCount(king.UnlockTypeLevel) < king.UnlockTypeNum) return Blend::needsKingCars;
    const CurGLD* level = GameData::CurCarTypeGldDic.find(king.CarId);
    return level && Popularity::CarPopularityLevel() < level->CurGroupID ? Blend::needsPopularity : Blend::open;
}

KingCars::Progress KingCars::blendProgress(const CarKingGld& king) {
    std::vector<std::string> needed = king.NeedCarList();
    int cars = 0, types = 0;
    for (const std::string& type : needed) {
        int owned = ownedToBlend(type);
        cars += owned;
        types += owned > 0;
    }
    // With several types listed, each must be there, so types count instead of cars. If 3 are
    // needed from A, B and C, four cars of A give `cars` 4 but only one type, which is not ready;
    // if only A is listed, they are enough.
    return {cars, (needed.size() > 1 ? types : cars) >= king.NeedCarNum};
}

std::vector<std::string> KingCars::blendSlots(const CarKingGld& king) {
    std::vector<std::string> slots = king.NeedCarList();
    // A single listed type means several cars of the same one: `NeedCarNum` 3 gives three slots. A
    // negative number would turn into a huge size, hence the lower bound of 0.
    if (slots.size() == 1) slots.assign(std::max(king.NeedCarNum, 0), king.CarId);
    return slots;
}

// King cars are kept out, so that none is used up in a blend. A car without a star row has 0 stars
// and fits nowhere.
bool KingCars::fitsSlot(const CarData& car, const std::string& slotType) {
    return car.Type == slotType && !car.isKingCar() && car.Stars() == 5;
}

bool KingCars::hasCarsFor(const CarKingGld& king) {
    return isBlended(king) && !isObtained(king) && blendState(king) == Blend::open && blendProgress(king).ready;
}

bool KingCars::hasCarsForABlend() {
    return std::ranges::any_of(GameData::AllCarKingTypeDic, [](auto& row) { return hasCarsFor(row.second); });
}

// The conditions are read anew at each call, so a player who gets the car below the level has the
// story wait for a later call.
void KingCars::checkReunionStory() {
    if (GameData::Abtest_GP_ABCTest == 0 && SellYard::CurLevel >= reunionLevel &&
        GetCarKingState(SpecialCar::conceptCar, reunionEdition) == 1)
        Messages::addStoryOnce(SingleChat::reunion);
}
