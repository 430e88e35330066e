#pragma once
#include "engine/draw/gl.h"

/// Fills a picture with the lower left corner of another, `corner` pixels large and no smaller than 2 by 2. The
/// processor does it: a software rasteriser would spend on this all that the smaller view has saved.
void stretch(const Target& from, glm::ivec2 corner, const Target& into);
