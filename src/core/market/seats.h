#pragma once
#include "core/cars/market_item.h"
#include "core/store/save_wide.h"
#include "core/tables/car_tables.h"
#include "engine/core/class_wide.h"
#include <map>

/// The seats of the older form of the market, one for each row of the sheet of parking slots. A seat is locked, waits
/// for a car, or holds one. All functions mean the market that is selected on the level map, and store at once.
struct MarketSeats {
    using Seats = std::vector<CarMarketItem>;
    static constexpr int RVPlayedCount = 5;  ///< every so many swaps of a seat bring a car in good shape
    static constexpr int minutesEmpty = 10;

    static int CurLevel();  ///< from 0
    static std::vector<std::string> CarTypeList();
    /// By market. The first read for the selected one draws and stores the cars that its seats lack.
    static std::map<int, Seats>& GameCardDatas();
    static Seats& seats() { return GameCardDatas().at(CurLevel()); }

    static CarSpaceState GetCarSpaceState(int index);  ///< as stored: `UnLock` means that it has never changed
    static void SetCarSpaceState(int index, CarSpaceState state);
    static CarSpaceState SpaceState(int seat);  ///< as it counts: `UnLock` only for a locked seat
    static const CarSpaceGld& rowOf(int seat);
    static int CarNum();  ///< seats that hold a car, or are due to get one

    static Saved<int> ChangeCarRVCount(int seat);  ///< swaps in the running cycle; shared by all markets
    static bool countSwap(int seat);               ///< true for the one that ends a cycle

    /// Puts a new car on the seat. False, and nothing changes, when the market offers no model.
    static bool drawCar(int seat, bool inGoodShape = false);
    static bool drawCarOfType(int seat, const std::string& type);  ///< false unless the market offers it
    static void ExitRefrushCar();                                  ///< fills all empty seats
    /// Makes the seat's car the player's and the next to be repaired, and empties the seat. The caller takes the price.
    static CarPtr handOver(int seat);

private:
    static inline SaveWide<std::map<int, Seats>> m_GameCardDatas;
};
