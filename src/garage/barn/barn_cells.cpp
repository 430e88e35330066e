/*
 * Fills the cells of the barn's lists and acts on their keys. A place's cell works out its state
 * from its port at each `InitUI`, so the list can call that again after any change. Keys that a
 * place does not handle itself go on to `BarnCarCell`. How a place is bought is left to the
 * subclasses, which name the currency and may use `payAndOpen`.
 */
#include "garage/barn/barn_cells.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/garage/slot_unlock.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"
#include "garage/barn/barn_list.h"
#include "garage/barn/barn_preview.h"

COMPONENT(GameCarBarnListSpecialItem);

void BarnCarCell::ClickBtn(std::string pName) {
    // A place without a car has nothing to look at or refit, so these keys do nothing there.
    if (!SelfCarType) return;
    if (pName == "GotoShowBtn") lookAtBarnCar(SelfCarType);
    else if (pName == "GotoRefitBtn") refitBarnCar(SelfCarType);
    else if (pName == "CarMsgBtn") openPreview(shownName(*SelfCarType));
}

void BarnCarCell::offerShowOrRefit() {
    if (!GotoShowBtn || !GotoRefitBtn) return;
    bool refits = Barn::offersRefit(*SelfCarType);
    GotoRefitBtn->show(refits);
    GotoShowBtn->show(!refits);
}

void BarnCarCell::openPreview(const std::string& reportedName) {
    // The popup's `ProcessStart` dereferences `SelfCarData`, so it must be set by then.
    ZubDialogManager::CreatePopup<GameCarBarnShowCarPopup>("_Popup/GameCarBarnShowCarPopup")->SelfCarData = SelfCarType;
    Analytics::SendEventByDic("Garage_car_tap", {{"car", reportedName}});
}

void GameCarBarnListSpecialItem::InitUI(CarPtr car) {
    showCar(car);
    offerShowOrRefit();
    GetTypeIcon->sprite =
        GameLocalization::Get(car->GetChanel == CarStock::forOrder ? "image_order_car" : "image_reward_car");
}

BarnPlaceCell::State BarnPlaceCell::state() const {
    if (SelfCarBarnPort->State == ParkingSlot::open) return open;
    return SelfCarBarnPort->withinReach() ? forSale : needsLevel;
}

void BarnPlaceCell::InitUI() {
    State now = state();
    CarPtr car = SelfCarBarnPort->SelfCarData;
    // The nodes stand in the order of `State`: for `forSale`, which is 1, only the second is
    // shown.
    for (size_t each = 0; each < BarnState.size(); ++each) BarnState[each]->show(each == now);
    Icons[0]->show(car != nullptr);
    Icons[1]->show(!car);
    // `!car` serves as the index: 0 with a car, 1 without.
    BgImage->look = BGSprites.at(!car);
    BarnIndexTxt->with = std::to_string(SelfCarBarnPort->Index + 1);
    BarnLockTitleTxt->with = std::to_string(SelfCarBarnPort->spaceGld.Popularity);
    if (now == forSale) showOffer();
    if (car && car != SelfCarType) {
        showCar(car);
        offerShowOrRefit();
    }
    // At the first filling `stateShown` is empty and counts as `open`, so nothing moves. Only a
    // place that was shown closed before springs up from 0.7 of its size.
    if (now == open && stateShown.value_or(open) != open) {
        node().scale = vec3(0.7f);
        scaleTo(&node(), 1, 0.5f, Ease::backOut);
    }
    stateShown = now;
}

void BarnPlaceCell::showOffer() {
    LockIcon->sprite = ZubKeys::GetCurrencyIcon(currency());
    BarnLockPriceTxt->text = ZubKeys::GetStringStr(SelfCarBarnPort->spaceGld.Money);
    // -1 marks an offer not shown yet. The mark is cleared here, but the point stays lit until the
    // cell is filled again.
    bool news = SelfCarBarnPort->UnLockRedPoint == -1;
    LockRedPoint->show(news);
    if (news) SelfCarBarnPort->UnLockRedPoint = 0;
}

void BarnPlaceCell::ClickBtn(std::string pName) {
    if (pName == "GotoCurListBtn") {
        BarnList::CloseAc();
        openPopup("_Popup/GameCurViewPopup");
    } else if (pName != "UnLockBtn") BarnCarCell::ClickBtn(pName);
    else if (state() == needsLevel) ZubTipMessage::Show("txt_tip_notenough_popularity", ZubKeys::PopKey);
    else if (state() == forSale) buy();
}

void BarnPlaceCell::payAndOpen() {
    constexpr float countDelay = 0.5f;
    const CarSpaceGld& row = SelfCarBarnPort->spaceGld;
    // Without the payment the place stays closed.
    if (!trySpend(currency(), float(row.Money), "解锁车库车位", UnLockBtn, countDelay)) return;
    unlockSlot(CarSpaceType::Barn, row.Index);
    playSound("_Sounds/complete");
}
