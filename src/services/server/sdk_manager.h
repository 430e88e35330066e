#pragma once
#include "engine/engine.h"
#include "services/server/movra_game.h"

/// Reports time played and revenue to the maker's server: only when one is named, after the consents, and while the
/// player shares usage data. It logs in once a launch, and nothing waits for it.
class MovraGameSDKManager : public Component {
public:
    static inline Ref<MovraGameSDKManager> Instance;
    static inline ClassWide<bool> IsReady, IsLogin;
    SETTING(std::string, serverAddress);
    SETTING(std::string, AppId);
    SETTING(std::string, AppId_iOS);

    void MovraBIEventAds(double revenue);
    void MovraBIEventPurchase(double revenue);

    void onCreate() override;

private:
    Routine start();
    void onPaused(bool paused);

    MovraGame client;
};
