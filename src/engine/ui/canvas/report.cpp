/*
 * Logs a text when the set takes it in; a repeat inserts nothing.
 */
#include "engine/ui/canvas/report.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include <set>

void reportOnce(const std::string& text) {
    static ClassWide<std::set<std::string>> reported;
    if (reported->insert(text).second) logs::error(text);
}
