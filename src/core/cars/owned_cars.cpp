#include "core/cars/car_save_data.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/store/record_file.h"
#include "core/tasks/tasks.h"
#include "engine/core/log.h"
#include "engine/data/afresh.h"
#include <climits>

/// These types were once sold as plain cars and are now king cars only.
static bool isRetired(const CarPtr& car) {
    return !car->IsKingCar() && (car->Type == "1035000" || car->Type == "1036000" || car->Type == "1042000");
}

int CarSaveData::CarsInBarnSlots() const {
    auto takesSlot = [](auto& entry) { return !entry.second->IsKingCar() && entry.second->GetChanel == 0; };
    return int(std::ranges::count_if(AllCarDic, takesSlot));
}

void CarSaveData::afterReading() {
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
    SaveData = record;
    if (record->AllCarDic.eraseIf(isRetired) > 0) SaveCarRecord();
    return true;
}

void GameData::SaveCarRecord() { saveRecordFile(CarRecordFile, toJson(*SaveData)); }

void GameData::BuyCar(CarPtr pCar) {
    if (!pCar) return logs::error("传入的车数据不能为空！注意检查!");

    // A counter that was not moved on, or a save whose counter is behind, must not cost the player a car.
    auto isTaken = [&](int number) { return SaveData->AllCarDic.valueOr(std::to_string(number), pCar) != pCar; };
    while (isTaken(SaveData->CarNum) && SaveData->CarNum < INT_MAX) ++SaveData->CarNum;
    pCar->BuyCarNum = SaveData->CarNum;

    if (pCar->IsKingCar() && pCar->CarStar) pCar->CarStar->Years = pCar->CarStar->Km = 0;
    if (!pCar->IsKingCar() && pCar->GetChanel != 0 && SaveData->CarsInBarnSlots() < Barn::OpenPortCount())
        pCar->GetChanel = 0;

    SaveData->AllCarDic[std::to_string(pCar->BuyCarNum)] = pCar;
    SaveCarRecord();
    ZubEvents::GetNewCarAc(pCar);

    if (pCar->IsKingCar() && !Tasks::EnableCarKing()) {
        Tasks::SetEnableCarKing(true);
        Tasks::UpdateCarKingBtn();
    }
}
