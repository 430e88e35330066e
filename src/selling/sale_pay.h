#pragma once
#include "core/selling/quick_sales.h"
#include "engine/engine.h"

/// Books all that a car sold on the spot brings, at once. After `delay` seconds icons fly from a place of the screen
/// and the bars count.
void paySale(int gold, SaleExtras extras, vec2 from, float delay = 0);
