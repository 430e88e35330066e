/*
 * Drives the ads manager, the video key, tutorial reports and two small keys without a real ad
 * network. Fake back ends sit on the same node as ZubAdsManager and are in place before
 * InitService. The tests then play the network's part by calling the back end's result and closed
 * callbacks or by firing ZubEvents, and collect the outcome from event listeners, counters and the
 * recorder.
 */
#include "config/platform_config.h"
#include "core/scene_id.h"
#include "core/tables/task_tables.h"
#include "framework/ads/ads_manager.h"
#include "framework/ads/video_button.h"
#include "framework/analytics/event_recorder.h"
#include "framework/buttons/small_buttons.h"
#include "framework/shell_fixture.h"
#include "framework/sound/sound_manager.h"

namespace {
// Never answers by itself: a test decides when the reward and the closing arrive by calling
// RvResultAc and RvClosedAc, in either order. The counters tell a showing from a mere request.
class ObedientVideos : public Component, public ZubRvAdsBase {
public:
    bool ready = true;
    int requested = 0, shown = 0;
    void InitRvAds() override {}
    bool IsRvReady() override { return ready; }
    void RequestRvAds() override { ++requested; }
    void ShowRvAds() override { ++shown; }
};

/// Notes each showing: i(nterstitial), v(ideo), f(eed), s(plash).
class OtherAds : public Component,
                 public ZubPageAdsBase,
                 public ZubFullScreenAdsBase,
                 public ZubFeedAdsBase,
                 public ZubSplashAdsBase {
public:
    // One flag answers for all four kinds of ad.
    bool ready = false;
    std::string shown;
    int pagesRequested = 0;
    void InitPageAds() override {}
    void RequestPageAds() override { ++pagesRequested; }
    bool IsPageAdsReady() override { return ready; }
    void ShowPageAds() override { shown += 'i'; }
    void InitFuScAds() override {}
    void RequestFuScAds() override {}
    bool IsFuScAdsReady() override { return ready; }
    void ShowFuScAds() override { shown += 'v'; }
    void InitFeedAds() override {}
    void RequestFeedAds() override {}
    bool IsFeedAdsReady() override { return ready; }
    void ShowFeedAds() override { shown += 'f'; }
    void HideFeedAds() override {}
    void InitSplashAds() override {}
    void RequestSplashAds() override {}
    bool IsSplashAdsReady() override { return ready; }
    void ShowSplashAds() override { shown += 's'; }
    void HideSplashAds() override {}
};

using Videos = ShellTest;
using Reports = ShellTest;
using SmallKeys = ShellTest;
}

TEST_F(Videos, OnlyARewardInTimePays) {
    auto services = game.world.root().addChild("Services");
    auto videos = services->add<ObedientVideos>();
    auto ads = services->add<ZubAdsManager>();
    ads->InitService();
    std::string results;
    // Each result is appended as its item and a sign, so the text shows order, duplicates and
    // whether it paid at once.
    ZubEvents::rewardVideoResultEvent.add(
        &listener, [&](const AdsItemData& item, bool pays) { results += item.rvItemId + (pays ? "+" : "-"); });

    // The usual order: the reward comes first, and the closing then settles it as paid within
    // three frames.
    ads->ShowRewardVideo({"early"});
    videos->RvResultAc(true);
    videos->RvClosedAc();
    game.frames(3);
    EXPECT_EQ(results, "early+");

    // Here the closing comes first. The manager holds the result open, and a reward 1.5 seconds
    // later still pays.
    ads->ShowRewardVideo({"late"});
    videos->RvClosedAc();
    game.play(1.5);
    videos->RvResultAc(true);
    game.frames(4);
    ads->ShowRewardVideo({"never"});
    videos->RvClosedAc();
    // The wait for a late reward ends about two seconds after the closing: at 1.9 nothing has been
    // reported, at 2.1 the video is refused.
    game.play(1.9);
    EXPECT_EQ(results, "early+late+");
    game.play(0.2);
    EXPECT_EQ(results, "early+late+never-");

    // With no video ready, nothing is shown and no result is sent; one is requested instead. The 3
    // showings are those of early, late and never.
    videos->ready = false;
    ads->ShowRewardVideo({"unready"});
    game.play(3);
    EXPECT_EQ(results, "early+late+never-");
    EXPECT_EQ(videos->shown, 3);
    EXPECT_EQ(videos->requested, 1);
}

TEST_F(Videos, OtherAdsShowOnlyWhenReadyAndAFullScreenOneOnceAtATime) {
    auto services = game.world.root().addChild("Services");
    auto backEnd = services->add<OtherAds>();
    auto ads = services->add<ZubAdsManager>();
    ads->InitService();
    std::string results;
    ZubEvents::fullScreenAdsResultAc.add(
        &listener, [&](const AdsItemData& item, bool pays) { results += item.rvItemId + (pays ? "+" : "-"); });
    auto showAll = [&](const std::string& item) {
        ads->ShowPageAds();
        ads->ShowFullScreenAds({item});
        ads->ShowFeedAds();
        ads->ShowSplashAds();
        // Hands back the letters of this round and empties the note, so each call sees its own
        // showings only.
        return std::exchange(backEnd->shown, "");
    };
    EXPECT_EQ(showAll("unready"), "");
    backEnd->ready = true;
    EXPECT_EQ(showAll("first"), "ivfs");
    // The video of the first round has not been closed yet, so a second one is held back while the
    // other three kinds still show.
    EXPECT_EQ(showAll("second"), "ifs");
    backEnd->FuScResultAc(true);
    backEnd->FuScClosedAc();
    game.play(1);
    // The video that was held back leaves no trace here, neither paid nor refused.
    EXPECT_EQ(results, "first+");

    int requested = backEnd->pagesRequested;
    ZubEvents::pageAdsCloseEvent();
    game.play(1);
    EXPECT_EQ(backEnd->pagesRequested, requested + 1);
}

TEST_F(Videos, AdsStartTheirPausesAndOnIOSGiveBackOnlyTheSoundThatWasOn) {
    // Music is switched off before the launch, so that its layer has a reason to stay muted when
    // the sound comes back below.
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] { GameData::EnableBgMusic = false; });
    auto now = float(world().clocks.game);
    ZubEvents::pageAdsCloseEvent();
    // The field holds the moment on the game clock when the pause ends, not its length: 120
    // seconds from now.
    EXPECT_NEAR(*GameManager::PageAdsTime_Interstitial, now + 120, 0.01);
    EXPECT_EQ(GameManager::PageAdsAllCount, 1);

    PlatformConfig::Instance().Device = DeviceType::iOS;
    ZubEvents::RvShowedEvent();
    EXPECT_TRUE(ZubSoundManager::IsSoundMuteByLayer(SoundLayer::Main));
    // On iOS the showing mutes and the result gives the sound back, even when the video did not
    // pay. The Music layer must stay silent because the player had turned it off.
    ZubEvents::rewardVideoResultEvent(AdsItemData{}, false);
    EXPECT_FALSE(ZubSoundManager::IsSoundMuteByLayer(SoundLayer::Main));
    EXPECT_TRUE(ZubSoundManager::IsSoundMuteByLayer(SoundLayer::Music));
    EXPECT_EQ(*GameManager::PageAdsTime_Rv, 0);
    ZubEvents::rewardVideoResultEvent(AdsItemData{}, true);
    // Only a video that paid starts this pause, of 30 seconds; the refused one above left it at 0.
    EXPECT_NEAR(*GameManager::PageAdsTime_Rv, now + 30, 0.01);
}

TEST_F(Videos, TheKeyPaysInsideTheClickWithItsPriceOrForNothing) {
    game.addFile(
        "Offer.xml",
        R"(<Box order="5"><VideoKey name="RvBtn" text="x" CheckCurrencyKey="Gem" CheckCurrencyNum="3"/></Box>)");
    // Exactly one price is owned. The first tap spends the 3 Gem, and the second finds none left
    // and pays for nothing.
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] { ZubKeys::SetCurrency("Gem", 3); });
    int paid = 0;
    create<ZubAdsBtnRv>("Offer")->offer("place", "name", &listener, [&] { ++paid; });
    game.play(0.2);
    EXPECT_FALSE(ui::isVisible("RvTicketItem"));
    game.tap("RvBtn");
    // Checked straight after the tap, before any further play time, since the payment has to
    // happen within the tap itself.
    EXPECT_EQ(paid, 1);
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 0);
    game.play(0.2);
    game.tap("RvBtn");
    EXPECT_EQ(paid, 2);
    EXPECT_TRUE(ui::isVisible("RvTicketItem"));
    for (auto event : {"af_ad_show", "RV_UseTicket", "RV_Free"}) EXPECT_EQ(game.eventsSent(event), 1) << event;

    // A result reaches the offer only if it names the offer's place and has paid. WatchedRvCount
    // follows the same rule, so it ends at 1: neither the other place nor the two taps add to it.
    ZubEvents::rewardVideoResultEvent({"another place"}, true);
    ZubEvents::rewardVideoResultEvent({"place"}, false);
    EXPECT_EQ(paid, 2);
    ZubEvents::rewardVideoResultEvent({"place"}, true);
    EXPECT_EQ(paid, 3);
    EXPECT_EQ(GameData::WatchedRvCount, 1);
}

TEST_F(Reports, ATutorialStepGoesOutUnderItsKindAndNotItsName) {
    game.launch();
    auto& step = GameData::AllGameGuideEventGldDic.begin()->second;
    // The event is sent by its key but recorded under the step's EventType, with the step's name
    // as a value. A second event joins name and level with an underscore.
    Analytics::SendEvent(step.EventKey);
    auto& recorder = *AnalyticsRecorder::Instance;
    EXPECT_EQ(recorder.count(step.EventKey), 0);
    ASSERT_EQ(recorder.count(step.EventType), 1);
    EXPECT_EQ(recorder.last(step.EventType)->values.at("Guide_name"), step.Name);
    EXPECT_EQ(recorder.last("af_tutorial_completion")->values.at("af_content"), step.Name + "_" + step.level);
}

TEST_F(SmallKeys, TheAudioKeyFlipsStoresAndMutes) {
    game.addFile(
        "Key.xml",
        R"(<Box code="ZubAudioToggleBtn" selfLayer="Main"><Box name="enableUi"/><Box name="disableUi"/></Box>)");
    auto key = create<ZubAudioToggleBtn>("Key");
    key->tap();
    // The key is set to the Main layer, so it turns off the effects and leaves the music setting
    // alone.
    EXPECT_FALSE(GameData::EnableEffectMusic);
    EXPECT_TRUE(GameData::EnableBgMusic);
    EXPECT_TRUE(ZubSoundManager::IsSoundMuteByLayer(SoundLayer::Main));
    EXPECT_FALSE(key->enableUi->shown());
}

TEST_F(SmallKeys, TheNinthQuickTapShowsTheBuild) {
    game.addFile("Line.xml", R"(<Text code="ZubVersionView" text="x"/>)");
    auto line = create<ZubVersionView>("Line");
    auto showsAfter = [&](int taps) {
        // The pause comes first in order to break off any earlier run of taps. Taps half a second
        // apart count together, but two runs of 8 must not add up to 16.
        game.play(1);
        for (; taps > 0; --taps) {
            line->tap();
            game.play(0.5);
        }
        return line->node().find<Text>()->text.find("build") != std::string::npos;
    };
    EXPECT_FALSE(showsAfter(8));
    EXPECT_FALSE(showsAfter(8));
    EXPECT_TRUE(showsAfter(9));
}
