/*
 * Plays the order, bargaining and dealer popups through scripted taps, finger moves and direct
 * calls, and checks the gold, texts and counts that they leave behind. The helpers openOrders and
 * callDealers prepare a car, open a popup and hand it back, so a LoadedGame has to exist before
 * either is called. The screen test at the end instead passes functions to flawsOf, which supplies
 * the game itself and answers with an empty text when it finds no flaw.
 */
#include "core/cars/car_stock.h"
#include "engine/test/play_script.h"
#include "selling/dealer_popup.h"
#include "selling/orders/order_popup.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>

namespace {
float gold() { return ZubKeys::GetCurrency("Gold"); }

/// The first buyer asks for four things and offers what the one car is worth: 10000.
Ref<GameCarSellSystemPopup> openOrders(LoadedGame& game, const std::string& taps) {
    LoadedGame::ownCar("1017000")->StaticSellPrice = 10000;
    CarOrder order = BuyerOrders::CarOrderLis().at(0);
    order.TakeMoney() = 10000;
    order.OrderStarLevel() = 5;
    order.carOrderTERMSTypes() = R"({"Car":"1017000","Color":"F0B43CFF","Property":"60","Refit":"11"})";
    auto popup = ZubDialogManager::CreatePopup<GameCarSellSystemPopup>("_Popup/GameCarSellSystemPopup");
    // An empty answer means that the whole script went through. The popup gets 0.6 seconds before
    // the caller's taps begin.
    EXPECT_EQ(playScript(game, "wait 0.6 \n" + taps), "");
    return popup;
}
const std::string toCars = "tap SellCarBuyerInfoItem:1/SelectBtn \n", toDial = toCars + "tap SellPriceBtn \n";

Ref<GameSellCarPopup> callDealers(LoadedGame& game) {
    auto popup = ZubDialogManager::CreatePopup<GameSellCarPopup>("_Popup/GameSellCarPopup");
    popup->SelfCar = LoadedGame::ownCar("1032000");
    // The two repairs lower what the dealers pay; the payment test adds up the deductions of the
    // same two types, so both lists have to agree.
    for (OpeType type : {OpeType::SheetMetal, OpeType::AddElectricity})
        popup->SelfCar->AllOpeList.push_back(std::make_shared<OpeData>(OpeData{type, 1, true, {}, true}));
    game.play(0.5);
    return popup;
}
}

TEST(BargainDial, TheKnobStaysUnderTheFingerOnAnyScreen) {
    for (vec2 pixels : {vec2(768, 1366), vec2(540, 960), vec2(2048, 2732)}) {
        LoadedGame game;
        ui::setScreen(pixels);
        auto dial = openOrders(game, toDial + "wait 0.2")->CarPriceSystem;
        EXPECT_FLOAT_EQ(dial->CarDealImageFilled->fill, 200.f / 360);
        vec2 middle = ui::placeOf(&dial->CarDealImageFilled->node());
        game.pressAt(ui::pointAt(ui::placeOf(&dial->OpePanel->node())));
        // The rate grows clockwise from 20 just left of the bottom to 200 just right of it, half a
        // point per degree. Straight up is 180 degrees along, 20 + 90 = 110; to the right is 270
        // degrees, 20 + 135 = 155. The last two points lie one unit to either side of the seam,
        // where the rate must not jump to the other end too early.
        for (auto [to, rate] : {std::pair{vec2(0, -270), 110}, {{270, 0}, 155}, {{1, 270}, 199}, {{-1, 270}, 20}}) {
            game.moveFinger(ui::pointAt(middle + to), 0.2);
            game.frames(2);
            EXPECT_LT(glm::distance(ui::placeOf(&dial->OpePanel->node()), middle + to), 1);
            EXPECT_NEAR(dial->deal->nowRate, rate, 1);
            EXPECT_EQ(game.text("CarBidPriceText"), formatText("${0}", dial->deal->CarBidPirce()));
        }
    }
}

TEST(BargainDial, PaysThePriceOfThePressOnceWhateverFollows) {
    LoadedGame game;
    auto popup = openOrders(game, toDial);
    popup->CarPriceSystem->deal->m_MustDeal = true;
    // The gold is compared with no frame played in between, so the payment has to happen within
    // the press and not at the end of the animation.
    popup->ClickChildBtn("DealBtn");
    EXPECT_EQ(gold(), 10000);
    // While the bids are still being shown, a tap, the back button and a pull at the knob all try
    // to disturb the deal that was already paid.
    EXPECT_EQ(
        playScript(game, "tap CarBidState[0] \n tap BackBtn \n drag OpePanel 700 700 \n wait shown CarBidState[2]"),
        "");
    popup->ClickChildBtn("DealBtn");
    EXPECT_EQ(gold(), 10000);
    EXPECT_EQ(ZubKeys::GetCurrency("Gem"), 4);
    EXPECT_EQ(playScript(game, "tap BackBtn \n" + toCars + "expect shown NoCarCanSell"), "");
}

TEST(OrderPopup, ItsRefusalCountsABuyerOnlyAfterTheVideo) {
    LoadedGame game;
    auto popup = openOrders(game, "");
    // The count carries over from one round to the next: closing the popup leaves 5 buyers, and
    // only then does the video take one away, which leaves 4.
    for (auto [key, buyers] : {std::pair{"GameCarSellRefuseBuyerPopup/CloseBtn", 5}, {"RvBtn", 4}}) {
        popup->RefuseBuyerPopup();
        EXPECT_EQ(playScript(game, formatText("tap {0} \n wait 0.5", key)), "");
        EXPECT_EQ(BuyerOrders::CarBuyerCount, buyers);
    }
}

TEST(Dealers, PayOnceOrThreeTimesButNeverBoth) {
    // A video started after 2 seconds still triples the payment, while after 8 seconds the single
    // one has been made. The total is therefore 3 or 1 times the net price, not 1 + 3.
    for (auto [secondsBeforeVideo, times] : {std::pair{2, 3}, {8, 1}}) {
        LoadedGame game;
        auto popup = callDealers(game);
        int finished = 0, offer = popup->userInfos[0].money;
        popup->BuyCarFinshedEvent.add(popup.get(), [&](bool) { ++finished; });
        game.tap("SellBtn");
        game.play(secondsBeforeVideo);
        int net = std::stoi(game.text("CarPriceTxt2"));
        double deducted = 0;
        for (OpeType repair : {OpeType::SheetMetal, OpeType::AddElectricity})
            deducted += GameData::GetPriceDownByOpeType(repair);
        // With an offer of 1000 and deductions of 0.1 and 0.2, the text should show about 700; the
        // tolerance of 2 leaves room for rounding.
        EXPECT_NEAR(net, offer * (1 - deducted), 2);
        // The second video must find nothing more to pay and must not raise the finished event
        // again.
        for (int video = 0; video < 2; ++video) {
            EXPECT_TRUE(game.tap("BtnRvDouble"));
            game.play(6);
        }
        EXPECT_EQ(gold(), float(times * net));
        EXPECT_EQ(finished, 1);
        EXPECT_FALSE(CarStock::owns(*popup->SelfCar));
    }
}

TEST(OrderScreens, HaveRoomInAllLanguages) {
    const std::string noBids = "set CarBidCountKey_0 0 \n";
    // Five refusals use up the 5 buyers that the popup starts with, which brings up the empty
    // list.
    const std::string nobody = "repeat 5 \n tap SellCarBuyerInfoItem:1/RefusePepoleBtn \n wait 0.2 \n end";
    for (const std::string& taps :
         {std::string(), toCars, toDial, noBids + toDial, std::string("tap RecycleTab"), nobody})
        EXPECT_EQ(flawsOf([&](LoadedGame& game) { return Ref<Node>(&openOrders(game, taps)->node()); }), "") << taps;
    for (std::string name : {"MoreBuyer", "RefuseBuyer", "SuggestCar", "RecycleTips"})
        EXPECT_EQ(flawsOf([&](LoadedGame&) {
                      // The popup is opened by its path alone, so the car has to be in CurCar
                      // beforehand.
                      GameData::CurCar = LoadedGame::ownCar("1017000");
                      return openPopup("_Popup/GameCarSell" + name + "Popup");
                  }),
                  "")
            << name;
    for (const char* taps : {"", "tap NextBtn until shown BtnRvBest", "tap SellBtn \n wait 2"})
        EXPECT_EQ(flawsOf([&](LoadedGame& game) {
                      auto popup = callDealers(game);
                      EXPECT_EQ(playScript(game, taps), "");
                      return Ref<Node>(&popup->node());
                  }),
                  "")
            << taps;
}
