#pragma once
#include "engine/space/model.h"

/// A `quad` stands upright and faces a camera that looks along +z; a `plane` lies flat. Cylinder, cone and tube stand
/// along y; a `tube` has no lids, and a `beam` is a tube that widens from nothing at its origin to its full size at +z.
enum class Form { box, sphere, cylinder, cone, tube, beam, quad, plane };
bool fromText(const std::string& text, Form& value);

/// A white mesh of that form, around its origin.
ModelMesh meshOf(Form form, vec3 size);
