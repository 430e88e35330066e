/// The small round parts that show when a wheel is changed. Their axis is x, which points out of the car.
#pragma once
#include "engine/space/model.h"

ModelMesh nailMesh();                                               ///< the underside of its head lies at x = 0
ModelMesh brakeMesh(float rimRadius, std::span<const vec3> nails);  ///< `nails`: their places in the wheel
