#pragma once
#include "core/garage/parking_slot.h"

/// Opens a slot that was paid for, by its number in the sheet (from 1), and tells its room.
/// False when there is no such slot or it is open already.
bool unlockSlot(CarSpaceType kind, int number);
ParkingSlot* findSlot(CarSpaceType kind, int number);

/// The note for the popup that sells a slot, "_Popup/GameSellCarPortLockPopup". It reads it when it is created.
struct SlotOffer {
    static inline CarSpaceType Kind = afresh(Kind, CarSpaceType::Sell);
    static inline int Number = afresh(Number, 1);
};
