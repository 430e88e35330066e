/*
 * Sells one inspection for gems or for a video and answers through the two callbacks that Show
 * stores. Either way the popup closes before its callback runs, so the opener is free to show
 * something else at once. Both ways are ignored while handleBackEvent is false, and the gem lesson
 * relies on this to hold the popup still until its hints are gone.
 */
#include "market/paid_inspection.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/guide/hand_popups.h"
#include "framework/guide/speech_popup.h"

COMPONENT(GameECDRvPopup);

Ref<GameECDRvPopup> GameECDRvPopup::Show(Answer RvResultAc, Answer GemResultAc) {
    Tasks::UpdateDailyTaskTimeAc();
    auto popup = ZubDialogManager::CreatePopup<GameECDRvPopup>("_Popup/GameECDRvPopup");
    popup->OnRvResultAc = std::move(RvResultAc);
    popup->OnGemResultAc = std::move(GemResultAc);
    return popup;
}

void GameECDRvPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    PriceText->text = formatText("{0}", UseGem);
    ECDBtnRv->setPlacement("BuyCarECD", "内容_RV检测");
    ECDBtnRv->OnRewardAc.add(this, &GameECDRvPopup::OnRvResult);
    InitADCount();
}

void GameECDRvPopup::InitADCount() {
    // A negative count is treated as 0, and at 0 the video button cannot be used.
    int left = std::max(GameData::NowEcdRVCount.get(), 0);
    ECDBtnRv->setUsable(left > 0);
    ADCountText->with = formatText("{0}|{1}", left, GameData::AllEcdRVCount);
}

void GameECDRvPopup::ClickChildBtn(std::string pName) {
    constexpr const char* reason = "车辆检测";
    if (pName != "GemBtn" || !handleBackEvent) return;
    ClosePopup();
    // The popup is already closed here. With too few gems OnGemResultAc is not called, so the
    // opener hears nothing of the attempt.
    if (ZubKeys::GetCurrency(ZubKeys::GemKey) < UseGem) {
        tellDeficit(ZubKeys::GemKey);
        return;
    }
    Analytics::SendEventByDic("Coin_consume", {{"position", reason}, {"number", formatText("{0}", UseGem)}});
    spend(ZubKeys::GemKey, UseGem, reason, GemBtn);
    if (OnGemResultAc) OnGemResultAc(true);
}

void GameECDRvPopup::OnRvResult(bool obj) {
    if (!handleBackEvent) return;
    ClosePopup();
    if (OnRvResultAc) OnRvResultAc(obj);
}

void GameECDRvPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    if (ZubKeys::GetCurrency(ZubKeys::GemKey) > 0 && GameData::Ftue_ECD == 0) teach();
}

Routine GameECDRvPopup::teach() {
    constexpr float belowKeys = 200, handOffset = 60, spotRadius = 180;
    handleBackEvent = scaleParent->takesInput = false;
    auto speech = GameDialogPopup::say({"txt_ftue_dialog_90000"}, "FTUE_比赛选车", GameDialogPopup::granny, 0);
    speech->BottomRoot->position.y -= belowKeys;
    co_await gone(speech);
    co_await gone(GameFtueHandPopup::pointAt(GemBtn, {handOffset, 0}, spotRadius));
    // Set only when both hints are gone, so a lesson cut short is taught again next time.
    GameData::Ftue_ECD = 1;
    handleBackEvent = scaleParent->takesInput = true;
    Analytics::SendEvent("Race_Guide_Race_Start");
}
