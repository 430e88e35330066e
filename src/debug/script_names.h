#pragma once
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "engine/script/script.h"

// How script words read what sheets and save hold. A name that is not there fails the script, and tells what is.
CarSaveData::Cars& ownedCars();  ///< fails before `boot`
std::string readCarType(ScriptLine& line);
PartPtr readPart(ScriptLine& line);
const CarKingGld& readKing(ScriptLine& line, const std::string& type);  ///< by its variant
std::string readOrder(ScriptLine& line);                                ///< the group of a customer's chat
