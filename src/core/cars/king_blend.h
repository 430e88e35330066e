#pragma once
#include "core/cars/king_cars.h"

/// The cars that the player has put up for one king car. Nothing of it is saved.
class KingBlend {
public:
    explicit KingBlend(const CarKingGld& king);

    const std::vector<std::string> slotTypes;  ///< the car type that each slot takes
    std::vector<CarPtr> cars;                  ///< by slot; null in an empty one

    std::vector<CarPtr> candidates(size_t slot) const;  ///< owned, fitting, and in no slot yet
    int filled() const;                                 ///< a car counts only while it is owned
    int needed() const;
    bool complete() const { return filled() >= needed(); }
    void consumeCars();

private:
    const CarKingGld& king;
};

/// Makes a blended or bought king car the player's, with all that follows from it.
void crownKingCar(const CarPtr& car);
/// The owned car of that row, with the parts that it has got since; else a new one, only to be looked at.
CarPtr kingCarToShow(const CarKingGld& king);
/// The level, or the day of logging in, that gives this king car; none when no goal of its kind does.
std::optional<int> goalThatGives(const CarKingGld& king);
