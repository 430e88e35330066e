#pragma once
#include "engine/core/class_wide.h"
#include "engine/core/event.h"
#include "engine/data/picture.h"

/// What the game may know of the screen on which it really shows.
struct Display {
    /// The screen as it is now. Empty while there are no graphics, as in tests.
    static inline ClassWide<std::function<Picture()>> capture;
    /// A window has had its turn to draw: the machine's seconds since the turn before. Logic cannot tell, for its
    /// frames are all equally long.
    static inline Event<float> refreshed;
};
