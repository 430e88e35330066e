#pragma once
#include "config/platform_config.h"
#include "framework/start/service.h"

/// The first object of the first scene: picks the language and creates the service object, once per launch.
class ZubGameStartRoot : public Component {
public:
    static inline ClassWide<bool> Inited;
    SETTING(std::string, ServicePrefab);

    void onCreate() override;
};

/// Head of the service object: loads the game's data, creates the back ends, then starts the services.
class ZubMainController : public Component {
public:
    static inline Ref<ZubMainController> Instance;
    SETTING(std::vector<std::string>, PreLoadPrefabs);  ///< templates to create below the service object
    RefList<ZubBasicService> AllBasicServices;

    static inline Saved<int> firtFlowStep{"firtFlowFinished"};
    static bool firstFlowFinished() { return firtFlowStep > 3; }
    static bool IsIdfaEnabled() { return true; }

    void onCreate() override;

private:
    void InitPreloadPrefabs();
    void InitBasicServices();
};
