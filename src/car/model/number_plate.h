#pragma once
#include "engine/space/model.h"

/// A number plate with its lettering, in the place of the blank one of a car's model. The same `seed` gives the same
/// registration.
ModelMesh letteredPlate(const ModelMesh& blank, uint32_t seed);

/// What a crash does to a thing that is screwed to the bumper: it hangs by one end, clear of the crushed skin.
ModelMesh::Shape hangingAskew(const ModelMesh& fitting);
