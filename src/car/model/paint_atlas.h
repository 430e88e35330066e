#pragma once
#include "car/model/car_shape.h"
#include "engine/data/page_vector.h"

/// Where on the closed, whole car a texel of the paint picture lies.
struct AtlasTexel {
    glm::vec3 position;
    glm::i8vec3 normal;  ///< times 127
    CarSurface surface;
    uint32_t pixel : 31;
    uint32_t border : 1;  ///< lies just outside the skin, so that filtering finds no gap; painted along, never counted
};

/// All texels of a picture `width` wide that the car's surfaces use.
PageVector<AtlasTexel> findAtlasTexels(const CarShape& shape, int width);
