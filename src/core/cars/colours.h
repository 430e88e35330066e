#pragma once
#include "core/cars/car_data.h"

glm::vec4 paintOf(const CarData& car);  ///< of the paint that was sprayed on, or else the factory's

std::string hexOf(glm::vec4 colour);  ///< RRGGBBAA
/// The text key of the colour's name in the sheets; empty when it has none. Several shades may share one name.
std::string colourNameKey(const std::string& hex);
