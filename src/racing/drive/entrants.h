#pragma once
#include "core/records.h"
#include "racing/drive/statistics.h"

/// Somebody on the grid, before the race is set up.
struct Entrant {
    CarPtr car;         ///< what is shown
    std::string paint;  ///< "#RRGGBB" in place of the car's own colour, or empty
    CarFigures figures;
    Rundo::RacerDetails details;
};

CarFigures figuresOf(const CarData& car);  ///< with its fitted parts
Entrant enterPlayer(const CarPtr& car);
/// A challenge is run against real models of the player's class, any other race against the rivals' sheet.
std::vector<Entrant> drawOpponents(const CarData& playersCar, int count, bool challenge);
std::string nameKeyFor(const std::string& avatar);  ///< always the same one for a woman's face, and for a man's
/// Puts one of them on a slot. An opponent gets a driver; `matchRivals` then sets them all on the player.
Rundo::Statistics& addRacer(Race& race, const Entrant& entrant, const flat::Pose& slot, bool isPlayer);
void matchRivals(Race& race, const Racer& player, AiDifficulty difficulty);
