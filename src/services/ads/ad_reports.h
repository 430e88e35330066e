#pragma once
#include "engine/engine.h"

/// Turns what the hub tells of ads into analytics events, each with the place where that kind was last asked for.
class GameAnalysicTool : public Component {
public:
    static inline Ref<GameAnalysicTool> Instance;

    static void SendRequesetBannerEvent(const std::string& pName);
    static void SendShowBannerEvent();
    static void SendClickedBannerEvent();
    static void SendCloseBannerEvent();
    static void SendFuScPlayEvent();
    static void SendFuScSuccessEvent();
    static void SendFeedAdsRequestEvent();

    void onCreate() override;
};
