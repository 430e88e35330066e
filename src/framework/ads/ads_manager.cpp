/*
 * Drives the ad back ends found below the service's node. InitService collects and starts them;
 * onFrame then runs the countdowns that request new ads and poll readiness. A video goes from a
 * Show call through an optional debug question to a play method and on to a back end, whose
 * verdict and closing are reported separately. The finish routines join the two through the shared
 * Video records and raise the result event on the hub.
 */
#include "framework/ads/ads_manager.h"
#include "config/global_settings.h"
#include "framework/popups/confirm_popup.h"
#include "framework/widgets/tip_message.h"
#include <algorithm>

COMPONENT(ZubAdsManager);

namespace {
constexpr float requestInterval = 15, pollInterval = 1, verdictPatience = 2;  // seconds

/// Counts a timer down by one frame; when it has run out, winds it up again and says so.
bool due(float& timer, float interval) {
    // The overshoot is dropped, not carried over: with 0.01 left and a frame of 0.016 the timer
    // falls to -0.006, fires, and restarts at the full interval. A timer that starts at 0 fires in
    // the first frame that takes any time.
    timer -= world().clocks.frame;
    if (timer >= 0) return false;
    timer = interval;
    return true;
}

template<class BackEnd> void callAll(const RefList<BackEnd>& backEnds, void (BackEnd::*operation)()) {
    for (auto& backEnd : backEnds) (*backEnd.*operation)();
}

// The order in which the back ends were found is their order of preference; null means that none
// is ready.
template<class BackEnd> BackEnd* firstReady(const RefList<BackEnd>& backEnds, bool (BackEnd::*isReady)()) {
    for (auto& backEnd : backEnds)
        if ((*backEnd.*isReady)()) return backEnd;
    return nullptr;
}

template<class BackEnd> RefList<BackEnd> startAll(Node& below, void (BackEnd::*init)()) {
    auto backEnds = below.findAll<BackEnd>();
    callAll(backEnds, init);
    return backEnds;
}

/// In a debug build a question stands in for the video; elsewhere the answer is no.
void askInsteadOfVideo(Component* asker, std::function<void(bool)> goOn) {
    // Without a question, be it outside debug mode or because no popup came up, goOn runs at once
    // with false, which sends the caller on to the real back end.
    auto question =
        GlobalSettingData::Instance().isDebugMode ? ZubConfirmPopup::ShowPop("ZubConfirmPopup", true) : nullptr;
    if (question) question->resAc.set(asker, goOn);
    else goOn(false);
}
}

void ZubAdsManager::InitService() {
    ZubBasicService::InitService();
    // Set before the back ends start, so that code run by their init calls already finds the
    // manager.
    Instance = this;
    curBanners = startAll(node(), &ZubBannerBase::InitBanner);
    curPageAds = startAll(node(), &ZubPageAdsBase::InitPageAds);
    ZubEvents::pageAdsCloseEvent.add(this, &ZubAdsManager::onPageAdsClosed);
    // onFrame reads this limit afresh each time the timer runs out, so a change to it takes effect
    // from the next round.
    ZubEvents::PageAdsFailedTimeLimit = requestInterval;
    findVideoBackEnds();
    m_CurFeedAds = startAll(node(), &ZubFeedAdsBase::InitFeedAds);
    m_CurSplashAds = startAll(node(), &ZubSplashAdsBase::InitSplashAds);
}

void ZubAdsManager::findVideoBackEnds() {
    // Only one back end serves rewarded videos, while full-screen videos may have several.
    curRvAds = node().findBelow<ZubRvAdsBase>();
    if (curRvAds) {
        curRvAds->InitRvAds();
        curRvAds->RvClosedAc.add(this, [this] { finishRewardVideo(); });
        curRvAds->RvResultAc.add(this, [this](bool rewarded) { rewardVideo.rewarded = rewarded; });
    }
    m_CurFullScreenAds = startAll(node(), &ZubFullScreenAdsBase::InitFuScAds);
    // All of them write into the one fullScreenVideo record, which relies on m_IsFuScAdsPlaying
    // letting a single video run at a time.
    for (auto& backEnd : m_CurFullScreenAds) {
        backEnd->FuScClosedAc.add(this, [this] { finishFullScreenVideo(); });
        backEnd->FuScResultAc.add(this, [this](bool rewarded) { fullScreenVideo.rewarded = rewarded; });
    }
}

void ZubAdsManager::onFrame() {
    if (due(m_PageAdTime, ZubEvents::PageAdsFailedTimeLimit)) callAll(curPageAds, &ZubPageAdsBase::RequestPageAds);
    // The switch is tested first, so the countdown stands still while these ads are off.
    if (EnableFullScreenAd && due(m_FuScAdsRequestTime, ZubEvents::FvFailedTimeLimit))
        callAll(m_CurFullScreenAds, &ZubFullScreenAdsBase::RequestFuScAds);
    pollReadiness();
    if (EnableFeedAds && due(m_FeedAdsTime, ZubEvents::FeedAdsFailedTimeLimit))
        callAll(m_CurFeedAds, &ZubFeedAdsBase::RequestFeedAds);
}

void ZubAdsManager::pollReadiness() {
    // Readiness is asked for only when the timer is due, and the event goes out only on a change.
    // The flag is flipped before the event.
    if (due(m_RvAdsRefreshTime, pollInterval) && IsRvReady() != m_RvAdsRewady) {
        m_RvAdsRewady = !m_RvAdsRewady;
        ZubEvents::refreshRvStatusEvent();
    }
    if (due(m_FuScAdsRefreshTime, pollInterval) && IsFuScAdsReady() != m_FuScAdsReady) {
        m_FuScAdsReady = !m_FuScAdsReady;
        ZubEvents::refreshFuScreenAdsStatusEvent();
    }
}

// Waits for a back end that reports the closing before the verdict. Any verdict ends the loop, a
// refusal too; without one it gives up after about two seconds. The two extra frames come in
// either case, and a verdict that arrives during them still counts, since the callers read it
// afterwards.
Routine ZubAdsManager::waitForVerdict(Video ZubAdsManager::* video) {
    for (float left = verdictPatience; !(this->*video).rewarded && left > 0; left -= world().clocks.frame)
        co_await endOfFrame();
    co_await endOfFrame();
    co_await endOfFrame();
}

// Rewarded videos

bool ZubAdsManager::IsRvReady() const {
    if (!EnableRv) return false;
    // In debug mode or an empty package no back end is needed, because ShowRewardVideo can then
    // grant the reward without a video.
    return GlobalSettingData::Instance().isDebugMode || GlobalSettingData::Instance().IsEmptyPackage ||
           (curRvAds && curRvAds->IsRvReady());
}

void ZubAdsManager::ShowRewardVideo(const AdsItemData& pRvItem) {
    rewardVideo.item = pRvItem;
    if (GlobalSettingData::Instance().IsEmptyPackage) return playRewardVideo(pRvItem, true);
    // The item is captured by value because the answer may come after the caller's reference has
    // ended.
    askInsteadOfVideo(this, [this, pRvItem](bool granted) { playRewardVideo(pRvItem, granted); });
}

void ZubAdsManager::playRewardVideo(const AdsItemData& item, bool granted) {
    // A grant pays without a video. A refusal does not end the request but tries the real back
    // end.
    if (granted) return ZubEvents::rewardVideoResultEvent(item, true);
    if (!curRvAds) {
        logs::error("ShowRewardVideo 无广告平台配置!");
        ZubEvents::rewardVideoResultEvent(item, false);
    } else if (curRvAds->IsRvReady()) {
        // A verdict left from an earlier video would end the next wait at once, so it is cleared
        // before the show.
        rewardVideo.rewarded.reset();
        curRvAds->ShowRvAds();
    } else {
        ZubTipMessage::Show("txt_rv_tip_not_ready");
        curRvAds->RequestRvAds();
    }
}

Routine ZubAdsManager::finishRewardVideo() {
    co_await waitForVerdict(&ZubAdsManager::rewardVideo);
    // No verdict in time counts as not rewarded: pays() needs both an item and a true verdict.
    ZubEvents::rewardVideoResultEvent(rewardVideo.item.value_or(AdsItemData{}), rewardVideo.pays());
    rewardVideo.rewarded.reset();
    // Brings the next readiness poll forward, so that buttons soon learn whether another video is
    // loaded.
    m_RvAdsRefreshTime = 0.1f;
}

void ZubAdsManager::TryRequestRvAd() {
    if (curRvAds) curRvAds->RequestRvAds();
    else logs::error("TryRequestRvAd 无广告平台配置!");
}

// Interstitials

bool ZubAdsManager::IsPageAdsReady() const { return firstReady(curPageAds, &ZubPageAdsBase::IsPageAdsReady); }

void ZubAdsManager::ShowPageAds() {
    auto backEnd = firstReady(curPageAds, &ZubPageAdsBase::IsPageAdsReady);
    if (!backEnd) return;
    // Raised before the show, so that a back end which closes at once still leaves the flag down.
    m_IsPageAdsPlaying = true;
    backEnd->ShowPageAds();
}

void ZubAdsManager::onPageAdsClosed() {
    m_IsPageAdsPlaying = false;
    // Requests the next interstitial almost at once and puts the waiting time back to its normal
    // length.
    m_PageAdTime = 0.05f;
    ZubEvents::PageAdsFailedTimeLimit = requestInterval;
}

// Full-screen videos

bool ZubAdsManager::IsFuScAdsReady() const {
    return EnableFullScreenAd && (GlobalSettingData::Instance().isDebugMode ||
                                  firstReady(m_CurFullScreenAds, &ZubFullScreenAdsBase::IsFuScAdsReady));
}

void ZubAdsManager::ShowFullScreenAds(const AdsItemData& pItem) {
    // Must come before the item is stored, else a second call would replace the item of the video
    // that is running.
    if (m_IsFuScAdsPlaying) return;
    fullScreenVideo.item = pItem;
    askInsteadOfVideo(this, [this, pItem](bool granted) { playFullScreenVideo(pItem, granted); });
}

void ZubAdsManager::playFullScreenVideo(const AdsItemData& item, bool granted) {
    if (granted) return ZubEvents::fullScreenAdsResultAc(item, true);
    auto backEnd = firstReady(m_CurFullScreenAds, &ZubFullScreenAdsBase::IsFuScAdsReady);
    if (!backEnd) return;
    m_IsFuScAdsPlaying = true;
    backEnd->ShowFuScAds();
}

Routine ZubAdsManager::finishFullScreenVideo() {
    co_await waitForVerdict(&ZubAdsManager::fullScreenVideo);
    ZubEvents::fullScreenAdsResultAc(fullScreenVideo.item.value_or(AdsItemData{}), fullScreenVideo.pays());
    fullScreenVideo.rewarded.reset();
    m_FuScAdsRequestTime = 1;
    // Lowered last: through the wait and the result event, further calls to ShowFullScreenAds are
    // ignored and the record stays that of this video.
    m_IsFuScAdsPlaying = false;
}

// Banners, ads in lists, ads at the start

void ZubAdsManager::ShowBanner() { callAll(curBanners, &ZubBannerBase::ShowBanner); }

void ZubAdsManager::HideBanner() { callAll(curBanners, &ZubBannerBase::HideBanner); }

bool ZubAdsManager::IsFeedAdsReady() const {
    return EnableFeedAds && firstReady(m_CurFeedAds, &ZubFeedAdsBase::IsFeedAdsReady);
}

void ZubAdsManager::ShowFeedAds() {
    if (auto backEnd = firstReady(m_CurFeedAds, &ZubFeedAdsBase::IsFeedAdsReady)) backEnd->ShowFeedAds();
}

// Which back end is showing is not recorded, so each is told to hide.
void ZubAdsManager::HideFeedAds() { callAll(m_CurFeedAds, &ZubFeedAdsBase::HideFeedAds); }

void ZubAdsManager::ShowSplashAds() {
    if (auto backEnd = firstReady(m_CurSplashAds, &ZubSplashAdsBase::IsSplashAdsReady)) backEnd->ShowSplashAds();
}

void ZubAdsManager::HideSplashAds() { callAll(m_CurSplashAds, &ZubSplashAdsBase::HideSplashAds); }
