/*
 * Ties a slot to its stored state and, when the row is marked `UnLock`, opens it if it is still
 * locked.
 */
#include "core/garage/parking_slot.h"
#include "core/popularity.h"
#include "engine/data/text.h"

ParkingSlot::ParkingSlot(int index, const CarSpaceGld& row, const char* stateKey)
    : Index(index), spaceGld(row), State(formatText(stateKey, index), int(locked)) {
    if (row.UnLock && State == locked) State = open;
}

bool ParkingSlot::withinReach() const { return Popularity::CarPopularityLevel() >= spaceGld.Popularity; }
