#pragma once
#include "core/records.h"
#include <functional>

/// Where the player comes out of a refit. Values of `Barn::RefitState`.
enum class AfterRefit { barnList = -1, showroom = 0, customer = 0 };  // the customer's chat leads on by itself
/// Which list opens in the yard after a look at a car. Values of `GameData::GotoRepairPos`.
enum class AfterLook { barnList, kingCars, noList };
/// Whether the price of a car in the market is less by the deposit.
enum class Deposit { paid, none };

/// The way into a room that must know what it is entered for. It carries all that the room reads:
///     GameManager::EnterScene(RoomVisit::refit(car, AfterRefit::showroom));
struct RoomVisit {
    SceneId scene;
    std::function<void()> prepare = [] {};  ///< notes it for the room; `EnterScene` does so once the change is sure

    static RoomVisit repair(CarPtr car);
    static RoomVisit refit(CarPtr car, AfterRefit next);
    static RoomVisit look(CarPtr car, AfterLook next);  ///< at a car on the workshop's stand
    static RoomVisit view(CarPtr car, AfterLook next);  ///< of a car alone in the viewer
    static RoomVisit market(const std::string& carType, Deposit deposit);
    static RoomVisit marketForOrder(const std::string& carType, int colour = 0);  ///< 0: any
    static RoomVisit race(CarPtr car, const RaceLevel* level);                    ///< null: counts for no level
    static RoomVisit orderedRace(CarPtr car);  ///< counts for no level, and keeps nothing of the lobby's last choice
};
