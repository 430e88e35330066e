#pragma once
#include "engine/core/class_wide.h"

/// Looks at the data files as a launch opens the key store, the first of them. They belong together: when one does not
/// read, all go back to the last good set. Only without such a set is a file begun anew, by whoever opens it.
struct SaveCheck {
    static void run();
    static inline ClassWide<bool> wentBack;  ///< in this launch; the player is to be told
};
