#pragma once
#include "engine/data/json.h"

/// The game's addresses in the world outside, from "appInfo.json".
struct AppInfo {
    static const AppInfo& Instance();

    std::string gameAppId;  ///< in the stores
    std::string emailAddress;
    std::string privacyPage;  ///< holds the terms as well
    std::string dataListPage, partnerListPage;
    std::string androidStore, appleStore;  ///< scheme and host

    MEMBERS(gameAppId, emailAddress, privacyPage, dataListPage, partnerListPage, androidStore, appleStore);
};
