/*
 * Brings the game up in two steps: the first object sets the language and creates the service
 * object under the world's root, whose head then loads the data, creates the back ends and starts
 * the services.
 */
#include "framework/start/start_up.h"
#include "config/localization.h"
#include "core/game_data.h"
#include "framework/single_instance.h"
#include <algorithm>

COMPONENT(ZubGameStartRoot);
COMPONENT(ZubMainController);

void ZubGameStartRoot::onCreate() {
    // The scene may load again, but the services must not be created twice.
    if (Inited) return node().destroy();
    GameLocalization::InitLanguage();
    Inited = true;
    createTemplate(ServicePrefab, &world().root());
}

void ZubMainController::onCreate() {
    if (!becomeInstance(this)) return;
    if (!PlatformConfig::isReadable()) return;  // the first scene tells the player
    GameData::InitGame();
    InitPreloadPrefabs();
    InitBasicServices();
}

void ZubMainController::InitPreloadPrefabs() {
    std::vector<std::string> paths;
    auto add = [&](const std::string& path, const std::string& source) {
        // Keeps the order and takes each path once, even if several settings name it.
        if (path.empty() || std::ranges::count(paths, path)) return;
        paths.push_back(path);
        logs::info("ZubMainController -> " + source + " : " + path);
    };
    for (auto& path : PreLoadPrefabs) add(path, "InitPreloadPrefabs");
    for (auto& [key, sdk] : PlatformConfig::Instance().SdkConfigDic)
        if (sdk.Enable) add(ExtensionMethods::GetPrefab(sdk.Type), "Init Sdk Prefabs");
    for (auto& handler : PlatformConfig::Instance().FileHandlers) add(handler.Prefab, "Init FileHandler Prefabs");

    for (auto& path : paths) createIfExists(path, &node(), {{"name", path}});
}

void ZubMainController::InitBasicServices() {
    // Only services on this very node count, not those of the back ends below. They start after
    // the back ends exist, because ZubPlatformSdkManager looks for its adapters in InitService.
    for (auto& service : node().findAll<ZubBasicService>())
        if (&service->node() == &node()) AllBasicServices.push_back(service);
    for (auto& service : AllBasicServices) service->InitService();
}
