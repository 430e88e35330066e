/*
 * Shares one record of the build's description and derives template names from service kinds.
 */
#include "config/platform_config.h"
#include "config/shipped_record.h"

static ShippedRecord<PlatformConfig> shipped("AppPlatformConfig.json");

PlatformConfig& PlatformConfig::Instance() { return shipped.get(); }
bool PlatformConfig::isReadable() { return shipped.isReadable(); }

std::string ExtensionMethods::GetPrefab(SDK_Type pType) {
    std::string name = nameOf(pType);
    // Ads gives "Ads_Prefab"; an unknown kind must not give the bare suffix.
    return name.empty() ? name : name + "_Prefab";
}
