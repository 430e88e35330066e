/*
 * Keeps each rent in two records that point at each other: the slot stores its car's number, and
 * the car stores its rent state and slot id. Starting, ending and expiry change both, and the
 * car's state goes through `setState`, which also asks for a save. `takeDueRent` pays a period and
 * opens the next, while `drawRentEvent` puts a car into a waiting state that `resume` ends.
 * Periods run on the game clock, absence and video unlocks on `GameData::NowTime`.
 */
#include "core/garage/rent.h"
#include "core/cars/car_stock.h"
#include "core/draws.h"
#include "core/game_config.h"
#include "core/store/player_prefs.h"
#include "engine/core/log.h"
#include <algorithm>
#include <cmath>

namespace {
float now() { return float(world().clocks.game); }

void setState(CarData& car, Rent::State state, std::string slot) {
    car.SetRentState(state, slot);
    Rent::ShouldSave = true;
}
}

CarPtr Rent::carOn(const RentSlotData& slot) {
    std::string number = slot.InUseCar();
    CarPtr car = CarStock::find(number);
    // Asking can write: a number whose car is not found is cleared here, even through a const
    // slot.
    if (!car && !number.empty()) slot.InUseCar() = "";
    return car;
}

bool Rent::earns(const CarData& car) { return car.RentState == renting || car.RentState == bonusWaits; }

std::vector<CarPtr> Rent::spareCars() {
    std::vector<CarPtr> cars;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->RentSlot.empty()) cars.push_back(car);
    std::ranges::stable_sort(cars, std::greater(), &CarData::GetRentPrice);
    return cars;
}

std::vector<RentSlotData*> Rent::slotsToShow() {
    std::vector<RentSlotData*> slots;
    int outOfReach = 0;
    for (auto& [id, slot] : GameData::AllRentSlotDic) {
        // The cut comes in table order, before the sort, so slots after the second locked
        // popularity slot are left out even if they are open.
        if (slot.LockType == byPopularity && slot.IsLocked() && ++outOfReach > 1) break;
        slots.push_back(&slot);
    }
    std::ranges::stable_sort(slots, {}, [](const RentSlotData* slot) { return GetUiOderWeight(*slot); });
    return slots;
}

int Rent::GetUiOderWeight(const RentSlotData& slot) {
    static const OrderedMap<int, int> ofLock{{byVideo, 10'000}, {byPopularity, 20'000}};
    static const OrderedMap<int, int> ofState{{bonusWaits, 1'000}, {eventWaits, 2'000}, {renting, 3'000}};
    constexpr int ofLocked = 1'000'000, ofFree = 100'000;
    CarPtr car = carOn(slot);
    // Smaller comes first. An open popularity slot with index 3 gets 3 + 20,000 + 1,000 = 21,003
    // when its car waits with a bonus, and 3 + 20,000 + 100,000 = 120,003 when it is free; a lock
    // adds 1,000,000.
    return slot.Index + (slot.IsLocked() ? ofLocked : 0) + ofLock.valueOr(slot.LockType) +
           (car ? ofState.valueOr(car->RentState) : ofFree);
}

void Rent::StartRent(RentSlotData& slot, CarData& car) {
    // `EndRent` finds the old car through `InUseCar`, so it has to run before the new number is
    // written.
    if (carOn(slot)) EndRent(slot);
    else slot.RewardTime = now() + slot.RewardDuration;
    slot.InUseCar() = std::to_string(car.BuyCarNum);
    setState(car, renting, slot.Id);
}

void Rent::EndRent(const RentSlotData& slot) {
    if (CarPtr car = carOn(slot)) setState(*car, home, "");
    slot.InUseCar() = "";
}

// A car whose slot expired while a bonus waited has an empty `RentSlot`, and so goes home.
void Rent::resume(CarData& car) { setState(car, car.RentSlot.empty() ? home : renting, car.RentSlot); }

void Rent::unlockByVideo(const RentSlotData& slot) { slot.UnlockTime() = GameData::NowTime() + days; }

bool Rent::endIfExpired(const RentSlotData& slot) {
    if (slot.LockType != byVideo || slot.InUseCar() == "" || !slot.IsLocked()) return false;
    if (CarPtr car = carOn(slot)) setState(*car, car->RentState == bonusWaits ? bonusWaits : home, "");
    slot.InUseCar() = "";
    return true;
}

std::optional<int> Rent::takeDueRent(RentSlotData& slot, const CarData& car) {
    if (!earns(car) || now() <= slot.RewardTime) return {};
    // Counted from now, not from the old due time, so a late call pays one period and not several.
    slot.RewardTime = now() + slot.RewardDuration;
    return truncateToInt(std::floor(slot.RewardDuration * float(car.GetRentPrice()) / float(minutes)));
}

const RentSlotData* Rent::drawRentEvent() {
    std::vector<const RentSlotData*> candidates;
    for (auto& [id, slot] : GameData::AllRentSlotDic)
        if (CarPtr car = carOn(slot); car && car->RentState == renting) candidates.push_back(&slot);
    if (candidates.empty()) return nullptr;

    const RentSlotData* slot = drawOne(candidates);
    CarPtr car = carOn(*slot);
    auto& events = GameData::AllRentEventDic;
    bool stops = world().random.share() > GameConfig::Instance().RentEventProbability && !events.empty();
    if (stops) {
        car->RentEvent = drawOne(events).first;
        logs::info(formatText("租车随机事件id {0}", car->RentEvent));
    }
    setState(*car, stops ? eventWaits : bonusWaits, car->RentSlot);
    return slot;
}

const RentEventData* Rent::eventOf(const CarData& car) {
    auto& events = GameData::AllRentEventDic;
    if (const RentEventData* event = events.find(std::max(car.RentEvent, 1))) return event;
    return events.empty() ? nullptr : &events.begin()->second;
}

bool Rent::OfflineTimeInited() { return ZubPlayerPrefs::HasKey(RentOfflineTimeKey); }

DateTime Rent::GetOfflineTime() { return Saved<DateTime>(RentOfflineTimeKey); }

void Rent::SetOfflineTime(DateTime time, bool clear) {
    if (clear) ZubPlayerPrefs::DeleteKey(RentOfflineTimeKey);
    else ZubPlayerPrefs::SetString(RentOfflineTimeKey, time.text());
}

int64_t Rent::secondsAway() {
    // A default `DateTime` stands for no stored time; a clock set back would give a negative span,
    // which becomes 0.
    return GetOfflineTime() == DateTime() ? 0 : std::max<int64_t>(GameData::NowTime() - GetOfflineTime(), 0);
}

int Rent::earnedAway(const CarData& car) {
    // Whole minutes are paid: a price of 20 and an absence beyond the cap give 20 * 30 = 600.
    return car.GetRentPrice() * int(std::min<int64_t>(secondsAway() / minutes, mostMinutesAway));
}
