/*
 * Answers the questions about terms, ads, age and permissions in a loaded game, mostly through
 * scripts that tap the real popups, and then looks at what was stored. Create() opens a popup only
 * while its question is open, so several tests call it a second time to show that the answer was
 * kept. A new LoadedGame starts without earlier answers, which lets the loops ask again. The last
 * test lays out the service screens and expects no flaws.
 */
#include "config/platform_config.h"
#include "core/events.h"
#include "engine/device/services.h"
#include "engine/test/play_script.h"
#include "services/ads/ad_mediation.h"
#include "services/consent/age_gate.h"
#include "services/consent/consent_popups.h"
#include "services/consent/privacy_switches.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

TEST(Consent, TheTermsAreAcceptedOnlyWithEveryBoxTicked) {
    LoadedGame game("ko");
    auto popup = GameAgePpTosPopup::Create();
    EXPECT_EQ(popup->CurLanguage, GameLanguage::Korean);
    // The back key and the disabled button must do nothing. The total toggle ticks all boxes, and
    // unticking one takes the total back without touching the others.
    ASSERT_EQ(playScript(game,
                         "wait 1 \n back \n tap AcceptBtn_Disable \n tap AgeTotalToggle \n"
                         "expect shown AcceptBtn_Enable \n tap AgeAcceptToggles[1] \n expect gone AcceptBtn_Enable"),
              "");
    EXPECT_FALSE(popup->AgeTotalToggle->on);
    EXPECT_TRUE(popup->AgeAcceptToggles[0]->on);

    ASSERT_EQ(playScript(game, "tap RejectBtn"), "");
    // Refusing asks the device to quit but stores no answer. The popup stays, so the same one can
    // still be accepted below.
    EXPECT_TRUE(deviceServices().quitWanted);
    EXPECT_EQ(GameAgePpTosPopup::accepted, 0);

    ASSERT_EQ(playScript(game, "tap AgeAcceptToggles[1] \n tap AcceptBtn_Enable \n expect value GameAgeAccept = 1"),
              "");
    // The handle turns empty once its popup is gone, so this checks that accepting has closed it.
    EXPECT_FALSE(popup);
    EXPECT_EQ(*AdMediation::ageRestrictedUser, std::optional(false));
    EXPECT_FALSE(GameAgePpTosPopup::Create());
}

TEST(Consent, TheAnswerAboutAdsIsStoredAndNotAskedAgain) {
    for (bool allows : {true, false}) {
        LoadedGame game;
        GamePersonalAdsPopup::Create();
        ASSERT_EQ(playScript(game, allows ? "tap AllowBtn" : "tap RefuseBtn"), "");
        // The default of -1 differs from both answers, so one that was not stored cannot pass for
        // a refusal.
        EXPECT_EQ(keyStore().getInt("EnableAdDataSup", -1), int(allows));
        EXPECT_FALSE(GamePersonalAdsPopup::Create());
    }
}

TEST(Consent, WhoTapsOnWhereHeHasAcceptedTheTermsAllowsNoAds) {
    for (const char* language : {"en", "ko", "fr"}) {
        LoadedGame game(language);
        auto terms = GameAgePpTosPopup::Create();
        game.play(0.5);
        for (auto& box : terms->AgeAcceptToggles) box->tap();
        game.play(0.5);
        // Taken while the button can still be reached, since it goes away with the tap. value()
        // throws if it cannot be.
        const vec2 accept = ui::reach("AcceptBtn_Enable").value();
        game.tapAt(accept);
        GamePersonalAdsPopup::Create();
        game.play(0.7);
        // The same spot again, now with the question about ads on top of it. The tap may miss or
        // refuse, but must not allow.
        game.tapAt(accept);
        game.frames(2);
        EXPECT_FALSE(GamePersonalAdsPopup::answered == 1 && GameData::EnablePersonalAd) << language;
    }
}

TEST(Consent, ThePolicyPopupLinksSwitchesAndAgrees) {
    LoadedGame game;
    GamePolicyPopup::Create();
    // The first tap opens the one address counted below. The second switches personalized ads off,
    // and that has to survive the agreement.
    ASSERT_EQ(playScript(game, "tap ServiceBtn \n tap AdSetBtn \n expect value ComEnablePersonalizedAds = 0 \n"
                               "expect shown disableUi \n tap AcceptBtn"),
              "");
    EXPECT_EQ(deviceServices().openedUrls.size(), 1u);
    EXPECT_FALSE(GamePolicyPopup::Create());
}

TEST(Consent, TheBackKeyPutsTheAgeNoticeAway) {
    LoadedGame game;
    Ref<Node> notice = createTemplate("_Popup/GameCADPAPopup");
    // Lets the notice start, so that it is there to receive the back key.
    game.frames();
    ZubBackEventService::ProcessBackEvent();
    game.frames();
    EXPECT_FALSE(notice);
}

TEST(AgeGate, LetsPassFromTheSixteenthBirthdayOn) {
    LoadedGame game;  // on the 5th of March 2024
    auto gate = GameAgePopup::Create();
    game.play(0.5);
    // Sixteen years before the game's date: 2024 - 16 = 2008.
    EXPECT_EQ(gate->YearScroll->GetCurValue(), 2008);
    gate->MonthScroll->turnTo(3);
    // Born on the 6th of March 2008, the player turns sixteen tomorrow and is held back. One step
    // back on the day wheel makes it the 5th, so the birthday is today and the gate opens.
    gate->DayScroll->turnTo(6);
    ASSERT_EQ(playScript(game, "wait 1 \n tap 1_Continue \n expect text AgeTitleDes has \"16\" \n tap 2_Back \n"
                               "tap DayScroll/PreBtn \n wait 1 \n tap 1_Continue"),
              "");
    EXPECT_FALSE(gate);
    EXPECT_EQ(GameAgePopup::birthDate.get(), DateTime::of(2008, 3, 5));
    EXPECT_FALSE(GameAgePopup::Create());
}

TEST(AgeGate, TheDayWheelKeepsWithinItsMonth) {
    LoadedGame game;
    auto gate = GameAgePopup::Create();
    ASSERT_EQ(playScript(game, "wait 0.5 \n tap DayScroll/PreBtn \n wait 1"), "");
    // The wheel begins at the 1st of January, so one step back goes round to the 31st.
    EXPECT_EQ(gate->DayScroll->GetCurValue(), 31);
    ASSERT_EQ(playScript(game, "tap MonthScroll/NextBtn \n wait 1.5"), "");
    // February 2008 has 29 days, so the 31st is pulled back to the last one. A year earlier it has
    // 28, and the day follows again.
    EXPECT_EQ(gate->DayScroll->GetCurValue(), 29);
    ASSERT_EQ(playScript(game, "tap YearScroll/PreBtn \n wait 1.5"), "");
    EXPECT_EQ(gate->DayScroll->GetCurValue(), 28);
}

TEST(Permissions, AreAskedOnAndroidOnly) {
    LoadedGame game;
    std::vector<std::string> refused;
    ZubEvents::PeDeniedAndDontAskAgainAc.add(&world().root(),
                                             [&](const std::string& name) { refused.push_back(name); });
    // The storage permission is left unset, and is granted when asked for on Android.
    deviceServices().permissions["camera"] = Permission::deniedForGood;
    for (auto device : {DeviceType::PC_Mac, DeviceType::Android}) {
        PlatformConfig::Instance().Device = device;
        ZubPermissionHandler::RequestPermission(std::vector<std::string>{"camera", "storage"});
        game.frames(2);
        EXPECT_EQ(ZubPermissionHandler::IsPermissionGranted("storage"), device == DeviceType::Android);
    }
    // One entry after two rounds: the request on the PC must not report a refusal either.
    EXPECT_EQ(refused, std::vector<std::string>{"camera"});
}

class ServiceScreens : public testing::TestWithParam<const char*> {};
TEST_P(ServiceScreens, FitEveryDevice) { EXPECT_EQ(flawsOf(GetParam()), ""); }
INSTANTIATE_TEST_SUITE_P(All, ServiceScreens,
                         testing::Values("GameAgePpTosPopup", "GameAgePpTosPopup_Ko", "GamePersonalAdsPopup",
                                         "GamePolicyPopup", "GameAgePopup", "AndroindPermissionPopup",
                                         "_Popup/GameCADPAPopup", "_Popup/GameRVFullTipPopup", "_Popup/GameRateUsPopup",
                                         "_Popup/GameSettingPopup"),
                         [](auto& each) {
                             // The names of parameterized tests may hold no slash, so the folder
                             // is cut off. Without a slash rfind() gives npos, and npos + 1 wraps
                             // to 0, which keeps the whole name.
                             std::string path = each.param;
                             return path.substr(path.rfind('/') + 1);
                         });
