/*
 * Runs ads from the request to the reward without a real ad network. Mediation uses the local test
 * network behind the usual ad control, and checks payment, reloading, retries and what is
 * reported. AutoAds puts a recording back end in its place, to see when the banner and feed nodes
 * on a screen ask for an ad or hide it. Both drive the game's clock and send the same events that
 * a network would.
 */
#include "core/scene_id.h"
#include "engine/test/play_script.h"
#include "framework/ads/ads_manager.h"
#include "framework/analytics/event_recorder.h"
#include "framework/shell_fixture.h"
#include "services/ads/ad_reports.h"
#include "services/ads/local_ad_network.h"
#include "services/ads/mediation_ad_control.h"
#include "support/screen_check.h"
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {
struct Mediation : ShellTest {
    void launch() {
        // The launch comes first, as the listener is to note only the videos that a test shows.
        game.launch();
        ZubEvents::rewardVideoResultEvent.add(&listener, [this](auto&, bool pays) { results.push_back(pays); });
    }
    // The cast to a reference throws if another network is installed, so a wrong set-up ends the
    // test at once.
    static LocalAdNetwork& network() { return dynamic_cast<LocalAdNetwork&>(*AdMediation::Instance); }
    static MediationAdControl& control() { return *MediationAdControl::Instance; }
    static void showVideo() { ZubAdsManager::Instance->ShowRewardVideo({"test"}); }

    std::vector<bool> results;
};

/// Notes each call: B(anner), F(eed), and in small letters their hiding.
class BannersAndFeeds : public Component, public ZubBannerBase, public ZubFeedAdsBase {
public:
    // Order and number both count: "BB" is a banner asked for twice with no hiding between.
    std::string calls;
    bool feedReady = false;
    float bannerHeight() override { return 0; }
    void InitBanner() override {}
    void ShowBanner() override { calls += 'B'; }
    void HideBanner() override { calls += 'b'; }
    void DestroyBanner() override {}
    void InitFeedAds() override {}
    bool IsFeedAdsReady() override { return feedReady; }
    void RequestFeedAds() override {}
    void ShowFeedAds() override { calls += 'F'; }
    void HideFeedAds() override { calls += 'f'; }
};
// Makes the class known by its name, so that the XML below can put it on a node.
COMPONENT(BannersAndFeeds);

struct AutoAds : ShellTest {
    AutoAds() {
        // Replaces the usual ad services, and so has to be in place before the launch creates
        // them.
        game.addFile("_Services/Ads.xml", R"(<node code="BannersAndFeeds GameAnalysicTool"/>)");
        game.launch();
        backEnd = world().root().findBelow<BannersAndFeeds>();
    }
    Ref<Node> place(const std::string& xml) {
        game.addFile("Placed.xml", xml);
        return createTemplate("Placed");
    }
    Ref<BannersAndFeeds> backEnd;
};
}

TEST_F(Mediation, AVideoPaysOnlyWhenWatchedToItsEnd) {
    // Other tests may have logged errors before, so the end compares with this count and not with
    // zero.
    size_t errors = logs::count(logs::Level::error);
    launch();
    showVideo();
    // Left after 4.9 seconds the video pays nothing, while the second one, closed after 5.2, does.
    ASSERT_EQ(playScript(game, "wait 4.9 \n expect text \"Test ad\" \n back \n wait 3"), "");
    showVideo();
    game.play(5.2);
    EXPECT_FALSE(control().IsRvReady()) << "nothing is loaded while it plays";
    ASSERT_EQ(playScript(game, "tap TestAdCard/CloseBtn \n wait 1"), "");
    EXPECT_THAT(results, ElementsAre(false, true));
    EXPECT_TRUE(control().IsRvReady());
    // Two videos, but one event of each kind: the first ends in the failure, the second in the
    // completion.
    for (auto event : {"af_ad_end", "RV_played_complete", "RV_show_fail"})
        EXPECT_EQ(game.eventsSent(event), 1) << event;
    EXPECT_EQ(logs::count(logs::Level::error), errors);
}

TEST_F(Mediation, WhatFailsToShowIsReportedAndLoadedAgain) {
    launch();
    // Set after the launch, when both ads are loaded. Only showing fails, so the loading that
    // follows can succeed.
    network().failsToShow = true;
    bool pageFailed = false;
    ZubEvents::PageAdsFailPlayEvent.add(&listener, [&] { pageFailed = true; });
    showVideo();
    ZubAdsManager::Instance->ShowPageAds();
    game.play(0.2);
    EXPECT_THAT(results, ElementsAre(false));
    EXPECT_TRUE(pageFailed);
    game.play(3);
    EXPECT_TRUE(control().IsRvReady() && control().IsPageAdsReady());
}

TEST_F(Mediation, FailedLoadsBackOffAndOneSuccessEndsThat) {
    // Has a key for videos but none for full pages, and a network that never fills a request.
    game.addFile("_Services/Ads.xml", R"(<node code="LocalAdNetwork MediationAdControl" RvKey="v" noFill="true"/>)");
    std::vector<float> intervals;
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [&] {
        EXPECT_FALSE(control().IsRvReady());
        // Added before the game starts, or the first failure would be missed.
        network().rewarded.loadFailed.add(&listener, [&](auto&) { intervals.push_back(control().video.interval); });
    });
    game.play(100);
    // Each failure doubles the interval from 2 up to the limit of 64, so the sixth stays where the
    // fifth was.
    EXPECT_THAT(intervals, ElementsAre(4, 8, 16, 32, 64, 64));
    network().noFill = false;
    // The longest pause is 64 seconds, so 65 are enough to reach the next try.
    ASSERT_TRUE(game.playUntil([] { return control().IsRvReady(); }, 65));
    EXPECT_EQ(control().video.interval, 2);
    EXPECT_EQ(control().page.state, ZubAdsStatus::ShouldShow) << "it has no ad unit";
}

TEST_F(Mediation, AnInterstitialIsReportedOnceAndStaysLoadedWhileItShows) {
    launch();
    // A second recorder in the same world. The ad must still be reported once, not once for each
    // of them.
    world().root().addChild("Second")->add<GameAnalysicTool>();
    ZubAdsManager::Instance->ShowPageAds();
    ASSERT_EQ(playScript(game, "tap AdPanel \n wait 16"), "");
    // The state stays as it is while the ad is on the screen.
    EXPECT_EQ(control().page.state, ZubAdsStatus::Loaded);
    EXPECT_EQ(game.eventsSent("IN_show_success"), 1);
    EXPECT_EQ(AnalyticsRecorder::Instance->last("IN_clicked")->values.at("Position"), "None");
    ASSERT_EQ(playScript(game, "back \n wait 1.2"), "");
    EXPECT_TRUE(control().IsPageAdsReady());
}

TEST_F(Mediation, IsToldTheStoredConsentsAtEachLaunch) {
    keyStore().setInt("EnableInfoDataSup", 0);
    launch();
    // The stored key allows, while the network is told what is forbidden: a 0 there becomes true
    // here.
    EXPECT_EQ(*AdMediation::doNotSell, std::optional(true));
    EXPECT_EQ(*AdMediation::ageRestrictedUser, std::optional(false));
}

TEST_F(AutoAds, ABannerIsAskedForAgainAfterAFailureAndLongAfterItsClosing) {
    ZubAdsManager::Instance->ShouldShowBanner = false;
    place("<GameAutoBanner/>");
    // As long as banners are switched off, the node on the screen must not ask for one.
    game.play(1);
    EXPECT_EQ(backEnd->calls, "");
    ZubAdsManager::Instance->ShouldShowBanner = true;
    game.play(31);
    EXPECT_EQ(backEnd->calls, "B");
    ZubEvents::BannerFailedEvent();
    // After a failure the next request comes within 15 seconds. After a banner was shown and
    // closed it takes longer: not yet at 119 seconds, but by 135.
    game.play(15);
    ZubEvents::BannerShowEvent();
    ZubEvents::BannerClosedEvent();
    game.play(119);
    EXPECT_EQ(backEnd->calls, "BB");
    game.play(16);
    EXPECT_EQ(backEnd->calls, "BBB");
    // One banner shown and one closed, while the failure in between adds to neither.
    EXPECT_EQ(game.eventsSent("Banner_show_success") + game.eventsSent("Banner_closed"), 2);
}

TEST_F(AutoAds, AFeedAdComesWhenItIsLoadedAndGoesWithItsScreen) {
    auto screen = place(R"(<GameAutoFeedAds FeedAdPlace="Garage"/>)");
    EXPECT_EQ(AnalyticsRecorder::Instance->last("Feed_request")->values.at("Position"), "Garage");
    backEnd->feedReady = true;
    ZubEvents::FeedAdsLoadedEvent();
    // An ad is loaded and ready, but the switch alone decides, so the event must pass without
    // effect.
    EXPECT_EQ(backEnd->calls, "") << "feed ads are switched off";
    ZubAdsManager::Instance->EnableFeedAds = true;
    ZubEvents::FeedAdsLoadedEvent();
    screen->destroy();
    // Gives the screen a frame to go, and its ad to be hidden. The event after it finds no node
    // that would show the ad again.
    game.frames();
    ZubEvents::FeedAdsLoadedEvent();
    EXPECT_EQ(backEnd->calls, "Ff");
}

TEST_F(AutoAds, TheCheatPanelsKeysReachTheBackEnds) {
    // Feeds are off by default and shown only when ready, so both are set before the panel's keys
    // are tried.
    ZubAdsManager::Instance->EnableFeedAds = backEnd->feedReady = true;
    EXPECT_EQ(playScript(game,
                         "open _Popup/GameStartPopup \n tap ServiceTab \n tap ShowBannerBtn \n tap HideBannerBtn \n"
                         "tap ShowFeedBtn \n tap HideFeedBtn \n tap FullScreenAdsBtn \n tap PageAdsBtn"),
              "");
    // Neither of the last two keys, for full-screen and page ads, may reach the banners or feeds.
    EXPECT_EQ(backEnd->calls, "BbFf");
}

TEST(AdScreens, Fit) {
    // The card is checked in all languages, the mediation panel in English alone.
    EXPECT_EQ(flawsOf("_Popup/TestAdCard", allLanguages), "");
    EXPECT_EQ(flawsOf("_Popup/AdMediationPopup", {"en"}), "");
}
