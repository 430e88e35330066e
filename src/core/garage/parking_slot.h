#pragma once
#include "core/records.h"
#include "core/tables/car_tables.h"
#include "engine/data/afresh.h"
#include "engine/data/saved.h"
#include <deque>

/// A place for one car in the yard, the barn or the showroom. Its state lives in the key store.
struct ParkingSlot {
    enum : int { locked = -1, open = 0 };

    const int Index;             ///< from 0; the sheet's `spaceGld.Index` counts from 1
    const CarSpaceGld spaceGld;  ///< its price and the level it needs
    Saved<int> State;

    bool withinReach() const;  ///< the player's level is high enough to buy it

protected:
    ParkingSlot(int index, const CarSpaceGld& row, const char* stateKey);
};

/// The slots of one kind, built on first use and anew with each launch. References to them stay valid.
template<class Slot> class SlotTable {
public:
    explicit SlotTable(CarSpaceType kind) : kind(kind) {
        onEveryLaunch([this] { slots.clear(); });
    }

    std::deque<Slot>& operator()() {
        if (slots.empty())
            for (const CarSpaceGld& row : CarSpaceGld::allOfKind(kind)) slots.emplace_back(int(slots.size()), row);
        return slots;
    }

private:
    CarSpaceType kind;
    std::deque<Slot> slots;
};
