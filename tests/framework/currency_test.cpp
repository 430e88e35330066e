/*
 * Follows money from a payment or cost to what the player sees. The stored amount changes at once,
 * while the bars and the level badge catch up over the next second or two, so the tests step the
 * clock and compare the store with the screen on the way. Shortages, offers and bars that are
 * missing, doubled or destroyed are covered as well.
 */
#include "core/events.h"
#include "core/popularity.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/top_up.h"
#include "engine/ui/second_tap.h"
#include "framework/analytics/event_recorder.h"
#include "framework/currency/level_badge.h"
#include "framework/currency/payment.h"
#include "framework/popups/popup.h"
#include "framework/shell_fixture.h"

namespace {
// The tests calculate from the start set here, 100 Gold and 20 Gem. owned() reads the store and
// shownGold() the text on the bar, which lags behind while icons fly.
class Currency : public ShellTest {
protected:
    void SetUp() override {
        game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] {
            ZubKeys::SetCurrency("Gold", 100);
            ZubKeys::SetCurrency("Gem", 20);
        });
        GameManager::EnableAutoPop = false;
    }
    static float owned(const std::string& currency) { return ZubKeys::GetCurrency(currency); }
    std::string shownGold() { return game.text("BtnMainStoreGold"); }
    size_t iconsFlying() { return game.world.root().findAll<ComFlyIconTool>().size(); }
};
}

TEST_F(Currency, APaymentIsStoredAtOnceAndCountedWhenTheIconsArrive) {
    payWithIcons("Gold", 800, "test", vec2(0));
    EXPECT_EQ(owned("Gold"), 900);
    EXPECT_EQ(owned(ZubKeys::GetAllEarnCurrencyKey("Gold")), 800);
    EXPECT_GE(iconsFlying(), 10u);
    EXPECT_LE(iconsFlying(), 13u);
    auto first = game.world.root().findBelow<ComFlyIconTool>();
    // Keeps this one icon alive after it lands, so its final place can be compared with the bar's.
    // That is why one icon is still counted at the end.
    first->DestoryOnEnd = false;

    // At 0.65 seconds no icon has arrived and the bar still shows 100; at 1.1 it is close to
    // halfway to 900; at 1.9 it is done.
    game.play(0.65);
    EXPECT_EQ(shownGold(), "100");
    game.play(0.45);
    EXPECT_NEAR(std::stoi(shownGold()), 490, 30);
    game.play(0.8);
    EXPECT_EQ(shownGold(), "900");
    EXPECT_EQ(iconsFlying(), 1u);
    vec2 bar = ui::placeOf(ZubCurrencyBarControl::GetCurrencyBar("Gold")->IconTrans);
    EXPECT_LT(glm::distance(ui::placeOf(&first->IconImage->node()), bar), 1);
}

TEST_F(Currency, ACostStopsAtZeroAndOnlyCoinsAreReported) {
    ZubCurrencyBarControl::AddCurrency("Gold", -300);
    game.play(1);
    EXPECT_EQ(shownGold(), "0");
    // The balance stops at zero, yet the running total of costs books the full 300.
    EXPECT_EQ(owned(ZubKeys::GetAllCostCurrencyKey("Gold")), 300);
    EXPECT_EQ(game.eventsSent("spend_diamond"), 0);

    ZubCurrencyBarControl::AddCurrency("Gem", -5);
    // With false as the last argument the cost is neither stored nor reported. Hence 20 - 5 - 5 =
    // 10 and a count of 2.
    ZubCurrencyBarControl::AddCurrency("Gem", -5, false);
    ZubCurrencyBarControl::AddCurrency("Gem", -5);
    EXPECT_EQ(owned("Gem"), 10);
    EXPECT_EQ(*AnalyticsRecorder::Instance->last("spend_diamond")->values.find("Count"), "2");
}

TEST_F(Currency, WithoutABarOnlyWhatIsToBeSavedIsStored) {
    EXPECT_FALSE(ZubCurrencyBarControl::AddCurrency("CardRepair", 2, true));
    EXPECT_FALSE(ZubCurrencyBarControl::AddCurrency("CardRepair", 2, false));
    EXPECT_EQ(owned("CardRepair"), 2);
}

TEST_F(Currency, ASecondBarOfANameNeitherTakesItNorTakesItAlong) {
    auto top = ZubCurrencyBarControl::GetCurrencyBar("Gold");
    // Bars are looked up by currency name. A second bar for Gold must not replace the first in
    // that lookup, nor remove its entry when it is destroyed.
    createTemplate("_Hud/Bar", nullptr, {{"currency", "Gold"}, {"token", "cash"}})->destroy();
    game.frames();
    EXPECT_EQ(ZubCurrencyBarControl::GetCurrencyBar("Gold").get(), top.get());
}

TEST_F(Currency, WhoIsShortPaysNothingAndIsOfferedWhatIsMissing) {
    addBarePopup("_Popup/GameCurrencyNotEnoughPopup");
    addBarePopup("_Popup/GameCurrencyDeficitPopup");
    addBarePopup("_Popup/GameStorePopup");
    // 130.5 asked and 100 owned leaves 30.5 missing, which is rounded up to 31.
    EXPECT_FALSE(trySpend("Gold", 130.5f, "test"));
    EXPECT_EQ(*TopUp::amount, 31);
    EXPECT_EQ(*TopUp::missing, 31);
    // For a huge gap the offer stops at the current popularity level's GiveCash, while missing
    // keeps the real figure.
    EXPECT_FALSE(trySpend("Gold", 1e8f, "test"));
    EXPECT_EQ(*TopUp::amount, Popularity::GetCurPopGld()->GiveCash);
    EXPECT_GT(*TopUp::missing, *TopUp::amount);
    EXPECT_FALSE(trySpend("Gem", 21, "test"));
    EXPECT_TRUE(game.popupOpen("GameCurrencyDeficitPopup"));

    ZubKeys::SetCurrency("Gold", 99.7);  // which reads as 100
    const Ref<Node> key = GameManager::Instance->Btn_CarMarket;
    key->add<LosesSecondTap>();
    // Since 99.7 reads as 100, it must also buy for 100, and the balance ends at 0 rather than
    // below.
    EXPECT_TRUE(trySpend("Gold", 100, "test", key));
    EXPECT_EQ(owned("Gold"), 0);
    game.play(0.5);
    EXPECT_TRUE(game.sees("-100"));
    game.play(1.1);
    // Whatever is left under this parent has a popup on it, so the floating "-100" has removed
    // itself.
    EXPECT_TRUE(std::ranges::all_of(ZubDialogManager::uiParent()->children(),
                                    [](auto& child) { return bool(child->template find<ZubPopupBase>()); }));
}

TEST_F(Currency, TheBadgeFillsTheOldLevelAndThenJumpsToTheNew) {
    auto &first = GameData::AllPopularityLvDic.at(1), &third = GameData::AllPopularityLvDic.at(3);
    // One gain crosses two levels and ends 1 point into the third. The badge first fills the bar
    // of level 1, which is complete at 1.18 seconds, then goes straight to 1 point of level 3 by
    // 1.58. SellYard::CurLevel changes together with the badge, not with the payment.
    ZubCurrencyBarControl::AddCurrency("Popularity", float(third.CarPopularity + 1));
    game.play(0.9);
    EXPECT_EQ(game.text("ProgressText"), formatText("0/{0}", first.Delta));
    game.play(0.28);
    EXPECT_EQ(game.text("ProgressText"), formatText("{0}/{0}", first.Delta));
    EXPECT_EQ(game.text("levelTxt"), "1");
    EXPECT_EQ(SellYard::CurLevel, 1);
    game.play(0.4);
    EXPECT_EQ(game.text("ProgressText"), formatText("1/{0}", third.Delta));
    EXPECT_EQ(game.text("levelTxt"), "3");
    EXPECT_EQ(SellYard::CurLevel, 3);
}

TEST_F(Currency, ALevelIsCelebratedEvenIfTheBadgeIsGoneByThen) {
    ZubCurrencyBarControl::AddCurrency("Popularity", float(GameData::AllPopularityLvDic.at(2).CarPopularity));
    game.play(1.1);
    // At 1.1 seconds the level has not changed yet, so the badge goes away in the middle of its
    // count. The level must still arrive and nothing may touch the destroyed badge.
    GameCurPopularityLevel::Instance->node().destroy();
    game.play(0.5);
    ZubEvents::CurrencyForceInitAc();
    EXPECT_EQ(SellYard::CurLevel, 2);
    EXPECT_EQ(game.faults(), 0);
}

TEST_F(Currency, ARestoredSaveStopsTheBadgeCountingTheOldOne) {
    ZubCurrencyBarControl::AddCurrency("Popularity", 300);
    // Overwrites the balance while the badge is still counting up to 300. After the forced refresh
    // the old count must not write over the 7.
    ZubKeys::SetCurrency("Popularity", 7);
    ZubEvents::CurrencyForceInitAc();
    game.play(2);
    EXPECT_EQ(game.text("ProgressText"), formatText("7/{0}", GameData::AllPopularityLvDic.at(1).Delta));
}

TEST_F(Currency, ALabelFollowsItsOwnCurrencyAndVanishesBelowOne) {
    game.addFile("Label.xml", R"(<Box code="ComCurrencyChangeHandler" CurrencyKey="Gem"><Text name="NumText"/></Box>)");
    auto label = create<ComCurrencyChangeHandler>("Label");
    game.frames(2);
    // Brings Gem to exactly 1, the least that is still shown; half a Gem less shrinks the label to
    // scale 0.
    ZubCurrencyBarControl::AddCurrency("Gem", 1 - owned("Gem"));
    ZubCurrencyBarControl::AddCurrency("Gold", 7);
    EXPECT_EQ(game.text("NumText"), "x1");
    ZubCurrencyBarControl::AddCurrency("Gem", -0.5f);
    EXPECT_EQ(label->node().scale, vec3(0));
}
