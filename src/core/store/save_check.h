#pragma once
#include "engine/core/class_wide.h"
#include "engine/data/ordered_map.h"
#include <string>

/// Sees to it that the data files belong together. A launch looks at them as it opens the key store, the first of them.
/// When one is missing, damaged, or of another moment than the others, all go back to the last good set. Only without
/// such a set is a file begun anew, by whoever opens it.
struct SaveCheck {
    static void run();
    static inline ClassWide<bool> wentBack;  ///< in this launch; the player is to be told

    /// The key store's file notes the checksums of the cars, the orders and its own content. Older builds read over the
    /// notes and write none, so what they leave is taken as it is.
    static std::string withNote(std::string keyStore);
    /// Tells of a record that is being written. True when the note has changed: the key store must follow in this step.
    static bool noteRecord(const std::string& name, const std::string& content);

private:
    static inline ClassWide<OrderedMap<std::string, std::string>> sums;  ///< by record
};
