#pragma once
#include "car/model/car_shape.h"

/// A section's triangles for a small, blurred picture: of the vertices in each cube of a grid only one is used, and
/// the triangles that this flattens are left out. The indices count in the whole shape.
std::vector<uint32_t> coarseIndicesOf(const CarShape& shape, const CarSection& section);
