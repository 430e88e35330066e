/*
 * Listens to the ad events and passes them on to analytics. Those that need just a name and a
 * place run through one table; splash ads, which have no place, and video results, which carry a
 * flag, are handled one by one. Banner, feed and some full-screen reports come in through the
 * static functions instead. The places live in Analytics and are read when an event is sent, so
 * whoever asks for an ad must set its place first.
 */
#include "services/ads/ad_reports.h"
#include "core/analytics.h"
#include "core/events.h"
#include "framework/single_instance.h"

COMPONENT(GameAnalysicTool);

namespace {
void report(const std::string& event, const std::string& place, const std::string& member = "Position") {
    Analytics::SendEventByDic(event, {{member, place}});
}

// Holds references to the places, not copies, so a row reports the place current at that moment.
// Full-screen and page ads share their event names, and the skip event files its place under a key
// of its own.
const struct {
    Event<>& happening;
    const char* event;
    ClassWide<std::string>& place;
    const char* member = "Position";
} placedEvents[] = {
    {ZubEvents::RvShowedEvent, "RV_show_success", Analytics::CurRvAdPlace},
    {ZubEvents::RvClickEvent, "RV_clicked", Analytics::CurRvAdPlace},
    {ZubEvents::FullScreenAdsShowedEvent, "IN_show_success", Analytics::CurFullScreenAdPlace},
    {ZubEvents::PageAdsShowedEvent, "IN_show_success", Analytics::CurFullScreenAdPlace},
    {ZubEvents::FullScreenAdsSkipEvent, "IN_skip", Analytics::CurFullScreenAdPlace, "Skiped"},
    {ZubEvents::FullScreenAdsClickdEvent, "IN_clicked", Analytics::CurFullScreenAdPlace},
    {ZubEvents::PageAdsClickdEvent, "IN_clicked", Analytics::CurFullScreenAdPlace},
    {ZubEvents::FeedAdsShowedEvent, "Feed_show_success", Analytics::CurFeedAdsPlace},
    {ZubEvents::FeedAdsClickedEvent, "Feed_clicked", Analytics::CurFeedAdsPlace},
    {ZubEvents::FeedAdsClosedEvent, "Feed_closed", Analytics::CurFeedAdsPlace},
};
}

void GameAnalysicTool::onCreate() {
    // A second component subscribes to nothing, or each event would be reported twice.
    if (!becomeInstance(this)) return;
    // The captured row stays valid because the table lives as long as the program.
    for (auto& each : placedEvents) each.happening.add(this, [&each] { report(each.event, each.place, each.member); });
    ZubEvents::SplashAdsShowedEvent.add(this, [] { Analytics::SendEvent("SplashAd_Loaded"); });
    ZubEvents::SplashAdsFailedEvent.add(this, [](const std::string&) { Analytics::SendEvent("SplashAd_LoadFailed"); });
    ZubEvents::SplashAdsClosedEvent.add(this, [] { Analytics::SendEvent("SplashAd_Closed"); });
    // A false result is the only source of "RV_show_fail", and its reason is the same whatever
    // went wrong.
    ZubEvents::rewardVideoResultEvent.add(this, [](const AdsItemData&, bool rewarded) {
        if (rewarded) report("RV_played_complete", Analytics::CurRvAdPlace);
        else
            Analytics::SendEventByDic("RV_show_fail",
                                      {{"Position", *Analytics::CurRvAdPlace}, {"Reason", "SDKCallback"}});
    });
}

void GameAnalysicTool::SendRequesetBannerEvent(const std::string& pName) {
    // Stores the place before reporting it; the other banner reports reuse it.
    report("Banner_request", Analytics::CurBannerAdPlace = pName);
}
void GameAnalysicTool::SendShowBannerEvent() { report("Banner_show_success", Analytics::CurBannerAdPlace); }
void GameAnalysicTool::SendClickedBannerEvent() { report("Banner_clicked", Analytics::CurBannerAdPlace); }
void GameAnalysicTool::SendCloseBannerEvent() { report("Banner_closed", Analytics::CurBannerAdPlace); }
void GameAnalysicTool::SendFuScPlayEvent() { report("IN_request", Analytics::CurFullScreenAdPlace); }
void GameAnalysicTool::SendFuScSuccessEvent() { report("IN_played_complete", Analytics::CurFullScreenAdPlace); }
void GameAnalysicTool::SendFeedAdsRequestEvent() { report("Feed_request", Analytics::CurFeedAdsPlace); }
