/*
 * Turns a kind and a sheet number into a slot, opens it if it is locked, then raises the events of
 * its room and reports it. The new state is written first, so a listener that counts open slots
 * already includes this one.
 */
#include "core/garage/slot_unlock.h"
#include "core/analytics.h"
#include "core/garage/barn.h"
#include "core/garage/showroom.h"
#include "core/selling/sell_yard.h"
#include "engine/data/text.h"

namespace {
template<class Slot> ParkingSlot* slotAt(std::deque<Slot>& slots, int index) {
    // Number 1 arrives as index 0, while number 0 arrives as -1 and gives null.
    return index >= 0 && index < int(slots.size()) ? &slots[index] : nullptr;
}
}

ParkingSlot* findSlot(CarSpaceType kind, int number) {
    switch (kind) {
    case CarSpaceType::Sell: return slotAt(SellYard::AllCarSellPortDic(), number - 1);
    case CarSpaceType::Barn: return slotAt(Barn::AllCarBarnPortDic(), number - 1);
    case CarSpaceType::Show: return slotAt(Showroom::AllCarRefitPortDic(), number - 1);
    }
    return nullptr;
}

bool unlockSlot(CarSpaceType kind, int number) {
    ParkingSlot* slot = findSlot(kind, number);
    if (!slot || slot->State != ParkingSlot::locked) return false;
    slot->State = ParkingSlot::open;
    switch (kind) {
    case CarSpaceType::Sell:
        SellYard::UpdateSellCarPortAc(slot->Index);
        // Reported by index, so the slot with sheet number 3 is sent as 2.
        Analytics::SendEvent(formatText("Unlock_sell_car_lot_{0}", slot->Index));
        break;
    case CarSpaceType::Barn:
        Barn::UpdateCarBarnUIAc();
        Barn::BarnRedPoint();
        Analytics::SendEvent(formatText("Unlock_store_car_lot_{0}", slot->Index));
        break;
    case CarSpaceType::Show:
        Showroom::slotOpenedAc();
        Analytics::SendEvent(formatText("Unlock_show_car_lot_{0}", slot->Index));
        break;
    }
    return true;
}
