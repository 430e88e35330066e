/*
 * Pays for the time that the player was away, once plainly or multiplied through a video. The
 * start reads the absence, caps it and counts the sum up; a button then leads to the payment, and
 * the popup closes itself a moment later. Paying and declining share one flag, so whichever comes
 * first settles the absence.
 */
#include "rewards/offline_popup.h"
#include "core/analytics.h"
#include "core/rewards/prices.h"
#include "core/rewards/rewards.h"
#include "core/selling/sell_yard.h"
#include "core/zub_keys.h"
#include "engine/data/clock_text.h"
#include "framework/currency/payment.h"

COMPONENT(GameOfflinePopup);

void GameOfflinePopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    BtnRv->offer("Offline_rv", "内容_RV立即卖车", this, [this] { GetReward(OfflineRote); });
    secondsAway = Rewards::tSpane;
    int64_t paidTime = std::min(secondsAway, longestPaidAbsence);
    OfflineReward = offlineIncome(paidTime);
    TimerTxt->text = hourClock(paidTime);
    RVPriceTxt->text = ZubKeys::GetStringStr(float(OfflineRote) * float(OfflineReward));

    constexpr float countTime = 0.9f;
    // The bar shows the paid time as a share of the longest paid absence, so it is full from that
    // length on.
    fillTo(FillAmount, float(paidTime) / float(longestPaidAbsence), countTime, Ease::cubicOut);
    counting = tween(PriceTxt, 0, float(OfflineReward), countTime, Ease::cubicOut,
                     [this](float amount) { PriceTxt->text = ZubKeys::GetStringStr(amount); });
    Analytics::SendEvent("Offline_popup_show");
}

/// Not before the sum is counted: nobody declines what he hasn't seen. The cross is there to be seen, and answers at
/// once.
bool GameOfflinePopup::ProcessBackKeyEvent() { return counting.running() || ZubPopupBase::ProcessBackKeyEvent(); }

void GameOfflinePopup::ClickChildBtn(std::string pName) {
    if (pName == "GetBtn") GetReward(1);
}

void GameOfflinePopup::GetReward(int rote) {
    if (std::exchange(IsClick, true)) return;
    pay(rote);
    scaleParent->takesInput = false;
    // The count may still be running, and its next step would overwrite the final sum.
    cancelTweens(&PriceTxt->node());
    PriceTxt->text = ZubKeys::GetStringStr(float(rote) * float(OfflineReward));
    fadeTo(bgCanvas, 0.4f, 0.3f);  // the bar is to be seen
    after(1, [this] { ClosePopup(); });
}

void GameOfflinePopup::ClosePopup() {
    // After a payment the flag is already set, so the closing that follows doesn't settle the
    // absence again.
    if (handleBackEvent && !std::exchange(IsClick, true)) SellYard::noteAbsenceSettled(secondsAway);
    ZubPopupBase::ClosePopup();
}

void GameOfflinePopup::pay(int rote) {
    SellYard::noteAbsenceSettled(secondsAway);
    // Multiplied as double, because twice 1,500,000,000 doesn't fit an int.
    double amount = double(rote) * OfflineReward;
    Analytics::SendEvent(rote == 1 ? "Offline_get_bonus" : "Offline_get_bonus_RV");
    payWithIcons(ZubKeys::GoldKey, amount, "离线收益", rote == 1 ? ClickBtn.get() : &BtnRv->node());
}
