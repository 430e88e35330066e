/*
 * Shows one car with its wear, score and price, and adds either how it meets the chosen order or
 * what scrapping it pays besides. InitUI() fills the common part and then splits by SellCarState,
 * which must fit the prefab, as ParmParent serves customers and RewardParent scrap. Selling hands
 * the car on through OpenDealCarPriceAc, while RecycyleCar() asks, recycles, pays and takes the
 * card out of the list itself.
 */
#include "selling/orders/sale_card.h"
#include "car/car_card.h"
#include "car/car_cell.h"
#include "car/pictures/car_icon.h"
#include "core/cars/colours.h"
#include "core/cars/wear.h"
#include "core/selling/bargain.h"
#include "framework/currency/flying_icons.h"
#include "selling/orders/order_popup.h"
#include "selling/orders/term_rows.h"
#include "selling/sale_pay.h"
#include <algorithm>

COMPONENT(GameSellCarItem);

namespace {
/// Asks before a car is scrapped.
class GameCarSellRecycleTipsPopup : public ZubPopupBase {
public:
    BIND(Image, CarIconImage, CarLevelImage);
    BIND(Text, CarNametxt, CarPricetxt);
    CarPtr SelfCar = GameData::CurCar;
    Event<bool> AgreeRecycleAc;  ///< only ever told true

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        showCarIcon(CarIconImage, *SelfCar);
        CarNametxt->text = shownName(*SelfCar);
        CarLevelImage->sprite = SelfCar->configuration().GetLevelSpritePath();
        CarPricetxt->text = std::to_string(QuickSales::recyclingPrice(*SelfCar));
    }
    void ClickChildBtn(std::string pName) override {
        if (pName == "RefuseRecycleBtn" || pName == "AgreeRecycleCarBtn") ClosePopup();
        // Refusing raises no event, so the caller's flag stays false.
        if (pName == "AgreeRecycleCarBtn") AgreeRecycleAc(true);
    }
};
COMPONENT(GameCarSellRecycleTipsPopup);
}

Ref<GameSellCarItem> GameSellCarItem::Create(Node* tParent, CarPtr cardata, SellCarState sellCar) {
    auto card = create<GameSellCarItem>(
        sellCar == SellCarState::Customer ? "_Popup/GameSellCarItem" : "_Popup/GameSellCarItem2", tParent);
    card->InitUI(std::move(cardata), sellCar);
    return card;
}

void GameSellCarItem::InitUI(CarPtr cardata, SellCarState sellCar) {
    SelfCar = std::move(cardata);
    CarAttrition wear = wearOf(*SelfCar);
    showCarIcon(CarIcon, *SelfCar);
    CarName->text = shownName(*SelfCar);
    CarLevel->sprite = SelfCar->configuration().GetLevelSpritePath();
    CarYear->text = ageText(wear.years);
    CarKm->text = mileageText(wear.mileage);
    CarProperty->text = formatText("{0}%", wear.ReallyAttrition);
    // Set before showTerms(), whose ownValue() reads CarScore and the mileage text.
    CarScore = saleScoreOf(*SelfCar);
    CarScoreTxt->text = std::to_string(CarScore);

    bool forScrap = sellCar == SellCarState::Recyle;
    // For a customer the base price loses its fraction, 1999.9 giving 1999.
    CarSellPrice = forScrap ? QuickSales::recyclingPrice(*SelfCar) : truncateToInt(basePriceOf(*SelfCar));
    PriceTxt->text = std::to_string(CarSellPrice);
    // A customer's card needs an order in SelfCarOrder, so one has to be chosen beforehand.
    if (!forScrap) return showTerms(GameCarSellSystemPopup::SelfCarOrder->value());
    // Drawn once and kept, so that the extras shown are the ones that paySale() gets later.
    extras = SaleExtras::draw(SelfCar->configuration());
    if (extras.popValue > 0) OrderRewardItem::Create(RewardParent, CarOrderRewardType::Poplarity, extras.popValue);
    if (extras.GemValue > 0) OrderRewardItem::Create(RewardParent, CarOrderRewardType::Gem, extras.GemValue);
}

void GameSellCarItem::showTerms(CarOrder order) {
    auto rows = CarParameterItem::createAll(ParmParent);
    for (const OrderTerm& term : order.carOrderTERMSTypeIndexList()) {
        bool isColour = term.kind == CarTERMSTyp::Color, met = meets(*SelfCar, term);
        // A car without a colour part gets no verdict here, and the row stays as it was.
        if (isColour && !SelfCar->CurPartDic.has(groupKey(PartType::Color))) continue;
        CarParameterItem& row = *rows.at(CarParameterItem::groupOf(term.kind));
        row.SetState(met, ownValue(term.kind, met));
        if (isColour) row.showSwatch(hexOf(paintOf(*SelfCar)));
    }
}

std::string GameSellCarItem::ownValue(CarTERMSTyp kind, bool met) const {
    switch (kind) {
    case CarTERMSTyp::CarLevel: return filledText("ui_term_class", SelfCar->configuration().Level);
    case CarTERMSTyp::Car: return SelfCar->configuration().NameKey();
    case CarTERMSTyp::Color: return colourNameKey(hexOf(paintOf(*SelfCar)));
    case CarTERMSTyp::Property: return CarKm->text;
    case CarTERMSTyp::Score: return filledText("ui_term_score", std::to_string(CarScore));
    case CarTERMSTyp::Refit: break;
    }
    // Refit ends up here: it has no text of its own, so the row just tells whether the car fits.
    return met ? "ui_term_fits" : "ui_term_misses";
}

void GameSellCarItem::ClickBtn(std::string name) {
    if (name == "SellPriceBtn") GameCarSellSystemPopup::OpenDealCarPriceAc(SelfCar);
    if (name == "RecyclePriceBtn") RecycyleCar();
}

Routine GameSellCarItem::RecycyleCar() {
    if (std::exchange(IsRecycle, true)) co_return;
    // Shared, since the handler and this routine both hold the flag and neither has to outlive the
    // other.
    auto agreed = std::make_shared<bool>(false);
    auto question = ZubDialogManager::CreatePopup<GameCarSellRecycleTipsPopup>("_Popup/GameCarSellRecycleTipsPopup");
    // Has to be set before ProcessStart() runs, which would show CurCar otherwise.
    question->SelfCar = SelfCar;
    question->AgreeRecycleAc.add(this, [agreed](bool answer) { *agreed = answer; });
    co_await gone(question);
    // A refusal clears the flag and the key works again; after a yes it stays set while the card
    // leaves.
    IsRecycle = *agreed;
    if (!IsRecycle) co_return;
    // Nothing is paid unless recycle() succeeds; the card leaves in both cases.
    if (QuickSales::recycle(SelfCar)) paySale(CarSellPrice, extras, ui::placeOf(&PriceTxt->node()));
    co_await leaveList();
}

Routine GameSellCarItem::leaveList() {
    constexpr float shrinkTime = 0.2f, closeTime = 0.15f;
    auto card = node().find<Widget>();
    // The card is still there for 0.2 + 0.15 = 0.35 seconds and mustn't take presses meanwhile.
    card->takesInput = false;
    co_await scaleTo(&node(), 0, shrinkTime);
    co_await tween(this, card->extent.y, 0, closeTime, Ease::quadOut, [card](float height) { card->h = height; });
    node().destroy();
}
