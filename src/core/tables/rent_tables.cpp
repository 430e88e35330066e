/*
 * Decides whether a rent slot is closed and builds the text keys of rent events.
 */
#include "core/tables/rent_tables.h"
#include "core/clock_ahead.h"
#include "core/tables/loading.h"

TABLE(AllRentSlotDic);
TABLE(AllRentEventDic);

bool RentSlotData::IsLocked() const {
    if (LockType == 0) return false;
    if (LockType == 1) {
        limitWait(UnlockTime(), days);
        // Without a saved time the default of 1990 applies, so the slot starts locked.
        return UnlockTime() < GameData::NowTime();
    }
    // Reaching the price is enough: at 50, a popularity of 49 is still locked.
    return ZubKeys::GetCurrency(ZubKeys::PopKey) < float(Price);
}

std::string RentEventData::GetNameKey() const { return formatText("txt_rent_event_title_{0}", Id); }

std::string RentEventData::GetBtnTxtKey(int pBtnIndex) const {
    return formatText("txt_rent_event_btn_{0}_{1}", Id, pBtnIndex);
}
