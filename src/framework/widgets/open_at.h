#pragma once
#include "engine/engine.h"

/// For a list that has just been filled: it jumps no further than it must to have both in sight, with all that lies
/// between them. If they don't fit, the first counts.
void openListAt(const Node& first, const Node& last);
inline void openListAt(const Node& only) { openListAt(only, only); }
