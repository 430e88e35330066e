/*
 * Drives a launched game through the shop with short scripts and checks what the player sees,
 * which coins are left and which counters and events follow. A script that holds gives an empty
 * string, which is why the tests compare with one. The first group launches the game before each
 * test and then bends single packs, timers or flags. The second builds a loaded game for each
 * look, opens one popup in it and expects no flaws.
 */
#include "core/cars/king_cars.h"
#include "core/events.h"
#include "core/market/market_levels.h"
#include "core/selling/sell_yard.h"
#include "core/tables/market_tables.h"
#include "framework/game/game_manager.h"
#include "framework/widgets/ui_layer.h"
#include "services/store/store_controller.h"
#include "shop/previews/money_preview.h"
#include "shop/previews/reward_preview.h"
#include "shop/shop_fixture.h"
#include "support/screen_check.h"

namespace {
class ShopScreens : public ShopTest {
protected:
    void SetUp() override { game.launch(); }
    // True as soon as the preview is visible. A false answer comes only after the whole wait of 3,
    // so an offer that is merely late still counts as shown.
    bool offerShows() {
        return game.playUntil([] { return ui::isVisible("GameStoreRewardPreviewPopup"); }, 3);
    }
};

/// With a store that is ready.
std::string flawsWithStore(const std::function<Ref<Node>(LoadedGame&)>& open,
                           const Languages& languages = hardLanguages) {
    return flawsOf(
        [&](LoadedGame& game) {
            // The services must stand before the screen opens, since the back end needs its 0.3 of
            // play to become ready. The later play of 1 lets the opened screen settle before it is
            // examined.
            auto services = world().root().addChild("Services");
            createTemplate("_Store/BackEnd", services);
            services->add<ZubStoreController>()->InitService();
            game.play(0.3);
            Ref<Node> screen = open(game);
            game.play(1);
            return screen;
        },
        languages);
}
}

TEST_F(ShopScreens, ASecondRequestTurnsTheOpenShopToItsTab) {
    openShop(5);
    ASSERT_EQ(play("wait shown moneypack_001 \n tap BtnMainStoreGem \n wait shown coinpack_001 and gone moneypack_001"),
              "");
    // The tap on the coins' key is a second request while the shop is open: it must turn the tab
    // and not stack another shop on the first.
    EXPECT_EQ(popups(), 1u);
    openShop(-1);
    EXPECT_EQ(play("wait shown boxpack_001 \n wait 0.5 \n back \n wait gone GameStorePopup \n wait 0.1"), "");
    EXPECT_EQ(popups(), 0u);
    EXPECT_EQ(*ZubUiLayer::AsTopCount, 0);
}

TEST_F(ShopScreens, NoCoinIsTakenFromWhoIsShortNorForAPackWithoutItsGift) {
    pack("boxpack_001").GiftId = 9999;
    // Of the 69 coins given below, a box at 70 must take none, and neither may the first box,
    // whose gift does not exist. Only the pack at 60 goes through, so 69 - 60 = 9 remain above the
    // start.
    pack("boxpack_002").CostValue = 70;
    pack("giftpack_001").CostValue = 60;
    float coins = owned("Gem");
    ASSERT_EQ(play("give currency Gem 69 \n tap MainStoreBtn \n tap boxpack_002/GemBtn \n wait shown ZubTipMessage \n"
                   "expect text \"NOT AVAILABLE\""),
              "");
    ZubEvents::handleUiButtonEvent("GemBtn");  // also those of the first box and of the tuning pack, which costs 60
    EXPECT_EQ(owned("Gem"), coins + 9);
}

/// On phones of all shapes, the tall ones with a notch, and also with the packs scrolled to their end.
TEST_F(ShopScreens, WhoCollectsARewardAndTapsOnThereBuysNothing) {
    // Enough coins for a stray tap to buy a pack; with too few the test would pass without proving
    // anything.
    ASSERT_EQ(play("give currency Gem 9000"), "");
    for (float height : {1366, 1536, 1621, 1707, 1792})
        for (auto place : {"BtnTabGold", "BtnTabGift", "BtnTabGift \n drag 384 1000 384 300"})
            for (float beside : {-170, 0, 170}) {
                // Heights of 1621, 1707 and 1792 get the insets for a notch, 1366 and 1536 get
                // none.
                ui::setScreen({768, height}, height > 1600 ? Insets{0, 80, 0, 40} : Insets{});
                float coins = owned("Gem");
                ASSERT_EQ(play(formatText("tap MainStoreBtn \n tap {0} \n wait 1 \n give reward Gold 1", place)), "");
                ASSERT_EQ(play("wait reachable CollectBtn"), "");
                // The spot is taken once, while the reward still covers the shop. The later taps
                // land on the same spot after the reward has gone, on whatever the shop has there.
                vec2 finger = ui::pointAt(ui::placeOf(ui::findVisible("CollectBtn"))) + vec2(beside, 0);
                for (int taps = 0; taps < 5; ++taps) {
                    game.tapAt(finger);
                    game.play(0.7);
                }
                EXPECT_EQ(owned("Gem"), coins) << height << ", " << place << ", " << beside;
                // A stray tap may have opened something above the shop, so one step back might not
                // do. The next round needs the shop closed to tap its key again.
                ASSERT_EQ(play("back until gone GameStorePopup \n wait 0.5"), "");
            }
}

TEST_F(ShopScreens, ACarThatThePlayerHasIsTickedInItsPack) {
    KingCars::SetCarKingState("1003000", 100, 1);
    EXPECT_EQ(play("tap MainStoreBtn \n wait shown giftpack_003_01/Owned \n expect gone giftpack_002_01/Owned"), "");
}

TEST_F(ShopScreens, ThePacksOfCarsGoWhenAllAreFinished) {
    for (auto& [key, king] : GameData::AllCarKingTypeDic) KingCars::SetCarKingState(king.CarId, king.TypeId, 1);
    ASSERT_EQ(
        play("tap MainStoreBtn \n wait popup GameStorePopup \n expect gone giftpack_003_01 and shown giftpack_002_01 \n"
             "back \n wait gone GameStorePopup"),
        "");
    // Finished king cars alone remove only the packs of kings. The whole section goes once the
    // markets are unlocked too, which shows when the shop is opened again.
    for (auto& [type, level] : GameData::CurCarTypeGldDic) MarketLevels::SetUnLock(level.LockOrder, true);
    EXPECT_EQ(play("tap MainStoreBtn \n wait popup GameStorePopup \n expect gone CarPacksRoot"), "");
}

TEST_F(ShopScreens, ALabelShowsThePriceThatItImplies) {
    // Both usual prices come from a price of 1.99: half off implies 1.99 / 0.5 = 3.98, and a value
    // of 300 percent implies 1.99 * 3 = 5.97. With 100 percent off no usual price can be worked
    // out, so the text must be hidden.
    const std::tuple<int, int, const char*> labels[] = {{1, 50, "USD3.98"}, {2, 300, "USD5.97"}, {1, 100, ""}};
    for (auto [type, percent, usual] : labels) {
        pack("giftpack_003_01").DiscountType = type;
        pack("giftpack_003_01").DiscountPer = percent;
        ASSERT_EQ(play("preview pack giftpack_003_01 \n wait popup GameStoreRewardPreviewPopup"), "");
        EXPECT_EQ(ui::isVisible("DiscountText") ? game.text("DiscountText") : "", usual);
        ASSERT_EQ(play("back \n wait gone GameStoreRewardPreviewPopup"), "");
    }
    EXPECT_EQ(GameData::ShowKingCarGiftNum, 3);
}

TEST_F(ShopScreens, TheRedPointRestsHalfAnHourFromTheFirstLookAtTheCash) {
    EXPECT_EQ(play("tap MainStoreBtn \n tap BtnTabGold \n wait gone CashTabPoint \n tap BtnTabGem"), "");
    // The second look after 29 minutes must not start the rest anew: one more minute makes 30
    // since the first look, and the point is due.
    game.now = game.now + 29 * minutes;
    EXPECT_EQ(play("tap BtnTabGold \n wait 2 \n expect gone CashTabPoint"), "");
    game.now = game.now + minutes;
    EXPECT_EQ(play("wait shown CashTabPoint within 2"), "");
}

TEST_F(ShopScreens, AnOfferWaitsForLessonsAndQueuedPopups) {
    Shop::AddCarGiftPop("1009000");
    SellYard::InNewFtue = true;
    EXPECT_FALSE(offerShows());
    SellYard::InNewFtue = false;
    GameManager::EnableAutoPop = false;
    ASSERT_EQ(play("offer after blend 1001000"), "");
    EXPECT_FALSE(offerShows());
    GameManager::EnableAutoPop = true;
    // This popup takes its turn before the offers, so the first step back in the next script
    // closes it, and only then does an offer appear.
    SellYard::AddPop({"_Popup/GameSettingPopup", 1});
    EXPECT_FALSE(offerShows());
    EXPECT_EQ(play("back \n wait text \"Strong friends\" \n wait 1 \n back \n wait gone GameStoreRewardPreviewPopup"),
              "");
    // Two offers were queued, but closing the first does not bring the second. That takes another
    // check.
    EXPECT_FALSE(offerShows());
    Shop::CheckKingCarGiftPopup();
    EXPECT_EQ(play("wait text \"Young royals\""), "");
}

TEST_F(ShopScreens, TheCloseOfTheSecondLevelsPopupEndsTheOfferAgainstAds) {
    Shop::GuideNoAllADTimer.get();
    ASSERT_EQ(play("give level 2 \n wait popup GameCurLevelUpgradePopup"), "");
    // Still running while the popup is open, so it is the close and not the new level that ends
    // the offer.
    EXPECT_GT(Shop::GuideNoAllADTimer.get(), GameData::NowTime());
    ASSERT_EQ(play("tap GetBtn \n wait gone GameCurLevelUpgradePopup"), "");
    EXPECT_LT(Shop::GuideNoAllADTimer.get(), GameData::NowTime() - 9 * days);
}

TEST_F(ShopScreens, TheStarterPacksClockStopsInTheLastHourAndAnotherPackLeavesItOpen) {
    // With an hour and three seconds left the clock first reads 01:00:0x. It must drop to zero
    // within 6, although nearly the whole hour is still to run.
    Shop::GuideGiftTimer = GameData::NowTime() + hours + 3;
    ASSERT_EQ(play("open _Popup/GameGuideGiftPopup \n wait text TimerText has \"01:00:0\" \n"
                   "wait text TimerText \"00:00:00\" within 6"),
              "");
    ZubEvents::ShowRewardEvent("coinpack_001", {});
    EXPECT_EQ(play("wait 1 \n tap CloseBtn \n wait gone GameGuideGiftPopup"), "");
    EXPECT_EQ(game.eventsSent("GiftPopup"), 1);
    EXPECT_EQ(GameData::ShowGuideGiftNum, 1);
}

TEST(ShopLooks, EachTabFits) {
    for (int tab : {Shop::packsTab, Shop::coinsTab, Shop::cashTab})
        EXPECT_EQ(flawsWithStore([tab](LoadedGame&) {
                      // Set before the popup is opened, so that it opens on this tab.
                      Shop::openTab = tab;
                      return openPopup("_Popup/GameStorePopup");
                  }),
                  "")
            << tab;
    EXPECT_EQ(flawsOf("_Popup/GameStorePopup"), "") << "without a store";
}

TEST(ShopLooks, EachPreviewFits) {
    for (auto id : {"giftpack_001", "giftpack_002_02", "giftpack_003_01", "boxpack_003", "vip_01", "race_unlimited_01"})
        EXPECT_EQ(flawsWithStore([id](LoadedGame&) { return &GameStoreRewardPreviewPopup::Show(id)->node(); }), "")
            << id;
    for (auto id : {"coinpack_006", "moneypack_003"})
        EXPECT_EQ(flawsWithStore([id](LoadedGame&) { return &GameStoreMoneyPreviewPopup::Show(id)->node(); }), "")
            << id;
}

TEST(ShopLooks, TheOtherPopupsFit) {
    for (auto path :
         {"_Popup/GameGuideGiftPopup", "_Popup/GameStoreNoADPackPopup", "_Popup/GameStoreRemoveAdsPopup_Packs",
          "_Popup/GameGiftPopup", "_Popup/GameGiftRewardPopup", "_Popup/ZubTestStorePopup", "GameInPurchasePopup"})
        EXPECT_EQ(flawsWithStore([path](LoadedGame&) { return openPopup(path); }), "") << path;
    EXPECT_EQ(flawsWithStore([](LoadedGame&) {
                  GameData::Abtest_GP_ABCTest = 1;
                  return openPopup("_Popup/GameGuideGiftPopup_B");
              }),
              "");
    for (bool declined : {false, true})
        EXPECT_EQ(flawsWithStore(
                      [declined](LoadedGame& game) {
                          // The dialog needs 0.5 of play to come up. In the second round its pay
                          // key is tapped first, and the same dialog is examined in the state that
                          // follows.
                          ZubStoreController::pay("coinpack_006");
                          game.play(0.5);
                          if (declined) game.tap("PayBtn");
                          return world().root().findNode("TestStoreDialog");
                      },
                      allLanguages),
                  "");
}
