/*
 * Answers what the barn holds and has room for by counting over the owned cars and the slot table
 * on each call, so no total has to be kept in step. Slot states are stored, while the car shown on
 * a slot is dealt out afresh by `parkCars`, which has to run again after cars or slots change.
 * `markCarsSeen` clears the same flag that `wantsAttention` and `hasNewKing` read.
 */
#include "core/garage/barn.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "engine/data/text.h"
#include <algorithm>
#include <utility>

CarBarnPort::CarBarnPort(int index, const CarSpaceGld& row)
    : ParkingSlot(index, row, "CarBarnPortKey_{0}"),
      UnLockRedPoint(formatText("CarBarnUnLockRedPointKey_{0}", index), -1) {}

int Barn::CarBarnCarNum() {
    return int(std::ranges::count_if(GameData::SaveData->AllCarDic,
                                     [](auto& owned) { return owned.second->GetChanel == CarStock::bought; }));
}

int Barn::openPortCount() {
    return int(std::ranges::count_if(AllCarBarnPortDic(), [](auto& slot) { return slot.State == ParkingSlot::open; }));
}

bool Barn::IsBarnFull() { return CarBarnCarNum() >= openPortCount(); }

bool Barn::canGrow() {
    return std::ranges::any_of(AllCarBarnPortDic(),
                               [](auto& slot) { return slot.State == ParkingSlot::locked && slot.withinReach(); });
}

bool Barn::wantsAttention() {
    return IsBarnFull() ||
           std::ranges::any_of(GameData::SaveData->AllCarDic, [](auto& owned) { return owned.second->IsAlerts; });
}

bool Barn::hasNewKing() {
    return std::ranges::any_of(GameData::SaveData->AllCarDic,
                               [](auto& owned) { return owned.second->isKingCar() && owned.second->IsAlerts; });
}

void Barn::markCarsSeen() {
    bool anyWasNew = false;
    // `|=` does not short-circuit, so the exchange clears the flag on every car even after one was
    // found new.
    for (auto& [number, car] : GameData::SaveData->AllCarDic) anyWasNew |= std::exchange(car->IsAlerts, false);
    if (anyWasNew) GameData::SaveCarRecord();
    BarnRedPoint();
}

void Barn::parkCars() {
    std::deque<CarPtr> waiting;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->GetChanel == CarStock::bought && !car->isKingCar()) waiting.push_back(car);
    for (CarBarnPort& place : AllCarBarnPortDic()) {
        place.SelfCarData = nullptr;
        // With slots open, locked, open and cars A and B, A goes to the first and B to the third;
        // a slot left over keeps null.
        if (place.State != ParkingSlot::open || waiting.empty()) continue;
        place.SelfCarData = waiting.front();
        waiting.pop_front();
    }
}

bool Barn::offersRefit(const CarData& car) {
    constexpr std::array takeNoParts{SpecialCar::sled, SpecialCar::conceptCar, SpecialCar::enduranceRacer};
    return car.Stars() == 5 && !std::ranges::count(takeNoParts, car.Type);
}
