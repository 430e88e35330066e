/*
 * Keeps a buy button in step with the store and starts the payment for its product.
 * OnBtnClickEvent covers the screen and hands over to ZubStoreController::pay. The answer comes
 * back as two events: purchaseResultEvent, on which a success raises PurchasedEvent, and then
 * refreshStoreItemEvent, which redraws the button and removes the cover.
 */
#include "services/store/iap_button.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "framework/popups/popup.h"
#include "services/store/store_controller.h"

COMPONENT(ZubIapButtonView);

namespace {
/// Covers the screen while the store has the word. Only the key that opened it takes it away.
class GameInPurchasePopup : public ZubPopupBase {
public:
    void ClosePopup() override {}
};
COMPONENT(GameInPurchasePopup);
}

void ZubIapButtonView::onFirstFrame() {
    InitButonStatus();
    // The button has been drawn once by now. Without a catalogue entry it leaves before
    // subscribing, so no store event redraws it.
    if (!GameData::GetStoreConfigData(StoreId)) return logs::warning("the store's catalogue lacks " + StoreId);
    ZubEvents::refreshStoreItemEvent.add(this, &ZubIapButtonView::InitButonStatus);
    ZubEvents::purchaseResultEvent.add(this, &ZubIapButtonView::OnPurchaseResultEvent);
}

bool ZubIapButtonView::isOneTime() const {
    const StoreConfigData* storeData = GameData::GetStoreConfigData(StoreId);
    return storeData && storeData->isOneTime();
}

void ZubIapButtonView::InitButonStatus() {
    // A refresh follows a payment whether it was paid or not, so this is where the cover goes
    // away.
    stopWaiting();
    for (auto& part : LockUis) part->show(!isOneTime());
    for (auto& part : UnlockUis) part->show(isOneTime());
    bool sold = ZubStoreController::sells(StoreId);
    setUsable(sold);
    if (nameText) nameText->text = ZubStoreController::GetTitle(StoreId);
    if (priceText) priceText->text = sold ? ZubStoreController::GetLocalizedPrice(StoreId) : "ui_shop_unavailable";
}

void ZubIapButtonView::stopWaiting() {
    if (LoadingPop) LoadingPop->destroy();
}

void ZubIapButtonView::OnBtnClickEvent() {
    // Tested before the cover opens: pay does nothing when canPay is false, and then no result
    // would come to remove the cover.
    if (isOneTime() || !ZubStoreController::canPay(StoreId)) return;
    const GameStoreGLD* pack = GameData::AllGameStoreGLDDic.find(StoreId);
    Analytics::SendEventByDic("Store_Buy_Button_Click", {{"Store_pack_id", StoreId}});
    Analytics::SendEventDicByAf("af_purchase_click", {{"af_content_id", pack ? pack->DefaultName : StoreId}});
    ClickAmount += 1;
    LoadingPop = openPopup("GameInPurchasePopup");
    ZubStoreController::pay(StoreId);
}

void ZubIapButtonView::OnPurchaseResultEvent(bool, const StoreConfigData& pData, bool pSuccess) {
    // The event is not addressed to one button, so the id is compared. It also comes for purchases
    // left open by an earlier run, without a tap in this one.
    if (pSuccess && pData.StoreId == StoreId) PurchasedEvent();
}
