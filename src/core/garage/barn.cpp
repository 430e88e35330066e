#include "core/garage/barn.h"
#include "core/cars/car_stock.h"
#include "engine/data/text.h"
#include <algorithm>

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

bool Barn::wantsAttention() {
    return IsBarnFull() ||
           std::ranges::any_of(GameData::SaveData->AllCarDic, [](auto& owned) { return owned.second->IsAlerts; });
}
