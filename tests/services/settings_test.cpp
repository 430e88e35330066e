/*
 * Plays the settings popup, its panels and the rating popup by script on a launched game, then
 * checks saved data, opened pages and reported events. A script returns an empty string when every
 * line succeeded, so each is compared with "". The fixture listens to analytics only after the
 * launch, which keeps launch events out of its list. The layout test needs no launch: it builds
 * the popup from its template and looks for flaws in one panel at a time.
 */
#include "core/analytics.h"
#include "core/rewards/rewards.h"
#include "engine/device/services.h"
#include "engine/test/play_script.h"
#include "framework/device/vibration.h"
#include "services/ads/ad_mediation.h"
#include "services/settings/rate_us.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

namespace {
struct SettingsPopup : testing::Test {
    void SetUp() override {
        game.launch();
        Analytics::sent.add(&world().root(), [this](const AnalyticsEvent& event) {
            // Each value becomes an entry such as "RateUsStar 4"; an event without values leaves
            // none, so it has to be checked through game.eventsSent.
            for (auto& [name, value] : event.values) reported.push_back(event.name + " " + value);
        });
    }
    std::string play(const std::string& lines) { return playScript(game, lines); }
    // Demands exactly one entry, so an event reported twice fails as well.
    bool wasReported(const std::string& event) const { return std::ranges::count(reported, event) == 1; }

    // Declared before the game and so destroyed after it, as the listener may still write here
    // while the game shuts down.
    std::vector<std::string> reported;
    LaunchedGame game;
};
}

TEST_F(SettingsPopup, SwitchesVibrationAndCountsItsOpenings) {
    ASSERT_EQ(play("tap SettingBtn \n wait popup GameSettingPopup"), "");
    // Clears what the taps so far may have caused, so that the counts below start from zero.
    deviceServices().vibrations.clear();
    ASSERT_EQ(play("tap ShakeBtn \n expect value EnableShake = 0"), "");
    EXPECT_EQ(deviceServices().vibrations.size(), 1u);  // the warning
    GameVibrationTool::ShakeContinuous(1, 1, 1);
    EXPECT_EQ(deviceServices().vibrations.size(), 1u);
    EXPECT_TRUE(wasReported("Setting_popup_vibration off"));

    // The switch must still show as off after reopening, and the show event carries the number of
    // openings, now 2.
    ASSERT_EQ(play("back \n wait gone GameSettingPopup \n tap SettingBtn \n wait popup GameSettingPopup \n"
                   "expect shown ShakeBtn/disableUi \n tap Btn_SDK \n tap ServiceBtn"),
              "");
    EXPECT_TRUE(wasReported("Setting_popup_show 2"));
    EXPECT_EQ(game.eventsSent("Setting_popup_TOU"), 1);
    EXPECT_EQ(deviceServices().openedUrls.size(), 2u);
}

TEST_F(SettingsPopup, TheBackKeyEndsOneLayerAtATime) {
    // Each back closes only the topmost panel; the popup itself goes with the last one, once no
    // panel is left open.
    ASSERT_EQ(play("tap SettingBtn \n tap PolicyPanelOpenBtn \n tap SharingBtn \n back \n expect gone PPInfoPanel \n"
                   "back \n expect gone PolicyPanel \n tap AvatarBtn \n back \n expect gone AvatarPanel \n"
                   "expect popup GameSettingPopup \n back \n wait gone GameSettingPopup"),
              "");
}

TEST_F(SettingsPopup, TurningSharingOffIsConfirmedFirst) {
    // Saving with the switch off brings up a question first. The script starts from the policy
    // panel, where KeepBtn also returns to, so it can be played twice.
    const std::string turnOff = "tap SharingBtn \n tap Toggle_Sup \n tap SaveBtn \n expect shown AskPanel \n";
    ASSERT_EQ(play("tap SettingBtn \n tap PolicyPanelOpenBtn \n tap Toggle_PersonAd \n" + turnOff + "tap KeepBtn"), "");
    // Keeping leaves usage sharing on, but the personal ad switch turned off in the same visit
    // stays off.
    EXPECT_FALSE(GameData::EnablePersonalAd);
    EXPECT_TRUE(GameData::EnableInfoDataSup);

    ASSERT_EQ(play(turnOff + "tap TurnOffBtn \n expect reachable PolicyPanelCloseBtn"), "");
    EXPECT_FALSE(GameData::EnableInfoDataSup);
    // Sharing of ad data is a separate setting and stays on, while the ad side is told not to
    // sell.
    EXPECT_TRUE(GameData::EnableAdDataSup);
    EXPECT_EQ(*AdMediation::doNotSell, std::optional(true));
}

TEST_F(SettingsPopup, EditsNameAndPicture) {
    ASSERT_EQ(
        play("tap SettingBtn \n tap AvatarBtn \n tap playeravatar_002 \n expect gone AvatarPanel \n tap NameField"),
        "");
    EXPECT_EQ(GameData::PlayerAvatar.get(), "playeravatar_002");
    // Thirty backspaces empty the field whatever short name it holds.
    const std::string eraseAll(30, '\b');
    game.type(eraseAll + " Ada\n");
    ASSERT_EQ(play("wait 0.1 \n tap NameField"), "");
    // A name of spaces alone is refused and the old one stays; the leading space of " Ada" is
    // kept.
    game.type(eraseAll + "  \n");
    game.frames();
    EXPECT_EQ(GameData::PlayerName.get(), " Ada");
}

TEST_F(SettingsPopup, TheRatingIsAskedOnceADayUntilItIsGiven) {
    auto asks = [&](int level) {
        Rewards::askForRating(level);
        return game.popupOpen("GameRateUsPopup");
    };
    EXPECT_FALSE(asks(3));
    ASSERT_TRUE(asks(2));
    // A tap beside the popup does not close it, but the back key does. Closing it unrated still
    // uses up the day's question.
    ASSERT_EQ(
        play("tap 20 700 \n wait 1 \n expect popup GameRateUsPopup \n back \n wait gone GameRateUsPopup \n wait 0.5"),
        "");
    EXPECT_FALSE(asks(2));

    GameData::TimeOffset = days;
    ASSERT_TRUE(asks(2));
    // Without a star, submitting does nothing. Of two taps the later counts, so 4 is reported, not
    // 5.
    ASSERT_EQ(play("tap SubmitBtn \n wait 1 \n expect not reachable ThanksBtn \n"
                   "tap TapStar:5 \n tap TapStar:4 \n tap SubmitBtn \n tap ThanksBtn \n wait 1"),
              "");
    EXPECT_TRUE(wasReported("RateUsStar 4"));
    GameData::TimeOffset = 2 * days;
    // A new day no longer brings the question back once a rating was given, though the settings
    // button below still opens it.
    EXPECT_FALSE(asks(2));

    EXPECT_EQ(play("tap SettingBtn \n tap RateUsBtn \n tap TapStar:5 \n tap SubmitBtn \n wait 1 \n"
                   "expect gone GameRateUsPopup and gone GameSettingPopup and value ComRateStartCount = 5"),
              "");
}

TEST(SettingsPanels, FitEveryDevice) {
    for (std::string name : {"PPInfoPanel", "AskPanel", "AvatarPanel", "PolicyPanel"}) {
        auto open = [&](LoadedGame& game) {
            auto popup = createTemplate("_Popup/GameSettingPopup");
            game.play(0.5);
            // The policy panel is shown beneath the panels that open from it, but not beneath the
            // avatar panel.
            popup->findNode("PolicyPanel")->show(name != "AvatarPanel");
            game.frames(2);
            popup->findNode(name)->show();
            return popup->findNode(name);
        };
        EXPECT_EQ(flawsOf(open), "") << name;
    }
}
