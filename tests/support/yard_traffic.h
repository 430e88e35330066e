#pragma once
#include "engine/core/node.h"
#include "engine/space/bounds.h"
#include <vector>

/// A car in the yard or on its road, parked or not.
struct Vehicle {
    const Node* frame;
    Bounds box;  ///< in that frame, in which the nose points to +z

    bool reaches(vec3 place) const;  ///< of the world, whatever its height
};

std::vector<Vehicle> vehiclesInYard();  ///< all that can be seen
bool vehiclesMeet();                    ///< more than a mirror of one is inside another
