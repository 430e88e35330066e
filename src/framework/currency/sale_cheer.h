#pragma once
#include "engine/engine.h"

/// Celebrates a sale at a place of the screen: a stamp, the sum, a shower of notes, a fanfare. Sales in a row share one
/// receipt. It books nothing and stops no touch.
void cheerSale(float sum, vec2 place);
bool isCheering();  ///< what comes unasked waits for the end
