#pragma once
#include "core/game_data.h"

struct CurGLD;
struct CarKingGld;
struct RaceLevel;
struct ParkingSlot;

/// What a player who wants all there is would like next, as far as the books tell.
struct Wishes {
    static constexpr int lastChapterWithOffers = 12;  ///< of the market: the cards after it only show king cars
    static const RaceLevel* nextRace();  ///< the reached one; null after the last, or without the player's level
    static bool canRace();               ///< he has a car for that
    static std::vector<std::string> toCollect();  ///< types that he lacks with five stars; one for the next race first
    static std::vector<std::string> toBuy();      ///< those, and types that are asked for; the most urgent first
    static CarPtr toSell();                    ///< none that a race, a blend or a stand needs, unless the barn is full
    static CarPtr toShow();                    ///< five stars, and on no stand yet
    static CarPtr toTune();                    ///< the car for the next race
    static PartPtr toFit(const CarData& car);  ///< the best part for a race that is worth its price to him
    static const CarKingGld* king();           ///< one that he can blend or buy at once
    static bool canSpare(double price);        ///< he can still buy his next cars
    static bool isCheap(const ParkingSlot& place);  ///< he can open it without noticing the price
    static bool roomForCars();                      ///< so he can in the barn
    static bool canOpen(const CurGLD& level);       ///< he has reached it, and can pay what its lock asks
};
