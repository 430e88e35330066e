/*
 * Logs a missing thing the first time its kind and path are reported; the set that stops repeats
 * is also the list handed out. A repeat with another reason is dropped too.
 */
#include "engine/core/missing.h"
#include "engine/core/class_wide.h"
#include "engine/core/log.h"

static std::set<std::string>& reported() {
    static ClassWide<std::set<std::string>> things;
    return *things;
}

void reportMissing(const std::string& kind, const std::string& path, const std::string& why) {
    if (reported().insert(kind + " " + path).second)
        logs::error("missing " + kind + " \"" + path + "\": " + why + "; the game goes on without it");
}

const std::set<std::string>& missingThings() { return reported(); }
