/*
 * Loads, saves and extends the player's car record. InitCarRecord has ReadCarRecord fill SaveData;
 * cars of types that the sheets lack move to unknownCars, which SaveCarRecord merges back whenever
 * it writes. BuyCar picks a number that is free in both sets, stores the car and saves before it
 * tells the listeners.
 */
#include "core/cars/car_save_data.h"
#include "core/cars/car_types.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/store/record_file.h"
#include "core/tasks/tasks.h"
#include "engine/core/log.h"
#include "engine/data/afresh.h"

static bool isRetired(const CarPtr& car) { return !car->isKingCar() && isKingOnly(car->Type); }

/// The player's cars of types that this build's sheets lack. No room could show them, so they stand in the file alone,
/// until a build that knows them reads it.
static CarSaveData::Cars unknownCars = afresh(unknownCars);

static bool isUnknown(const CarPtr& car) { return car && !GameData::AllCarConfigurationDic.has(car->Type); }

static void setUnknownCarsApart(CarSaveData& record) {
    unknownCars.clear();
    auto setApart = [](const std::string& number, const CarPtr& car) {
        logs::warning(formatText("{0}: the sheets lack the type \"{1}\" of car {2}; it stays in the file, unseen",
                                 GameData::CarRecordFile, car->Type, number));
        unknownCars[number] = car;
    };
    for (auto& [number, car] : record.AllCarDic)
        if (isUnknown(car)) setApart(number, car);
    record.AllCarDic.eraseIf(isUnknown);
    for (auto& [slot, car] : record.AllSellCarDic)
        if (isUnknown(car)) {
            // This map is keyed by slot, so the car's own number becomes the key; the slot itself
            // stays, emptied.
            setApart(std::to_string(car->BuyCarNum), car);
            car = nullptr;
        }
    // Offers are not the player's yet, so they are dropped without being kept for the file.
    for (auto& [level, offers] : record.MarketCarDic)
        for (auto& [space, car] : offers)
            if (isUnknown(car)) car = nullptr;
}

int CarSaveData::carsInBarnSlots() const {
    auto takesSlot = [](auto& entry) { return !entry.second->isKingCar() && entry.second->GetChanel == 0; };
    return int(std::ranges::count_if(AllCarDic, takesSlot));
}

void CarSaveData::afterReading() {
    // carsInBarnSlots and isRetired dereference each car unchecked, so null entries must go.
    AllCarDic.eraseIf([](const CarPtr& car) { return !car; });
}

std::shared_ptr<CarSaveData> GameData::SaveData = afresh(SaveData);

void GameData::InitCarRecord() {
    InitDialogGld();
    InitColorGld();
    InitRefitGld();
    InitRentData();
    if (!SaveData && !openRecordFile(CarRecordFile, toJson(CarSaveData()), ReadCarRecord))
        SaveData = std::make_shared<CarSaveData>();
}

bool GameData::ReadCarRecord(const std::string& pContent) {
    auto record = std::make_shared<CarSaveData>();
    if (!fromJson(pContent, *record, CarRecordFile)) return false;
    // SaveCarRecord copies from SaveData, so the new record must be in place before the save
    // below.
    SaveData = record;
    setUnknownCarsApart(*record);
    if (record->AllCarDic.eraseIf(isRetired) > 0) SaveCarRecord();
    return true;
}

void GameData::SaveCarRecord() {
    // Works on a copy, so that the unknown cars reach the file but never the maps in memory.
    CarSaveData whole = *SaveData;
    for (auto& [number, car] : unknownCars)
        if (!whole.AllCarDic.has(number)) whole.AllCarDic[number] = car;
    saveRecordFile(CarRecordFile, toJson(whole));
}

void GameData::BuyCar(CarPtr pCar) {
    if (!pCar) return logs::error("传入的车数据不能为空！注意检查!");

    // A counter that was not moved on, or a save whose counter is behind, must not cost the player a car.
    auto isTaken = [&](const std::string& number) {
        // A missing number yields pCar itself and so counts as free, as does a number this very
        // car already holds. With CarNum 7 and other cars at 7 and 8, the loop stops at 9.
        return SaveData->AllCarDic.valueOr(number, pCar) != pCar || unknownCars.has(number);
    };
    while (isTaken(std::to_string(SaveData->CarNum))) ++SaveData->CarNum;
    pCar->BuyCarNum = SaveData->CarNum;

    if (pCar->isKingCar() && pCar->CarStar) pCar->CarStar->Years = pCar->CarStar->Km = 0;
    // Channel 0 marks a car that takes a barn slot. With 4 slots taken and 5 ports open, a car
    // from another channel moves in; with 5 taken it keeps its channel.
    if (!pCar->isKingCar() && pCar->GetChanel != 0 && SaveData->carsInBarnSlots() < Barn::openPortCount())
        pCar->GetChanel = 0;

    SaveData->AllCarDic[std::to_string(pCar->BuyCarNum)] = pCar;
    SaveCarRecord();
    ZubEvents::GetNewCarAc(pCar);

    if (pCar->isKingCar() && !Tasks::EnableCarKing()) {
        Tasks::setEnableCarKing(true);
        Tasks::UpdateCarKingBtn();
    }
}
