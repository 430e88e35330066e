#pragma once
#include "car/model/car_paint.h"

/// Close views look at rust and scratches, whose texels are as large as a finger's nail there.
bool showsOutlines(const CarPaint& paint);

/// A tile of the picture with every outline drawn softly, over one texel.
std::array<glm::u8vec4, CarPaint::tile * CarPaint::tile> softTile(const CarPaint& paint, int x, int y);

/// Row by row: whether anything lies on the car there.
std::vector<bool> usedTiles(const CarPaint& paint);
