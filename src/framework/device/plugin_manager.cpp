/*
 * Builds the address of the game's store page, writes screenshots into a cache folder and asks for
 * the storage permission before a picture is handed over. The slower chores are routines that wait
 * for the end of a frame or for the player's answer. `ProcessPickImageByAlbum` and
 * `TestPermissionUni` share `askForStorage`, which notes a refusal for good in the key store, so
 * that later calls do not ask again.
 */
#include "framework/device/plugin_manager.h"
#include "config/app_info.h"
#include "config/platform_config.h"
#include "engine/device/display.h"
#include "framework/popups/dialog_manager.h"
#include "framework/single_instance.h"
#include <filesystem>

COMPONENT(ZubPluginManager);

namespace {
/// Not the folder of temporary files, where another user could wait under the same name.
std::string usersCache() {
    const char *cache = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
    // An empty `XDG_CACHE_HOME` counts as unset. Without `HOME` as well, the path starts at the
    // current folder: "./.cache/" and the bundle id.
    std::string all = cache && *cache ? cache : std::string(home ? home : ".") + "/.cache";
    return all + "/" + PlatformConfig::Instance().bundleId;
}

std::string writeScreenshot(const std::string& folder) {
    if (!*Display::capture) return "";
    const std::string name = "myImage.png";
    // The error is not looked at here: if the folder could not be made, the write below fails and
    // the result is an empty path.
    std::error_code seenByTheWrite;
    std::filesystem::create_directories(folder, seenByTheWrite);
    return DiskFiles(folder).write(name, (*Display::capture)().toPng()) ? folder + "/" + name : "";
}
}

void ZubPluginManager::onCreate() {
    if (becomeInstance(this)) gameAppId = AppInfo::Instance().gameAppId;
}

std::string ZubPluginManager::gameUrl() const {
    auto& platform = PlatformConfig::Instance();
    // On a device that is neither Android nor iOS, chance picks one of the two stores.
    bool android =
        platform.Device == DeviceType::Android || (platform.Device != DeviceType::iOS && world().random.share() > 0.5f);
    return android ? AppInfo::Instance().androidStore + "/store/apps/details?id=" + platform.bundleId
                   : AppInfo::Instance().appleStore + "/app/id" + gameAppId;
}

Routine ZubPluginManager::saveScreenshotToSDCard(std::function<void(std::string)> completionHandler) {
    // The picture is taken only once the frame is complete.
    co_await endOfFrame();
    completionHandler(writeScreenshot(cacheFolder.empty() ? usersCache() : cacheFolder));
}

Routine ZubPluginManager::ProcessPickImageByAlbum(std::function<void(std::shared_ptr<Sprite>)> pAction) {
    curPickedTex = nullptr;
    mProcessResult = ProcessResult::None;
    if (!deviceServices().hasPermission(storagePermission)) {
        // The mere presence of the key counts, so the 0 that `askForStorage` stores there is
        // enough. The caller gets its answer, an empty picture, before the popup opens.
        if (keyStore().hasKey(neverReadPermissionKey)) {
            pAction(curPickedTex);
            openPopup("AndroindPermissionPopup");
            co_return;
        }
        co_await askForStorage();
    }
    if (deviceServices().hasPermission(storagePermission)) co_await nextFrame();
    pAction(curPickedTex);
}

Routine ZubPluginManager::TestPermissionUni() {
    if (deviceServices().hasPermission(storagePermission)) logs::info("TTTTTT 001");
    else if (keyStore().hasKey(neverReadPermissionKey)) logs::info("TTTTTT 002");
    else {
        logs::info("TTTTTT 003");
        co_await askForStorage();
    }
}

Routine ZubPluginManager::askForStorage() {
    // Both lambdas share ownership of the answer, so it exists for as long as either of them can
    // touch it.
    auto answer = std::make_shared<std::optional<Permission>>();
    deviceServices().requestPermission(storagePermission, this, [answer](Permission given) { *answer = given; });
    logs::info("XXXXXXRequestPermission ");
    co_await until([answer] { return answer->has_value(); });
    if (*answer == Permission::deniedForGood) keyStore().setInt(neverReadPermissionKey, 0);
    logs::info(std::string("XXXXXXRequestPermission result ") + (*answer == Permission::granted ? "True" : "False"));
}

void ZubPluginManager::PhotoAlbumImagePicked(const std::string& pPath) {
    mProcessResult = ProcessResult::ProcessSucceed;
    targetImagePath = pPath;
    logs::info(formatText("textureFromFileAtPath {0} {1}", curPickedTex ? "False" : "True", pPath));
}
