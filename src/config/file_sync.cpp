/*
 * Loads the list of synced sheets once and shares it; while the file is missing, the result is
 * null and the next call tries again.
 */
#include "config/file_sync.h"
#include "engine/core/class_wide.h"
#include "engine/data/files.h"

const ComFileSyncTool* ComFileSyncTool::Instance() {
    static ClassWide<std::shared_ptr<ComFileSyncTool>> loaded;
    const std::string name = "_GLD/_ComFileSyncTool.json";
    if (std::string text; !*loaded && resources().read(name, text)) fromJson(text, *loaded, name);
    return loaded->get();
}
