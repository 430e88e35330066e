#pragma once
#include "framework/ads/ad_back_ends.h"
#include "services/ads/ad_mediation.h"

/// Keeps one rewarded video and one interstitial loaded from the `AdMediation` on its object, and tells the ad service
/// and the hub what becomes of them.
class MediationAdControl : public Component, public ZubRvAdsBase, public ZubPageAdsBase {
public:
    /// The ad of one format. Each failure to load doubles the time between two tries.
    struct Slot {
        static constexpr float shortestInterval = 2, longestInterval = 64;  ///< seconds
        AdMediation::Format format;
        const char* logName;
        ZubAdsStatus state = ZubAdsStatus::ShouldShow;
        float interval = shortestInterval;
        double timer = 0;  ///< the next try, on the game clock
    };

    static inline Ref<MediationAdControl> Instance;
    SETTING(std::string, AppKey);
    SETTING(std::string, RvKey);  ///< the ad units; a slot without one stays empty
    SETTING(std::string, PageAdKey);
    Slot video{AdMediation::Format::rewarded, "激励视频"}, page{AdMediation::Format::interstitial, "插屏视频"};

    void InitRvAds() override;
    bool IsRvReady() override { return isReady(video); }
    void RequestRvAds() override { request(video); }
    void ShowRvAds() override;

    void InitPageAds() override;
    bool IsPageAdsReady() override { return isReady(page); }
    void RequestPageAds() override { request(page); }
    void ShowPageAds() override { show(page); }

    void onCreate() override { Instance = this; }
    void onFirstFrame() override;
    void onFrame() override;

private:
    AdMediation& network() const { return *node().find<AdMediation>(); }
    const std::string& adUnitOf(const Slot& slot) const { return &slot == &video ? RvKey : PageAdKey; }
    void followLoading(Slot& slot);
    bool isReady(const Slot& slot) const;
    void request(Slot& slot);
    void show(const Slot& slot);
    void endVideo(ZubAdsStatus state);

    bool m_AdsInited = false;
};
