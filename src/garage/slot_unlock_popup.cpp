/*
 * Offers a locked parking slot for either of two prices, or for the first price or a video, and
 * unlocks it. The slot's number and kind arrive through the shared SlotOffer, which ProcessAwake()
 * copies before ProcessStart() looks the slot up and fills in the prices. Both money keys pass
 * through MoneyUnlock(), while the video key goes straight to unlock().
 */
#include "garage/slot_unlock_popup.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"

COMPONENT(GameSellCarPortLockPopup);

namespace {
constexpr float countDelay = 0.5f;

const char* reportedAs(CarSpaceType kind) {
    return kind == CarSpaceType::Show ? "解锁展厅车位" : kind == CarSpaceType::Barn ? "解锁车库车位" : "解锁卖车车位";
}
}

Ref<GameSellCarPortLockPopup> GameSellCarPortLockPopup::Show(int pIndexId, CarSpaceType pCarSpaceType) {
    // Written before the popup is created, since ProcessAwake() reads both.
    SlotOffer::Number = pIndexId;
    SlotOffer::Kind = pCarSpaceType;
    return ZubDialogManager::CreatePopup<GameSellCarPortLockPopup>("_Popup/GameSellCarPortLockPopup");
}

void GameSellCarPortLockPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    IndexId = SlotOffer::Number;
    SpaceType = SlotOffer::Kind;
}

void GameSellCarPortLockPopup::ProcessStart() {
    slot = findSlot(SpaceType, IndexId);
    // ClickChildBtn() and MoneyUnlock() use the slot without a test, so a popup that found none
    // must not stay open.
    if (!slot) {
        logs::error(formatText("the sheet of parking slots has no slot {0} of kind {1}", IndexId, int(SpaceType)));
        return node().destroy();
    }
    ZubPopupBase::ProcessStart();
    const CarSpaceGld& row = slot->spaceGld;
    PlaceIcon->sprite = SpaceType == CarSpaceType::Show   ? "_Hud/key_showroom"
                        : SpaceType == CarSpaceType::Barn ? "Icons/ico_stall_reward"
                                                          : "Icons/ico_stall_sale";
    UnLockIcon->sprite = ZubKeys::GetCurrencyIcon(row.MoneyType);
    UnLockPriceTxt->text = ZubKeys::GetStringStr(row.Money);
    UnLockIcon2->sprite = ZubKeys::GetCurrencyIcon(row.MoneyType2);
    UnLockPriceTxt2->text = ZubKeys::GetStringStr(row.Money2);

    // The video key takes the place of the second price; the first price is on offer in both
    // cases.
    bool offersVideo = GameData::Abtest_GP_ABCTest != 0;
    MoneyUnLockBtn2->show(!offersVideo);
    BtnRv->node().show(offersVideo);
    BtnRv->offer("Unlock_sell_car", "内容_RV立即卖车", this, [this] { unlock(); });
}

void GameSellCarPortLockPopup::ClickChildBtn(std::string pName) {
    const CarSpaceGld& row = slot->spaceGld;
    if (pName == "MoneyUnLockBtn") MoneyUnlock(float(row.Money), row.MoneyType, MoneyUnLockBtn);
    else if (pName == "MoneyUnLockBtn2") MoneyUnlock(float(row.Money2), row.MoneyType2, MoneyUnLockBtn2);
}

void GameSellCarPortLockPopup::MoneyUnlock(float pPrice, const std::string& pPriceType, Node* key) {
    // A further tap after the slot was unlocked closes the popup without paying twice.
    if (slot->State != ParkingSlot::locked) return ClosePopup();
    // When the payment fails the popup stays open, so the other way to pay can still be chosen.
    if (!trySpend(pPriceType, pPrice, reportedAs(SpaceType), key, countDelay)) return;
    unlock();
}

void GameSellCarPortLockPopup::unlock() {
    if (unlockSlot(SpaceType, IndexId)) playSound("_Sounds/complete");
    ClosePopup();
}
