#pragma once
#include "engine/data/enum_names.h"
#include "engine/data/json.h"

enum class DeviceType { iOS = 0, Android = 10, PC_Mac = 20, PS4 = 30, PS5 = 40, Xbox = 50, WebGL = 60 };
ENUM_NAMES(DeviceType, iOS, Android, PC_Mac, PS4, PS5, Xbox, WebGL);

enum class SDK_Type { Analytics = 0, Attribution = 10, Publisher = 100, Ads = 110 };
ENUM_NAMES(SDK_Type, Analytics, Attribution, Publisher, Ads);

/// A service that the start-up creates from its template while it is enabled.
struct SDK_Config {
    SDK_Type Type = SDK_Type::Analytics;
    bool Enable = false, Sandbox = false;
    std::string AppId, AppSecret, Chanel, AppName, AddDef;
    std::string AdId_Rv_1, AdId_Rv_2, AdId_Banner, AdId_PageStatic, AdId_PageVideo, AdId_Splash, AdId_Feed;

    MEMBERS(Type, Enable, Sandbox, AppId, AppSecret, Chanel, AppName, AddDef, AdId_Rv_1, AdId_Rv_2, AdId_Banner,
            AdId_PageStatic, AdId_PageVideo, AdId_Splash, AdId_Feed);
};

/// Files that packing adds to a build. The game only creates `Prefab`, when it names a template.
struct FileHandler {
    bool IsDirectory = true;
    std::string From, To, Prefab, AddDef;

    MEMBERS(IsDirectory, From, To, Prefab, AddDef);
};

/// What this build is and is made of, from "AppPlatformConfig.json".
struct PlatformConfig {
    static PlatformConfig& Instance();
    static bool isReadable();  ///< the start-up goes no further when it is not

    DeviceType Device = DeviceType::iOS;
    std::string Publisher, Chanel;
    std::string VersionStr = "0.0.1";
    int VersionCode = 1;  ///< the build number
    OrderedMap<std::string, SDK_Config> SdkConfigDic;
    std::vector<FileHandler> FileHandlers;

    // For packing only.
    std::string bundleId, iconFolder, addDefs, CompanyName, ProductName;
    int targetSdk = 28;
    bool WithArmv7 = false, WithArmv64 = true;
    std::string keystoreName, keystorePass, keyaliasName, keyaliasPass;
    std::string GetFileName() const { return nameOf(Device) + "_" + Publisher + "_" + Chanel; }

    MEMBERS(Device, Publisher, Chanel, bundleId, VersionStr, VersionCode, iconFolder, addDefs, CompanyName, ProductName,
            targetSdk, WithArmv7, WithArmv64, keystoreName, keystorePass, keyaliasName, keyaliasPass, SdkConfigDic,
            FileHandlers);
};

struct ExtensionMethods {
    static std::string GetPrefab(SDK_Type pType);  ///< path of the service's template; empty for an unknown kind
    static std::string GetKey(SDK_Type pType) { return std::to_string(int(pType)); }  ///< in `SdkConfigDic`
};
