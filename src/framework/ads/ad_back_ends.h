#pragma once
#include "engine/core/event.h"

// What a back end for each kind of ad can do. Back ends are components on or below the service object.

enum class ZubAdsStatus { ShouldShow = 0, InRequest = 10, Loaded = 20, LoadFailed = 31, Closed = 41, InPlay = 50 };

/// Rewarded videos.
class ZubRvAdsBase {
public:
    virtual ~ZubRvAdsBase() = default;
    virtual void InitRvAds() = 0;
    virtual bool IsRvReady() = 0;
    virtual void RequestRvAds() = 0;
    virtual void ShowRvAds() = 0;
    Event<bool> RvResultAc;  ///< whether it pays; before or after the closing
    Event<> RvClosedAc;
};

/// Interstitials.
class ZubPageAdsBase {
public:
    virtual ~ZubPageAdsBase() = default;
    virtual void InitPageAds() = 0;
    virtual void RequestPageAds() = 0;
    virtual bool IsPageAdsReady() = 0;
    virtual void ShowPageAds() = 0;
};

class ZubBannerBase {
public:
    virtual ~ZubBannerBase() = default;
    virtual float bannerHeight() = 0;
    virtual void InitBanner() = 0;
    virtual void ShowBanner() = 0;
    virtual void HideBanner() = 0;
    virtual void DestroyBanner() = 0;
};

class ZubFullScreenAdsBase {
public:
    virtual ~ZubFullScreenAdsBase() = default;
    virtual void InitFuScAds() = 0;
    virtual bool IsFuScAdsReady() = 0;
    virtual void RequestFuScAds() = 0;
    virtual void ShowFuScAds() = 0;
    Event<bool> FuScResultAc;
    Event<> FuScClosedAc;
};

/// Ads inside lists.
class ZubFeedAdsBase {
public:
    virtual ~ZubFeedAdsBase() = default;
    virtual void InitFeedAds() = 0;
    virtual bool IsFeedAdsReady() = 0;
    virtual void RequestFeedAds() = 0;
    virtual void ShowFeedAds() = 0;
    virtual void HideFeedAds() = 0;
};

/// Ads at the start.
class ZubSplashAdsBase {
public:
    virtual ~ZubSplashAdsBase() = default;
    virtual void InitSplashAds() = 0;
    virtual bool IsSplashAdsReady() = 0;
    virtual void RequestSplashAds() = 0;
    virtual void ShowSplashAds() = 0;
    virtual void HideSplashAds() = 0;
};
