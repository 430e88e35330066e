/*
 * Follows payments from the tap on a price to the reward, the counters and the reported events.
 * Some tests put in a back end that charges money and leaves each outcome to the test: launch,
 * then becameReady, then paymentEnded for each request. The others pay from the test account,
 * whose file and spending they check, also when the disk, the file or the catalogue is bad.
 */
#include "core/events.h"
#include "framework/analytics/event_recorder.h"
#include "services/store/store_controller.h"
#include "services/store/test_account.h"
#include "shop/rules/purchasing.h"
#include "shop/shop_fixture.h"

namespace {
/// A store that takes real money, and answers when the test says so.
class RealStore : public StoreBackEnd {
public:
    // Set when the back end starts, so it may be used only after a launch.
    static inline Ref<RealStore> instance;
    int paymentsAsked = 0;

    std::vector<StoreConfigData> catalogue() override {
        // coinpack_003 is left out and coinpack_002 has another ConsumableType, so that the first
        // test can tap a key of each sort and see that no payment is asked for.
        return {
            {.StoreId = "coinpack_001"}, {.StoreId = "coinpack_002", .ConsumableType = 1}, {.StoreId = "boxpack_001"}};
    }
    void start() override { instance = this; }
    // Answers for each id in the game's table, also for those outside the catalogue. A refused
    // coinpack_003 is therefore not due to a missing price.
    std::optional<StoreProduct> product(const std::string& id) const override {
        if (!GameData::StoreDataDic.has(id)) return {};
        return StoreProduct{.priceText = "1,09 €", .currency = "EUR", .cents = 109};
    }
    bool chargesMoney() const override { return true; }
    void pay(const std::string&) override { ++paymentsAsked; }
    std::vector<std::string> openPurchases() const override { return {}; }
    void closePurchase(const std::string&) override {}
};
COMPONENT(RealStore);

class Store : public ShopTest {
protected:
    void launchWithRealStore() {
        // Must come before the launch, which builds the store from this file.
        game.addFile("_Store/BackEnd.xml", "<node code='RealStore'/>");
        game.launch();
    }
};
}

TEST_F(Store, KeysWakeWhenItIsReadyAndRealPaymentsAreCountedAndReported) {
    launchWithRealStore();
    auto store = RealStore::instance;
    EXPECT_EQ(ZubStoreController::GetLocalizedPrice("coinpack_001"), "not ready");
    EXPECT_EQ(ZubStoreController::GetTitle("coinpack_001"), "coinpack_001");
    ASSERT_EQ(play("tap BtnMainStoreGem \n tap coinpack_001/BuyBtn \n expect text \"NOT AVAILABLE\""), "");
    store->becameReady();
    ASSERT_EQ(play("wait text \"1,09 €\" \n tap coinpack_002/BuyBtn \n tap coinpack_003/BuyBtn"), "");
    EXPECT_EQ(store->paymentsAsked, 0) << "not ready, bought once, or not in the catalogue";
    EXPECT_EQ(popups(), 1u);

    Living server;
    double revenue = 0;
    Shop::revenueAc.add(&server, [&](double price) { revenue += price; });
    for (PaymentEnd end : {PaymentEnd::paid, PaymentEnd::failed, PaymentEnd::paid}) {
        ASSERT_EQ(play("wait gone FixEffict \n tap coinpack_001/BuyBtn"), "");
        // A second request while the first is running must be dropped: three rounds make three
        // payments asked, not six.
        ZubStoreController::pay("coinpack_001");
        store->paymentEnded("coinpack_001", end);  // before the waiting popup has even shown
        game.frames(2);
        EXPECT_EQ(popups(), 1u);
    }
    EXPECT_EQ(store->paymentsAsked, 3);
    EXPECT_EQ(GameStorePurchasing::GamePayAmount, 3);
    // Only the two paid rounds bring revenue, 2 * 1.09 = 2.18; the failed one adds nothing and
    // sends no purchase event.
    EXPECT_DOUBLE_EQ(revenue, 2.18);
    EXPECT_EQ(game.eventsSent("Store_Firstpay"), 1);
    for (auto event :
         {"fb_mobile_purchase", "Store_Coinpack_Purchased", "Store_IAP_pay_success", "af_purchase_coinpack_001"})
        EXPECT_EQ(game.eventsSent(event), 2) << event;
    EXPECT_EQ(AnalyticsRecorder::Instance->last("fb_mobile_purchase")->values.at("fb_currency"), "EUR");
}

TEST_F(Store, ABoxThatIsPaidWithMoneyClosesItsPreviewAndStillShowsWhatItHeld) {
    launchWithRealStore();
    RealStore::instance->becameReady();
    pack("boxpack_001").ConsumeType = GameStoreConsumeType::USDConsume;
    fill("boxpack_001", {always({"CardRepair", -1, "", 3})});
    // The step back must not close the waiting popup, as the payment has no outcome yet.
    ASSERT_EQ(play("tap MainStoreBtn \n tap boxpack_001/IconImage \n tap GameStoreBoxPreviewPopup/BuyBtn \n wait 1 \n"
                   "back \n wait 1 \n expect shown GameInPurchasePopup"),
              "");
    RealStore::instance->paymentEnded("boxpack_001", PaymentEnd::paid);
    EXPECT_EQ(play("wait gone GameStoreBoxPreviewPopup within 0.5 \n tap CollectBtn \n wait 1"), "");
    EXPECT_EQ(popups(), 1u);
}

TEST_F(Store, ClosingAllPopupsCancelsAPaymentAndTheNextOneWorks) {
    game.launch();
    pack("coinpack_003").RewardCount = 460;
    ASSERT_EQ(play("tap BtnMainStoreGem \n tap coinpack_001/BuyBtn \n wait popup TestStoreDialog"), "");
    // Closes the payment dialog in the middle of a payment. If that payment stayed pending, the
    // next one could not start.
    ZubEvents::removeClosedEvent();
    game.play(1);
    EXPECT_EQ(popups(), 0u);
    EXPECT_EQ(play("tap BtnMainStoreGem \n tap coinpack_003/BuyBtn \n tap PayBtn \n wait text BlendText \"+920\""), "");
    // The price of coinpack_003 alone: the cancelled payment has cost nothing.
    EXPECT_EQ(TestAccount::read().spentCents(), 499);
    EXPECT_TRUE(TestAccount::read().openPurchases().empty());
}

TEST_F(Store, AnAccountThatDoesNotReadIsKeptAside) {
    // The text breaks off in the middle, so it cannot be parsed. The game must start a new account
    // with full credit and keep the old text unchanged under another name.
    savedFiles().write(TestAccount::fileName, "{\"purchases\": [");
    game.launch();
    EXPECT_EQ(play("tap BtnMainStoreGem \n tap coinpack_001/BuyBtn \n wait text CreditText \"US$5.00\""), "");
    EXPECT_EQ(game.savedFile("TestStoreAccount.unreadable-1.json"), "{\"purchases\": [");
}

TEST_F(Store, APaymentFailsWhileTheDiskTakesNothing) {
    struct FullDisk : MemoryFiles {
        bool isBehind() const override { return true; }
    } full;
    game.launch();
    pack("coinpack_001").RewardCount = 80;
    float coins = owned(ZubKeys::GemKey);
    Files& saved = savedFiles();
    // Swapped only after the launch, so the game itself starts normally. The checks up to the swap
    // back are EXPECTs: the test goes on after a failure and does not leave the game with files
    // that die with this function.
    useFiles(resources(), full);
    EXPECT_EQ(play("wait popup SaveFailsPopup \n tap OkBtn \n"
                   "tap BtnMainStoreGem \n tap coinpack_001/BuyBtn \n tap PayBtn \n"
                   "wait text \"can't be saved right now\" \n tap OkBtn \n"
                   "wait gone GameInPurchasePopup and text \"Nothing was charged\""),
              "");
    EXPECT_EQ(TestAccount::read().spentCents(), 0);
    useFiles(resources(), saved);
    EXPECT_EQ(owned(ZubKeys::GemKey), coins);
    // The same purchase now works, and still gives double: 2 * 80 = 160. The failed attempt has
    // not used that up.
    EXPECT_EQ(play("tap coinpack_001/BuyBtn \n tap PayBtn \n wait text BlendText \"+160\""), "");
}

TEST(StoreThatIsOff, GreysItsKeysMakesNoOfferAndLeavesTheOtherPacksAlone) {
    const std::string product = R"({"id": "giftpack_002_01", "cents": 499})";
    const std::pair<std::string, const char*> catalogues[] = {
        {R"({"enabled": false, "currency": "USD", "products": [)" + product + "]}", "switches it off"},
        {R"({"currency": "USD", "products": [)" + product + "," + product + "]}", "is there twice"},
        {R"({"currency": "USD", "products": [{"id": "coinpack_001", "cents": -1}]})", "needs an id and a price"},
        {"{\"products\": [", "cannot be read"}};
    for (auto& [catalogue, complaint] : catalogues) {
        LaunchedGame game;
        // Capturing starts before the launch, since the complaint about the catalogue is logged
        // during it.
        logs::Capture log;
        game.addFile("StoreCatalogue.json", catalogue);
        game.launch();
        EXPECT_TRUE(log.has(complaint)) << complaint;
        // The shop's key is tapped right after the wait, so an offer that came up would be in the
        // way. The box at the end costs coins and must open without the store.
        EXPECT_EQ(playScript(game, R"(give currency Gem 1000
                                      offer after repair 1009000
                                      offer after blend 1001000
                                      wait 3
                                      tap MainStoreBtn
                                      tap DiscountBtn
                                      wait 1
                                      expect text "NOT AVAILABLE" and not text "not ready" and gone DiscountTag
                                      tap boxpack_001/GemBtn
                                      wait popup GameMixGetRewardPopup)"),
                  "")
            << complaint;
    }
}
