/*
 * Reads the game's outside addresses from a JSON resource on first use and hands out the kept
 * record afterwards.
 */
#include "config/app_info.h"
#include "engine/core/class_wide.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include <optional>

namespace {
struct AppInfoFile {
    AppInfo appInfo;
    MEMBERS(appInfo);
};

AppInfo readAppInfo() {
    const std::string name = "appInfo.json";
    std::string text;
    AppInfoFile file;
    if (resources().read(name, text)) fromJson(text, file, name);
    else reportMissing("settings", name);
    return file.appInfo;
}
}

const AppInfo& AppInfo::Instance() {
    static ClassWide<std::optional<AppInfo>> loaded;
    // A missing file still fills the optional, with a default record, so the next call neither
    // reads nor reports again.
    if (!*loaded) loaded = readAppInfo();
    return **loaded;
}
