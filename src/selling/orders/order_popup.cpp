/*
 * Leads from the list of buyers, through the cars for a chosen order, to the price dial, with a
 * second tab for scrapping cars. Cards reach the popup through events: SelectCarOrderAc brings an
 * order to SelectOrder(), and OpenDealCarPriceAc then brings a car to OpenDealCarPriceSystem(),
 * which needs the order that the first has stored. onFrame() lets new buyers in as orders refill.
 * The small popups at the top offer a video and pay out through a callback or an event.
 */
#include "selling/orders/order_popup.h"
#include "core/cars/car_save_data.h"
#include "core/garage/rent.h"
#include "framework/game/game_manager.h"

COMPONENT(GameCarSellSystemPopup);

namespace {
enum List { offeredCars, scrapCars, buyerCards };

/// A popup with one video key, which closes when that has paid.
class BuyerVideoPopup : public ZubPopupBase {
public:
    BIND(ZubAdsBtnRv, RvBtn);

protected:
    void offer(const std::string& key, const std::string& place, std::function<void()> payOut) {
        RvBtn->offer(key, place, this, [this, payOut] {
            // With handleBackEvent off neither of the next two calls is made, so a popup that
            // can't close doesn't pay either.
            if (!handleBackEvent) return;
            payOut();
            ClosePopup();
        });
    }
};

class GameCarSellMoreBuyerPopup : public BuyerVideoPopup {
public:
    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        offer("More_Buyer_rv", "内容_RV获得大波顾客", BuyerOrders::bringBuyersSooner);
    }
};
COMPONENT(GameCarSellMoreBuyerPopup);

class GameCarSellRefuseBuyerPopup : public BuyerVideoPopup {
public:
    Event<bool> RefuseBuyerAc;

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        offer("Refuse_Buyer_rv", "内容_RV拒绝当前顾客", [this] { RefuseBuyerAc(true); });
    }
};
COMPONENT(GameCarSellRefuseBuyerPopup);

class GameCarSellSuggestCarPopup : public BuyerVideoPopup {
public:
    Event<bool> SuggestCarAc;

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        offer("SuggestCar_Buyer_rv", "内容_RV推销车", [this] { SuggestCarAc(true); });
    }
};
COMPONENT(GameCarSellSuggestCarPopup);
}

void GameCarSellSystemPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    SelectCarOrderAc.add(this, &GameCarSellSystemPopup::SelectOrder);
    OpenDealCarPriceAc.add(this, &GameCarSellSystemPopup::OpenDealCarPriceSystem);
    TabBtns->choose(TabIndex);
    TabBtns->onChange.add(this, &GameCarSellSystemPopup::SelectTab);
    // The handler is attached after choose(), so the first page is built by a direct call.
    SelectTab(TabIndex);
}

void GameCarSellSystemPopup::SelectTab(int pIndex) {
    TabIndex = pIndex;
    if (pIndex == recycling) InitRecyclePage();
    else InitSellCustomerPage();
}

void GameCarSellSystemPopup::InitSellCustomerPage() {
    OrderSystem[0]->show();
    OrderSystem[1]->hide();
    ItemParents[buyerCards]->destroyChildren();
    for (CarOrder order : openOrders()) GameCarSellBuyerInfo::Create(ItemParents[buyerCards], order);
    if (openOrders().empty()) NoOrderItem = GameCarSellBuyerInfo::Create(ItemParents[buyerCards], {});
}

void GameCarSellSystemPopup::InitRecyclePage() {
    ItemParents[scrapCars]->destroyChildren();
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->RentState == Rent::home) GameSellCarItem::Create(ItemParents[scrapCars], car, SellCarState::Recyle);
}

void GameCarSellSystemPopup::onFrame() {
    constexpr float refillCheck = 0.1f;
    // Read from the list itself, since the card of a recycled car destroys itself without telling
    // the popup.
    NothingToRecycle->show(ItemParents[scrapCars]->childList().empty());
    // UpdateTimer counts down from 0.1, so refill() is asked about ten times a second and not in
    // every frame.
    if ((UpdateTimer -= world().clocks.frame) >= 0) return;
    UpdateTimer = refillCheck;

    std::vector<CarOrder> arrived = refill();
    // Orders refill while a chosen order is shown too; InitSellCustomerPage() later lists them
    // from openOrders().
    if (!OrderSystem[0]->active()) return;
    if (!arrived.empty() && NoOrderItem) NoOrderItem->node().destroy();
    for (CarOrder order : arrived) GameCarSellBuyerInfo::Create(ItemParents[buyerCards], order);
    // Refusing the last buyer destroys his card and leaves the list empty; the rebuild puts the
    // waiting card there.
    if (ItemParents[buyerCards]->childList().empty()) InitSellCustomerPage();
}

void GameCarSellSystemPopup::SelectOrder(CarOrder carOrder) {
    // Stored before the cards are created, because their showTerms() reads SelfCarOrder.
    SelfCarOrder = carOrder;
    OrderSystem[0]->hide();
    OrderSystem[1]->show();
    SelfCarOrderItem->InitUI(carOrder);
    Node* list = ItemParents[offeredCars];
    list->destroyChildren();
    list->find<Scroll>()->scrollTo(0);
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->RentState == Rent::home && car->IsClear()) GameSellCarItem::Create(list, car, SellCarState::Customer);
    NoCarCanSell->show(list->childList().empty());
}

void GameCarSellSystemPopup::OpenDealCarPriceSystem(CarPtr carData) {
    Lists->hide();
    CarPriceSystem->OpenDealCarPriceSystem(SelfCarOrder->value(), carData);
}

/// After a sale there is no order to go back to.
void GameCarSellSystemPopup::leaveDial() {
    CarPriceSystem->node().hide();
    Lists->show();
    if (CarPriceSystem->CarBidState[BargainDial::sold]->shown()) InitSellCustomerPage();
}

void GameCarSellSystemPopup::RefOrderList() {
    if (*SelfCarOrder) consume(**SelfCarOrder);
    InitSellCustomerPage();
}

void GameCarSellSystemPopup::ClickChildBtn(std::string pName) {
    // CarBidContrl() still reads deal while its banner plays, so no key may switch the view under
    // it.
    if (CarPriceSystem->CarBidClick) return;
    if (pName == "ShowAllOrderBtn") InitSellCustomerPage();
    if (pName == "DealBtn") CarPriceSystem->CarBidContrl();
    // GiveUPBtn passes this test and the next: the dial closes first, then the order is consumed.
    // BackBtn keeps the order.
    if (pName == "BackBtn" || pName == "GiveUPBtn") leaveDial();
    if (pName == "GiveUPBtn" || pName == "RefusePepoleBtn") RefOrderList();
}

void GameCarSellSystemPopup::ClosePopup() {
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    GameManager::EnterScene(RoomVisit::repair(GameData::CurCar));
}

Routine GameCarSellSystemPopup::RefuseBuyerPopup() {
    // exchange() sets the flag and returns its old value, so a second call ends here while the
    // first popup is open.
    if (std::exchange(ClickRefuse, true)) co_return;
    auto popup = ZubDialogManager::CreatePopup<GameCarSellRefuseBuyerPopup>("_Popup/GameCarSellRefuseBuyerPopup");
    popup->RefuseBuyerAc.add(this, [](bool) { countBuyerGone(); });
    co_await gone(popup);
    ClickRefuse = false;
}

Routine GameCarSellSystemPopup::SuggestCarPopup() {
    if (std::exchange(ClickSuggest, true)) co_return;
    co_await gone(openPopup("_Popup/GameCarSellSuggestCarPopup"));
    ClickSuggest = false;
}
