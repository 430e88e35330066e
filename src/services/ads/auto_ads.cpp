// Ads that a screen gets by carrying a component. No screen of the game does, and no back end serves them.
#include "core/analytics.h"
#include "framework/ads/ads_manager.h"
#include "services/ads/ad_reports.h"

namespace {
/// Keeps asking for a banner: soon after a failure, and two minutes after the player has closed one.
class GameAutoBanner : public Component {
public:
    SETTING(float, TimeDuration, 15);  ///< seconds between two tries

    void onCreate() override { run(); }

private:
    static constexpr float startDelay = 0.2f, restAfterClosing = 120;

    Routine run() {
        co_await seconds(startDelay);
        listen();
        while (true) {
            bool due = m_BannerStatus == ZubAdsStatus::ShouldShow || m_BannerStatus == ZubAdsStatus::LoadFailed;
            if (due && ZubAdsManager::Instance->ShouldShowBanner) {
                m_BannerStatus = ZubAdsStatus::InRequest;
                ZubAdsManager::Instance->ShowBanner();
            }
            co_await seconds(TimeDuration);
        }
    }

    void listen() {
        ZubEvents::BannerShowEvent.add(this, [this] {
            m_BannerStatus = ZubAdsStatus::Loaded;
            GameAnalysicTool::SendShowBannerEvent();
        });
        ZubEvents::BannerClickEvent.add(this, [] { GameAnalysicTool::SendClickedBannerEvent(); });
        ZubEvents::BannerFailedEvent.add(this, [this] { m_BannerStatus = ZubAdsStatus::LoadFailed; });
        ZubEvents::BannerClosedEvent.add(this, [this] {
            GameAnalysicTool::SendCloseBannerEvent();
            after(restAfterClosing, [this] { m_BannerStatus = ZubAdsStatus::ShouldShow; });
        });
    }

    ZubAdsStatus m_BannerStatus = ZubAdsStatus::ShouldShow;
};
COMPONENT(GameAutoBanner);

/// Shows a feed ad for as long as its screen is open.
class GameAutoFeedAds : public Component {
public:
    SETTING(std::string, FeedAdPlace, "NeedFill");

    void onCreate() override {
        Analytics::CurFeedAdsPlace = FeedAdPlace;
        GameAnalysicTool::SendFeedAdsRequestEvent();
        showIfReady();
        if (!FeedAdsShowed) ZubEvents::FeedAdsLoadedEvent.add(this, &GameAutoFeedAds::showIfReady);
    }
    void onDestroy() override {
        if (FeedAdsShowed && ZubAdsManager::Instance) ZubAdsManager::Instance->HideFeedAds();
    }

private:
    void showIfReady() {
        if (!ZubAdsManager::Instance->IsFeedAdsReady()) return;
        FeedAdsShowed = true;
        ZubAdsManager::Instance->ShowFeedAds();
    }

    bool FeedAdsShowed = false;
};
COMPONENT(GameAutoFeedAds);
}
