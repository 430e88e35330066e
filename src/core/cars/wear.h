#pragma once
#include "core/cars/car_data.h"

/// The car's own record of wear, which only the seat market writes. Any other car gets the sheet's row for its stars,
/// with its own years and kilometres. That is never stored: the evaluation of a repair reads the car's field.
CarAttrition wearOf(const CarData& car);

int starsOf(const CarAttrition& wear);  ///< those for which its row stands in

float basePriceOf(const CarData& car);  ///< from which buyers bargain and scrap is priced
