#pragma once
#include "core/events.h"
#include "framework/ads/ad_back_ends.h"
#include "framework/start/service.h"
#include <optional>

/// The one front for ads of every kind. It asks the back ends that it found at the start, polls whether they are ready
/// and turns what they report into events of the hub.
class ZubAdsManager : public ZubBasicService {
public:
    static inline Ref<ZubAdsManager> Instance;
    SETTING(bool, ShouldShowBanner, true);
    SETTING(bool, EnableRv);
    SETTING(bool, EnableFullScreenAd);
    SETTING(bool, EnableFeedAds);
    bool m_IsPageAdsPlaying = false;

    void InitService() override;
    void onFrame() override;

    bool IsRvReady() const;
    void ShowRewardVideo(const AdsItemData& pRvItem);  ///< answers with `rewardVideoResultEvent`, unless none is ready
    void TryRequestRvAd();

    bool IsPageAdsReady() const;
    void ShowPageAds();

    bool IsFuScAdsReady() const;
    void ShowFullScreenAds(const AdsItemData& pItem);  ///< answers with `fullScreenAdsResultAc`

    void ShowBanner();
    void HideBanner();
    bool IsFeedAdsReady() const;
    void ShowFeedAds();
    void HideFeedAds();
    void ShowSplashAds();
    void HideSplashAds();

private:
    /// The video last asked for, and whether its back end has said yet that it pays.
    struct Video {
        std::optional<AdsItemData> item;
        std::optional<bool> rewarded;
        bool pays() const { return item && rewarded.value_or(false); }
    };
    void findVideoBackEnds();
    void pollReadiness();
    void playRewardVideo(const AdsItemData& item, bool granted);
    void playFullScreenVideo(const AdsItemData& item, bool granted);
    Routine waitForVerdict(Video ZubAdsManager::* video);
    Routine finishRewardVideo();
    Routine finishFullScreenVideo();
    void onPageAdsClosed();

    RefList<ZubBannerBase> curBanners;
    RefList<ZubPageAdsBase> curPageAds;
    Ref<ZubRvAdsBase> curRvAds;
    RefList<ZubFullScreenAdsBase> m_CurFullScreenAds;
    RefList<ZubFeedAdsBase> m_CurFeedAds;
    RefList<ZubSplashAdsBase> m_CurSplashAds;

    Video rewardVideo, fullScreenVideo;
    bool m_RvAdsRewady = false, m_FuScAdsReady = false;  // as seen at the last poll
    bool m_IsFuScAdsPlaying = false;
    // Seconds to the next request or poll.
    float m_PageAdTime = 1, m_RvAdsRefreshTime = 1, m_FuScAdsRequestTime = 0, m_FuScAdsRefreshTime = 0,
          m_FeedAdsTime = 0;
};
