#include "core/tables/task_tables.h"
#include "framework/ads/ads_manager.h"
#include "framework/ads/video_button.h"
#include "framework/analytics/event_recorder.h"
#include "framework/buttons/small_buttons.h"
#include "framework/shell_fixture.h"
#include "framework/sound/sound_manager.h"

namespace {
class ObedientVideos : public Component, public ZubRvAdsBase {
public:
    bool ready = true;
    int requested = 0, shown = 0;
    void InitRvAds() override {}
    bool IsRvReady() override { return ready; }
    void RequestRvAds() override { ++requested; }
    void ShowRvAds() override { ++shown; }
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
    ZubEvents::rewardVideoResultEvent.add(
        &listener, [&](const AdsItemData& item, bool pays) { results += item.rvItemId + (pays ? "+" : "-"); });

    ads->ShowRewardVideo({"early"});
    videos->RvResultAc(true);
    videos->RvClosedAc();
    game.frames(3);
    EXPECT_EQ(results, "early+");

    ads->ShowRewardVideo({"late"});
    videos->RvClosedAc();
    game.play(1.5);
    videos->RvResultAc(true);
    game.frames(4);
    ads->ShowRewardVideo({"never"});
    videos->RvClosedAc();
    game.play(1.9);
    EXPECT_EQ(results, "early+late+");
    game.play(0.2);
    EXPECT_EQ(results, "early+late+never-");

    videos->ready = false;
    ads->ShowRewardVideo({"unready"});
    game.play(3);
    EXPECT_EQ(results, "early+late+never-");
    EXPECT_EQ(videos->shown, 3);
    EXPECT_EQ(videos->requested, 1);
}

TEST_F(Videos, TheKeyPaysInsideTheClickWithItsPriceOrForNothing) {
    game.addFile(
        "Offer.xml",
        R"(<Box order="5"><VideoKey name="RvBtn" text="x" CheckCurrencyKey="Gem" CheckCurrencyNum="3"/></Box>)");
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] { ZubKeys::SetCurrency("Gem", 3); });
    int paid = 0;
    create<ZubAdsBtnRv>("Offer")->offer("place", "name", &listener, [&] { ++paid; });
    game.play(0.2);
    EXPECT_FALSE(ui::isVisible("RvTicketItem"));
    game.tap("RvBtn");
    EXPECT_EQ(paid, 1);
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 0);
    game.play(0.2);
    game.tap("RvBtn");
    EXPECT_EQ(paid, 2);
    EXPECT_TRUE(ui::isVisible("RvTicketItem"));
    for (auto event : {"af_ad_show", "RV_UseTicket", "RV_Free"}) EXPECT_EQ(game.eventsSent(event), 1) << event;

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
    EXPECT_FALSE(GameData::EnableEffectMusic);
    EXPECT_TRUE(GameData::EnableBgMusic);
    EXPECT_TRUE(ZubSoundManager::IsSoundMuteByLayer(SoundLayer::Main));
    EXPECT_FALSE(key->enableUi->shown());
}

TEST_F(SmallKeys, TheNinthQuickTapShowsTheBuild) {
    game.addFile("Line.xml", R"(<Text code="ZubVersionView" text="x"/>)");
    auto line = create<ZubVersionView>("Line");
    auto showsAfter = [&](int taps) {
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
