/*
 * Runs one slot of the rental list together with its marker on the map. UpdateUis is the one place
 * that turns the slot's lock and its car's state into what is shown; whatever changes the slot
 * here ends by calling it, and it passes the news on to the marker and the popup. Presses on the
 * list and on the marker lead to the same two handlers, collectBonus and answerEvent. The slot is
 * held by pointer, so it has to outlive the cell.
 */
#include "garage/rent/slot_cell.h"
#include "core/cars/car_data.h"
#include "core/tables/progress_tables.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "engine/data/clock_text.h"
#include "framework/currency/payment.h"
#include "framework/game/rent_control.h"
#include "framework/widgets/tip_message.h"
#include "garage/rent/car_choice.h"
#include "garage/rent/dialogs.h"

COMPONENT(GameCarRentOutItem);

namespace {
// The order is that of StrState and ColorState, which are indexed by it: a free slot takes entry 3
// of both.
enum Badge { atWork, inCare, eventBadge, freeBadge, lockedBadge };
}

// SelfData and SelfItem are set first, since the handlers added below and the closing UpdateUis
// use them.
void GameCarRentOutItem::Init(RentSlotData& slot, Ref<GameCarRentMapItem> marker) {
    SelfData = &slot;
    SelfItem = marker;
    node().name = "GameCarRentOutItem_" + slot.Id;
    TextPopularityLock->text = std::to_string(slot.Price);
    SelfItem->ClickStateIconAc.add(this, &GameCarRentOutItem::ClickItemStateBtn);
    RvBtn->offer("激励视频_出租车位解锁", "内容_出租车位解锁", this, [this] {
        Rent::unlockByVideo(*SelfData);
        UpdateUis();
    });
    // The event goes out for whichever slot has changed, so each cell picks out its own by Id.
    ZubEvents::RefreshRentSlotAc.add(this, [this](const RentSlotData& changed) {
        if (changed.Id == SelfData->Id) UpdateUis();
    });
    ZubEvents::RentSlotAddCurrencyAc.add(this,
                                         [this](const RentSlotData& paid, const std::string& currency, int amount) {
                                             if (paid.Id == SelfData->Id) SelfItem->floatGain(currency, amount);
                                         });
    UpdateUis();
}

void GameCarRentOutItem::UpdateUis() {
    bool locked = SelfData->IsLocked();
    // A locked slot is shown without a car. This comes before the lines that read SelfCar.
    showCar(locked ? nullptr : Rent::carOn(*SelfData));
    ImageBg->look = SpriteBg.at(locked);
    LockUi->show(locked);
    EmptyUi->show(!locked && !SelfCar);
    NormalUi->show(SelfCar != nullptr);
    RvBtn->node().show(SelfData->LockType == Rent::byVideo);
    BtnUnlock->show(SelfData->LockType != Rent::byVideo);

    // The order matters: the lock wins over the rest, and RentState is read only when there is a
    // car. A waiting bonus has no badge of its own and counts as at work.
    Badge badge = locked                                   ? lockedBadge
                  : !SelfCar                               ? freeBadge
                  : SelfCar->RentState == Rent::eventWaits ? eventBadge
                                                           : atWork;
    TextState->text = StrState.at(badge);
    ImageState->look = ColorState.at(badge);
    SelfItem->show(*SelfData, SelfCar);
    if (SelfCar) UpdateRentBtnState();
    // Fired last, so that the popup sums with this cell already up to date.
    ZubEvents::RefreshRentPopupAc();
}

void GameCarRentOutItem::UpdateRentBtnState() {
    int state = SelfCar->RentState;
    BtnReward->show(state == Rent::bonusWaits);
    BtnEvent->show(state == Rent::eventWaits);
    // Reads what the two lines above have just set: while a bonus or an event waits, the car can
    // be neither changed nor recalled.
    for (Node* key : {BtnChange, BtnRecall}) key->show(!BtnReward->shown() && !BtnEvent->shown());
}

// A slot opened by video can lock again as time passes, so this looks every frame. The full
// refresh runs only when the lock differs from what LockUi shows.
void GameCarRentOutItem::UpdateTimers() {
    if (SelfData->LockType != Rent::byVideo) return;
    if (SelfData->IsLocked() != LockUi->shown()) UpdateUis();
    int64_t left = SelfData->UnlockTime().get() - GameData::NowTime();
    TextRvUnlockTime->node().parent()->show(!LockUi->shown());
    TextRvUnlockTime->text = hourClock(left);
}

void GameCarRentOutItem::ClickChildBtn(std::string name) {
    if (name == "BtnEmpty") chooseCar();
    if (name == "BtnLock") ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(ZubKeys::PopKey), ZubKeys::PopKey);
    if (name == "BtnReward") collectBonus();
    if (name == "BtnEvent") answerEvent();
    if (name == "BtnRecall") {
        Rent::EndRent(*SelfData);
        UpdateUis();
    }
}

// Each of the two checks for its own state, so a press on a marker with nothing waiting has no
// effect.
void GameCarRentOutItem::ClickItemStateBtn() {
    collectBonus();
    answerEvent();
}

void GameCarRentOutItem::chooseCar() {
    if (Rent::spareCars().empty()) return ZubTipMessage::Show("txt_rent_select_car_not_enough");
    if (GameCarRentSelectPopup::Instance) return;
    ZubDialogManager::CreatePopup<GameCarRentSelectPopup>("_Popup/GameCarRentSelectPopup")
        ->SelectCarAc.add(this, &GameCarRentOutItem::OnSelectCarEvent);
}

void GameCarRentOutItem::OnSelectCarEvent(CarPtr car) {
    // The slot may have locked again while the choice was open; then, as without a car, nothing is
    // rented.
    if (!car || SelfData->IsLocked()) return;
    Rent::StartRent(*SelfData, *car);
    UpdateUis();
}

// The amounts come from the current level, not from the car. Without a level the car just drives
// on, and currencies with nothing to give are skipped.
void GameCarRentOutItem::collectBonus() {
    if (!SelfCar || SelfCar->RentState != Rent::bonusWaits) return;
    Rent::resume(*SelfCar);
    if (auto* level = GameCarRentControl::Instance ? GameCarRentControl::Instance->CurPopGld : nullptr)
        for (auto& [currency, amount] : level->RentRewardDic)
            if (amount > 0) payWithIcons(currency, amount, Money::unreported, BtnReward);
    UpdateUis();
}

void GameCarRentOutItem::answerEvent() {
    if (!SelfCar || SelfCar->RentState != Rent::eventWaits) return;
    if (!Rent::eventOf(*SelfCar)) {  // of a table that is gone
        Rent::resume(*SelfCar);
        return UpdateUis();
    }
    auto dialog = ZubDialogManager::CreatePopup<GameCarRentEventPopup>("_Popup/GameCarRentEventPopup");
    // Replaces the dialog's default, which is GameData::CurCar.
    dialog->SelfCar = SelfCar;
    // The car is captured because the cell's SelfCar may be another by the time of the answer.
    // Accepting and declining both count for the tasks; closing undecided leaves the event
    // waiting.
    dialog->SelectResultAc.add(this, [this, car = SelfCar](int result) {
        if (result == RentDialog::undecided) return;
        Tasks::UpdateAchievementAc(GameAchievementType::RentRandomEventCount);
        Tasks::UpdateDailyTaskAc(GameTaskType::RentRandomEventCount);
        Rent::resume(*car);
        UpdateUis();
    });
}
