#pragma once
#include "engine/data/picture.h"

/// Small white pictures for particles and markers, made by formula: "spot", "disc", "ring", "square", "star", "bubble",
/// "cloud", "coin", "shadow", "fade", "band" and "stream". None for any other name.
std::optional<Picture> drawnPicture(const std::string& name);
