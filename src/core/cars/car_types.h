#pragma once
#include <string>
#include <vector>

// Which models the markets of the older level map offer, and so which ones buyers ask for.

/// These were once sold as plain cars. A plain one is erased at the next launch, so nothing may offer it.
bool isKingOnly(const std::string& type);

/// In the sheet's order. When the classes hold no model: those that the player's popularity has unlocked.
std::vector<std::string> typesOfClasses(const std::vector<std::string>& classes);

std::vector<std::string> CarLevelList();  ///< the classes of all open markets
std::vector<std::string> CarTypeList();   ///< their models
