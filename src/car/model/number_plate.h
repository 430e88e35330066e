#pragma once
#include "engine/space/model.h"
#include <span>

struct Registration {
    std::string text;    ///< up to seven signs and spaces
    bool royal = false;  ///< on gold

    static Registration drawn(uint32_t seed);  ///< the same seed gives the same one
};

/// A number plate with its lettering, in the place of the blank one of a car's model.
ModelMesh letteredPlate(const ModelMesh& blank, const Registration& registration);

/// What a crash does to a thing that is screwed to the bumper: it hangs by one end, clear of the crushed skin.
ModelMesh::Shape hangingAskew(const ModelMesh& fitting);
/// The same of a front plate, which also bends around the crushed nose behind it: three corners for each triangle.
ModelMesh::Shape bentAround(std::span<const vec3> nose, const ModelMesh& plate);
