/*
 * Ties the game's events to a MovraGame client and holds back what may not be sent. onCreate
 * subscribes to sign-in, revenue, pause and quit; start then brings the client up, provided an
 * address and an app id are set. The revenue methods test IsReady, which start sets just before
 * its first report, so revenue that comes earlier is dropped and not queued.
 */
#include "services/server/sdk_manager.h"
#include "config/platform_config.h"
#include "core/game_data.h"
#include "core/shop/shop.h"
#include "framework/single_instance.h"
#include "services/init_scene.h"

COMPONENT(MovraGameSDKManager);

namespace {
constexpr float startDelay = 1.5f;  // seconds

bool maySend() { return MovraGameSDKManager::IsReady && GameData::EnableInfoDataSup; }
}

void MovraGameSDKManager::onCreate() {
    if (!becomeInstance(this)) return;
    GameInitSceneManager::signInAc.add(this, [this] { start(); });
    Shop::revenueAc.add(this, &MovraGameSDKManager::MovraBIEventPurchase);
    world().appPaused.add(this, &MovraGameSDKManager::onPaused);
    world().appQuit.add(this, [this] { onPaused(true); });
}

Routine MovraGameSDKManager::start() {
    std::string appId = PlatformConfig::Instance().Device == DeviceType::iOS ? AppId_iOS : AppId;
    if (serverAddress.empty() || appId.empty()) co_return;
    client.initSDK(this, serverAddress, appId);
    co_await seconds(startDelay);
    // Waits as long as the switch is off, so turning it on later in the session still starts the
    // reports.
    co_await until([] { return GameData::EnableInfoDataSup.get(); });
    IsReady = client.isInit = true;
    client.gameActive(true);
    client.login([](bool success, const std::string& result) {
        IsLogin = success;
        if (!success) MovraGame::logE("MovraGameSDKManager", "login failed, error = " + result);
    });
}

void MovraGameSDKManager::onPaused(bool paused) {
    // Quitting arrives here as a pause too. Going into a pause needs the player's switch as well
    // as IsReady; coming back needs IsReady alone.
    if (paused && !maySend()) client.forgetStretch();
    else if (IsReady) client.gameActive(!paused);
}

void MovraGameSDKManager::MovraBIEventAds(double revenue) {
    if (maySend()) client.rewardEvent(revenue);
}

void MovraGameSDKManager::MovraBIEventPurchase(double revenue) {
    if (maySend()) client.purchaseEvent(revenue);
}
