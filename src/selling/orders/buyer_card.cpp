/*
 * Fills a buyer's card from his order, or with the countdown while there is none. Create() picks
 * between InitUI() and NoOrder(). The keys report the order to GameCarSellSystemPopup through
 * SelectCarOrderAc, open the popup for more buyers, or consume the order and destroy the card with
 * it.
 */
#include "selling/orders/buyer_card.h"
#include "core/refill_grid.h"
#include "selling/orders/order_popup.h"
#include "selling/orders/term_rows.h"

COMPONENT(GameCarSellBuyerInfo);

Ref<GameCarSellBuyerInfo> GameCarSellBuyerInfo::Create(Node* tParent, std::optional<CarOrder> sellCarBuyer) {
    auto card = create<GameCarSellBuyerInfo>("_Popup/SellCarBuyerInfoItem", tParent);
    if (sellCarBuyer) card->InitUI(*sellCarBuyer);
    else card->NoOrder();
    return card;
}

std::string GameCarSellBuyerInfo::portraitOf(CarOrder order) {
    const CarDealer* buyer = GameData::AllCarDealerDic.find(order.userId());
    // Empty for a buyer who isn't in the dictionary or has no picture path.
    return buyer && !buyer->IconPath.empty() ? "role/" + buyer->IconPath : "";
}

void GameCarSellBuyerInfo::InitUI(CarOrder sellCarBuyer) {
    SelfBuyer = sellCarBuyer;
    BuyerIcon->sprite = portraitOf(SelfBuyer);
    TakeMoneytxt->text = formatText("${0}", SelfBuyer.TakeMoney().get());
    std::string wish = SelfBuyer.CarTypeID();
    // A wish for a level is put into a translated text; otherwise it is a car type, whose name key
    // is looked up.
    CarDes->text = SelfBuyer.CarType() == int(CarTERMSTyp::CarLevel) ? filledText("ui_term_class_car", wish)
                                                                     : CarConfiguration{.Type = wish}.NameKey();
    OrderStars->lit = SelfBuyer.OrderStarLevel();

    auto rows = CarParameterItem::createAll(ParmParent);
    // The rows start out neutral, so a group that the order doesn't mention keeps that look.
    for (const OrderTerm& term : SelfBuyer.carOrderTERMSTypeIndexList())
        rows.at(CarParameterItem::groupOf(term.kind))->InitUI(term);
    RewardParent->destroyChildren();
    CarOrderTERMSStarLevel pay = SelfBuyer.starRow();
    for (auto& [kind, amount] : pay.CarOrderRewardType) OrderRewardItem::Create(RewardParent, kind, amount);
}

void GameCarSellBuyerInfo::NoOrder() {
    OrderState[0]->hide();
    OrderState[1]->show();
    // Fills in the time at once, without waiting for the next frame.
    onFrame();
}

void GameCarSellBuyerInfo::onFrame() {
    if (OrderState[1]->shown()) NextBuyerTimerTxt->text = minutesUntil(BuyerOrders::OrderTimer);
}

void GameCarSellBuyerInfo::ClickBtn(std::string name) {
    if (name == "SelectBtn") GameCarSellSystemPopup::SelectCarOrderAc(SelfBuyer);
    if (name == "MoreOrderBtn") openPopup("_Popup/GameCarSellMoreBuyerPopup");
    if (name == "RefusePepoleBtn") {
        BuyerOrders::consume(SelfBuyer);
        node().destroy();
    }
}
