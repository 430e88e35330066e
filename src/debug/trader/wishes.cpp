/*
 * Works out from the saved game and the tables what the trader should go for next. The needs of
 * the next race and of a few blends are matched with his five-star cars, which splits them into
 * cars to keep and needs still open; buying and selling follow from that split. Other wishes weigh
 * a price against his money, with canSpare holding back enough for the next car. Nothing is stored
 * between calls, so the answers follow the state of the game, and a null or an empty list means
 * that there is nothing to wish for.
 */
#include "debug/trader/wishes.h"
#include "core/cars/car_save_data.h"
#include "core/cars/king_cars.h"
#include "core/garage/barn.h"
#include "core/market/market_levels.h"
#include "core/popularity.h"
#include "core/tables/car_tables.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "racing/lobby/ladder.h"
#include "refit/rules/part_lists.h"
#include "tasks/wanted_car.h"
#include <algorithm>

namespace {
constexpr int kingsAtATime = 2;  // for which he collects

/// One car of five stars: of a class for the races, or of a type for a blend.
struct Need {
    // One of the two is filled in; an empty type makes it a need for the race.
    std::string carClass, type;
    bool fits(const CarData& car) const {
        return type.empty() ? Ladder::fitsClass(car, carClass) : KingCars::fitsSlot(car, type);
    }
};

std::vector<Need> needs() {
    std::vector<Need> list;
    // The race comes first, so it gets the first pick of the cars and leads the list of types to
    // collect.
    if (auto race = Wishes::nextRace()) list.push_back({race->SpecifyLevel, ""});
    int kings = 0;
    for (auto& [type, variants] : GameData::AllCarKingGldDic)
        for (const CarKingGld& king : variants) {
            bool open = KingCars::isBlended(king) && KingCars::blendState(king) == KingCars::Blend::open;
            // A king is counted only if it is open and not obtained, as the tests before the count
            // end the condition. Of four such kings the first two pass and the others are skipped.
            if (!open || KingCars::isObtained(king) || ++kings > kingsAtATime) continue;
            for (const std::string& slot : KingCars::blendSlots(king)) list.push_back({"", slot});
        }
    return list;
}

/// The best first.
std::vector<CarPtr> fiveStarCars() {
    auto cars = Ladder::eligibleCars("");
    // The negated score puts the highest first, and cars with equal scores keep their order.
    std::ranges::stable_sort(cars, {}, [](auto& car) { return -car->GetTotalScore(); });
    return cars;
}

struct Collection {
    std::vector<CarPtr> kept;
    std::vector<Need> open;

    // Needs are served in order, each by the best car that fits. That car is then taken out, so it
    // cannot serve twice: with two slots of one type and a single such car, the second slot stays
    // open.
    Collection() {
        auto cars = fiveStarCars();
        for (const Need& need : needs()) {
            auto car = std::ranges::find_if(cars, [&](auto& each) { return need.fits(*each); });
            if (car == cars.end()) open.push_back(need);
            else {
                kept.push_back(*car);
                cars.erase(car);
            }
        }
    }
};
}

// The first level that still waits for wins decides. If his popularity is too low for it, the
// answer is null and no later level is tried.
const RaceLevel* Wishes::nextRace() {
    for (auto& [id, level] : GameData::AllRaceLevelDic)
        if (id >= GameData::GetLevelId() && Ladder::waitsForWins(level))
            return level.UnlockLevel <= Popularity::CarPopularityLevel() ? &level : nullptr;
    return nullptr;
}

bool Wishes::canRace() {
    auto race = nextRace();
    return race && std::ranges::any_of(Ladder::eligibleCars(race->SpecifyLevel),
                                       [&](auto& car) { return Ladder::fitsClass(*car, race->SpecifyLevel); });
}

std::vector<std::string> Wishes::toCollect() {
    std::vector<std::string> types;
    // Binding to a member keeps the whole temporary Collection alive during the loop. A type can
    // come up twice when two slots ask for it, and a class without a market is left out.
    for (const Need& need : Collection().open)
        if (!need.type.empty()) types.push_back(need.type);
        else if (auto market = Ladder::marketFor(need.carClass)) types.push_back(market->CarTypeID);
    return types;
}

std::vector<std::string> Wishes::toBuy() {
    std::vector<std::string> types = toCollect(), asked;
    // A task in another state, or one already complete, asks for nothing.
    if (Tasks::CarSaleTask.State == 1 && !Tasks::CarSaleTask.isComplete()) asked.push_back(Tasks::CarSaleTask.CarType);
    if (WantedCar::isOnOffer() && WantedCar::GameCoinCarTask) asked.push_back((*WantedCar::GameCoinCarTask)->CarType);
    bool lacksRaceCar = nextRace() && !canRace();
    types.insert(types.begin() + lacksRaceCar, asked.begin(), asked.end());
    return types;
}

// During the tutorial nothing is kept back but king cars. Later, cars on a stand are passed over
// too, and the first one that no need claims is sold. If all that remain are claimed, a full barn
// gives up the last of them and any other barn gives null.
CarPtr Wishes::toSell() {
    std::vector<CarPtr> kept;
    if (GameData::FtueFinished()) kept = Collection().kept;
    CarPtr last;
    for (auto& [number, car] : GameData::SaveData->AllCarDic) {
        if (car->isKingCar() || (car->IsShow && GameData::FtueFinished())) continue;
        if (!std::ranges::count(kept, car)) return car;
        last = car;
    }
    return Barn::IsBarnFull() ? last : nullptr;
}

CarPtr Wishes::toShow() {
    // The list is sorted, so this is the one with the highest score.
    for (auto& car : fiveStarCars())
        if (!car->IsShow) return car;
    return nullptr;
}

CarPtr Wishes::toTune() {
    auto race = nextRace();
    // Without a race the class is empty, as in fiveStarCars.
    auto cars = Ladder::eligibleCars(race ? race->SpecifyLevel : "");
    auto car = std::ranges::find_if(cars, [](auto& each) { return Barn::offersRefit(*each) && !each->isKingCar(); });
    return car == cars.end() ? nullptr : *car;
}

PartPtr Wishes::toFit(const CarData& car) {
    constexpr float shareOfCash = 0.2f;
    PartPtr best;
    for (PartType group : PartLists::categoriesOf(car, true)) {
        PartPtr fitted = car.CurPartDic.valueOr(groupKey(group));
        for (const PartPtr& part : PartLists::sorted(group)) {
            // An empty place counts as 0 stars, so any part with a star improves on it.
            bool faster = !part->AllScoreDic.empty() && part->Star > (fitted ? fitted->Star : 0);
            // A part he owns costs nothing. Another must be priced in gold, leave enough for the
            // next car and take at most a fifth of his gold: up to 10,000 out of 50,000.
            bool paid = PartLists::isOwned(*part) ||
                        (part->GetCurrencyKey() == ZubKeys::GoldKey && canSpare(part->CostValue) &&
                         float(part->CostValue) <= shareOfCash * ZubKeys::GetCurrency(ZubKeys::GoldKey));
            // Compares across all groups; with equal stars the part found first stays.
            if (faster && paid && (!best || part->Star > best->Star)) best = part;
        }
    }
    return best;
}

// The first that fits in table order wins, not the cheapest. One bought with gems needs just the
// price, while a blend must also be open, have its cars ready and leave enough gold.
const CarKingGld* Wishes::king() {
    double coins = ZubKeys::GetCurrency(ZubKeys::GemKey);
    for (auto& [type, variants] : GameData::AllCarKingGldDic)
        for (const CarKingGld& king : variants) {
            if (KingCars::isObtained(king)) continue;
            if (king.UnlockType == KingCars::byGems && coins >= king.UnlockMoney) return &king;
            bool open = KingCars::isBlended(king) && KingCars::blendState(king) == KingCars::Blend::open;
            if (open && canSpare(king.UnlockMoney) && KingCars::blendProgress(king).ready) return &king;
        }
    return nullptr;
}

// What is left must cover 1.3 times the first price of his chapter. If that is 10,000, he keeps
// 13,000, so out of 20,000 he can spare 7,000. The chapter is capped, since popularity may go
// beyond the last one with offers.
bool Wishes::canSpare(double price) {
    constexpr float carsToCome = 1.3f;
    int chapter = std::min(Popularity::CarPopularityLevel(), lastChapterWithOffers);
    double nextCar = GameData::AllCurGLDDic.at(chapter).front().CurPrice;
    return ZubKeys::GetCurrency(ZubKeys::GoldKey) - price >= carsToCome * nextCar;
}

// A quarter of his gold is the limit: with 40,000, a place for 10,000 still passes. Places priced
// in another currency never do.
bool Wishes::isCheap(const ParkingSlot& place) {
    constexpr float shareOfCash = 0.25f;
    const CarSpaceGld& row = place.spaceGld;
    return place.State == ParkingSlot::locked && place.withinReach() && row.MoneyType == ZubKeys::GoldKey &&
           float(row.Money) <= shareOfCash * ZubKeys::GetCurrency(ZubKeys::GoldKey);
}

bool Wishes::roomForCars() { return std::ranges::any_of(Barn::AllCarBarnPortDic(), isCheap); }

bool Wishes::canOpen(const CurGLD& level) {
    int reached = std::min(Popularity::CarPopularityLevel(), lastChapterWithOffers);
    // The chapter must be reached whatever the lock, so this goes before the kinds of lock.
    if (level.CurID <= 0 || level.CurGroupID > reached) return false;
    if (level.LockType == CurGLD::ByPopularity || level.LockType == CurGLD::ByVideo) return true;
    // A lock paid with gems also passes while still shut, if he has the gems for it.
    return MarketLevels::IsUnLock(level.LockOrder) ||
           (level.LockType == CurGLD::ByGems && ZubKeys::GetCurrency(ZubKeys::GemKey) >= level.LockMoney);
}
