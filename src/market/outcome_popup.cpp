/*
 * Presents the outcome of a purchase, a sound car or a wreck, and pays out for the wreck.
 * ProcessStart prepares the matching face at scale zero, then showSoundCar or showWreck pops its
 * pieces in by turns and sets keysShown at the end. A wreck can be scrapped, refunded or left;
 * each way passes through settle, which pays a single time. Sound car and wreck alike end in
 * finish, which tells the listeners of GoToRepairAc which it was and closes.
 */
#include "market/outcome_popup.h"
#include "car/car_card.h"
#include "core/analytics.h"
#include "core/market/market.h"
#include "core/market/market_visit.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/guide/speech_popup.h"
#include "framework/popups/confirm_popup.h"
#include "framework/sound/sound_manager.h"
#include "market/discount_tag.h"
#include "market/offer_widgets.h"
#include "market/report.h"
#include "market/rules/purchase.h"
#include "rewards/card_use_popup.h"
#include <cmath>

COMPONENT(GameGotoRepairPopup);

namespace {
constexpr float stepTime = 0.2f, slideTime = 0.3f, speechDelay = 0.4f;
constexpr const char* shopKey = "GameStorePopup";
}

Ref<GameGotoRepairPopup> GameGotoRepairPopup::Create(CarPtr car, int price, bool advised) {
    auto popup = ZubDialogManager::CreatePopup<GameGotoRepairPopup>("_Popup/GameGotoRepairPopup", true);
    // The car has to be in place before ProcessStart runs, which takes a missing one for a wreck
    // left over from an earlier session.
    popup->SelfCar = std::move(car);
    popup->CarSellPrice = price;
    popup->advised = advised;
    return popup;
}

void GameGotoRepairPopup::ProcessStart() {
    if (!SelfCar) takeOpenWreck();
    ZubPopupBase::ProcessStart();
    BtnRv->offer("RV", "内容_RV立即卖车", this, [this] { refund(); });
    // Noted at the tap, so that refund can tell by a changed count that a card was used.
    BtnRv->OnClickAc.add(this, [this] { CurCardNum = ZubKeys::GetCurrency(ZubKeys::CardBrokenKey); });
    ZubEvents::popupShowedEvent.add(this, [this](const std::string& key) {
        if (key == shopKey) RoleIdle->hide();
    });
    ZubEvents::popupClosedEvent.add(this, [this](const std::string& key) {
        if (key == shopKey) RoleIdle->show();
    });

    // Laid out at once and unseen, so that nothing moves aside when the next piece pops in.
    bool wreck = SelfCar->IsBroken;
    // The flag doubles as the index in these lists: 0 is the sound car, 1 the wreck.
    for (auto* parts : {&State, &BtnStates, &MsgDesTxts})
        for (int face = 0; face < 2; ++face) (*parts)[face]->show(face == wreck);
    State[wreck]->scale = BtnStates[wreck]->scale = MsgBG->scale = vec3(0);
    BackBtn->hide();
    InitUi();
}

/// From the queue of a launch: the game was ended between paying for a wreck and getting anything for it.
void GameGotoRepairPopup::takeOpenWreck() {
    // Rebuilds just what the wreck's face reads: the mark, a name and the price. The rest stays
    // unset, so such a car must not get to showSoundCar.
    SelfCar = std::make_shared<CarData>();
    SelfCar->IsBroken = true;
    SelfCar->BrokenName = Market::BrokenCarName();
    CarSellPrice = MarketVisit::unsettledWreck;
}

void GameGotoRepairPopup::InitUi() {
    moveXTo(RoleIdle, 0, slideTime, Ease::quadOut);
    scaleTo(MsgBG, 1, slideTime, Ease::backOut).delay(speechDelay);
    if (SelfCar->IsBroken) showWreck();
    else showSoundCar();
}

void GameGotoRepairPopup::showSoundCar() {
    const CarData& car = *SelfCar;
    carIconImage->sprite = car.configuration().GetLevelSpritePath();
    CarNameTxt->text = car.configuration().NameKey();
    carKmYearTxt->text = ageAndMileage(*car.CarStar);
    CarStarState->lit = car.Stars();
    // The repairs come off the full price, and the discount off the rest.
    float asked = float(car.BuyPrice), discount = asked > 0 ? float(CarSellPrice) / asked : 1;
    // With 8000 paid for a car of 10000 that needs repairs of 3000, the discount factor is 0.8,
    // this is 7000, and 5600 would be left to pay. Repairs dearer than the car give 0 instead of a
    // negative price, and a full price of 0 gives a factor of 1 instead of a division by zero.
    float ifInspected = std::max(asked - Purchase::repairCost(car), 0.f);
    CarPrice->text = roleMsgTxt->with = priceLeft(*FullIfInspected, ifInspected, discount);
    if (advised) roleMsgTxt->text = "ui_outcome_advised";
    IfInspected->show(!advised);
    priceLeft(*FullPrice, asked, discount);
    CarFinalPrice->text = ZubKeys::GetStringStr(float(CarSellPrice));

    // Who reads what an inspection would have brought sees here how that sum comes about.
    RepairPrices prices = advised ? RepairPrices::named : RepairPrices::takenOff;
    float time = speechDelay + slideTime;
    popIn(State[0], time);
    // Each row starts 0.2 seconds after the one before. The state appears at 0.7, so three repairs
    // come at 0.9, 1.1 and 1.3; the price pops in with the last of them and the keys at 1.7.
    for (auto& row : listRepairs(*RepairListParent, car, prices)) popIn(row, time += stepTime, Ease::quadOut);
    popIn(&CarPrice->node(), time).then([this] {
        if (SelfCar->Stars() == 5) openPopup(GameFiveStarCarTipPopup::path);
    });
    popIn(BtnStates[0], time + 2 * stepTime).then([this] { keysShown = true; });
}

void GameGotoRepairPopup::showWreck() {
    PriceTxt->text = ZubKeys::GetStringStr(std::trunc(float(CarSellPrice) * Purchase::scrapShare));
    RVPriceTxt->text = ZubKeys::GetStringStr(float(CarSellPrice));
    BrokenCarDes->with = SelfCar->BrokenName;
    RoleIdle->findBelow<GuideFigure>()->mood = "_worried";

    float time = speechDelay + slideTime;
    playSound("_Sounds/Crash1", 0.6f, time);
    popIn(State[1], time);
    // The way out appears only when the other keys have popped in, and the back key is ignored
    // until the same moment.
    popIn(BtnStates[1], time + stepTime).then([this] {
        keysShown = true;
        BackBtn->show();
    });
    Analytics::SendEvent("Crashed_car_show");
}

void GameGotoRepairPopup::ClickChildBtn(std::string pName) {
    if (pName == "GoToBtn") finish();
    if (pName == "BrokenBtn") scrap();
    if (pName == "BackBtn") askToLeave();
}

bool GameGotoRepairPopup::ProcessBackKeyEvent() {
    // For a wreck the back key asks first, for a sound car it acts as the GoToBtn key. The press
    // counts as handled in either case, even when nothing happens, so it does not close the popup
    // past settle.
    if (keysShown && !settled) ClickChildBtn(SelfCar->IsBroken ? "BackBtn" : "GoToBtn");
    return true;
}

bool GameGotoRepairPopup::settle(float amount, Text* from, const std::string& event, const std::string& reason) {
    // The first caller wins: a later one gets false and must neither pay nor finish again.
    if (std::exchange(settled, true)) return false;
    BtnStates[1]->find<Widget>()->takesInput = false;
    // Cleared together with the payment, or the next launch would bring the same wreck back.
    MarketVisit::unsettledWreck = 0;
    payWithIcons(ZubKeys::GoldKey, amount, reason, &from->node());
    Analytics::SendEvent(event);
    return true;
}

void GameGotoRepairPopup::scrap() {
    if (settle(float(CarSellPrice) * Purchase::scrapShare, PriceTxt, "Crashed_car_refund_tap", "车辆报废")) finish();
}

Routine GameGotoRepairPopup::refund() {
    if (!settle(float(CarSellPrice), RVPriceTxt, "Crashed_car_refund_tap_RV", "挽回损失")) co_return;
    // A used card has a popup of its own, and this one stays open until that is gone.
    if (ZubKeys::GetCurrency(ZubKeys::CardBrokenKey) != CurCardNum)
        co_await gone(GameMixCardUsePopup::Create(ZubKeys::CardBrokenKey, float(CarSellPrice)));
    finish();
}

/// Who walks away from a wreck still gets what the scrap is worth.
Routine GameGotoRepairPopup::askToLeave() {
    std::string sums = formatText(texts::of("ui_outcome_leave"), PriceTxt->text, RVPriceTxt->text);
    Question leave(sums, "scene_buycar_tip_back_yes", "scene_buycar_tip_back_no");
    co_await leave.answered();
    // If a refund came through while the question was open, settle refuses and scrap does nothing
    // more.
    if (leave.confirmed()) scrap();
}

void GameGotoRepairPopup::finish() {
    // Listeners get true for a sound car and false for a wreck, and they hear it before the popup
    // starts to close.
    GoToRepairAc(!SelfCar->IsBroken);
    ClosePopup();
}
