#pragma once
#include "core/records.h"
#include "core/tables/rent_tables.h"
#include "engine/core/class_wide.h"

/// Renting cars out: who stands on which slot, what falls due, and what happens on the road. No sheet fills its
/// tables, so in the shipped game nothing ever does.
struct Rent {
    enum State { home, renting, bonusWaits, eventWaits };  ///< of `CarData::RentState`
    enum Lock { alwaysOpen, byVideo, byPopularity };       ///< of `RentSlotData::LockType`
    enum EventKind { reward = 1, penalty };                ///< of `RentEventData::RewardType`
    static constexpr const char* RentOfflineTimeKey = "CarRentOfflineTimeKey";
    static constexpr int mostMinutesAway = 30;  ///< that are paid

    static inline ClassWide<bool> ShouldRefresh;  ///< rents are being counted second by second
    static inline ClassWide<bool> ShouldSave;     ///< a car has changed: the ticker saves before the frame ends

    // Slots
    static CarPtr carOn(const RentSlotData& slot);  ///< null when free; a car that is no longer owned is struck out
    static bool earns(const CarData& car);
    static std::vector<CarPtr> spareCars();  ///< the best earner first
    /// In the order of the list. The table is cut off at the second slot that popularity has yet to open.
    static std::vector<RentSlotData*> slotsToShow();
    static int GetUiOderWeight(const RentSlotData& slot);

    static void StartRent(RentSlotData& slot, CarData& car);  ///< in place of a car, it takes over the running period
    static void EndRent(const RentSlotData& slot);
    static void resume(CarData& car);  ///< after its bonus or its event
    static void unlockByVideo(const RentSlotData& slot);

    // Time
    static bool endIfExpired(const RentSlotData& slot);  ///< the day that a video has bought is over
    /// The Gold of a period that is over, and the next one begins. The caller pays.
    static std::optional<int> takeDueRent(RentSlotData& slot, const CarData& car);
    static const RentSlotData* drawRentEvent();  ///< stops a renting car with an event, or gives it a bonus
    static const RentEventData* eventOf(const CarData& car);  ///< null while the table is empty

    // Absence
    static bool OfflineTimeInited();
    static DateTime GetOfflineTime();
    static void SetOfflineTime(DateTime time, bool clear = false);
    static int64_t secondsAway();  ///< 0 while no time is stored
    static int earnedAway(const CarData& car);
};
