/*
 * Collects the platform adapters on and below the service object once, when the service starts,
 * and passes each platform call on to them in turn.
 */
#include "framework/start/platform_sdk.h"
#include "config/platform_config.h"
#include "engine/device/services.h"

COMPONENT(ZubPlatformSdkManager);

void ZubPlatformSdkManager::InitService() {
    ZubBasicService::InitService();
    Instance = this;
    AllSdkBase = node().findAll<ZubPlatformSdkBase>();
    logs::info(formatText("ZubPlatformSdkManager -> InitService: 平台数 {0}", int(AllSdkBase.size())));
}

void ZubPlatformSdkManager::callAll(void (ZubPlatformSdkBase::*operation)()) {
    for (auto& adapter : AllSdkBase) (*adapter.*operation)();
}

void ZubPlatformSdkManager::Exit() {
    if (PlatformConfig::Instance().Device != DeviceType::Android) return;
    // Without adapters the device quits the game itself; otherwise leaving is up to them.
    if (AllSdkBase.empty()) deviceServices().quit();
    else callAll(&ZubPlatformSdkBase::Exit);
}
