/*
 * Shows the stamina anew in each frame and offers a refill for a video or for gems. The popup does
 * not touch the points: once paid, it fires CurAddVITAc, and the bar that opened it adds them to
 * the count shared through MarketStamina.
 */
#include "market/map/stamina_bar.h"
#include "core/refill_grid.h"
#include "core/zub_keys.h"
#include "framework/ads/video_button.h"
#include "framework/currency/payment.h"
#include "framework/popups/popup.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"

COMPONENT(StaminaBar);

namespace {
/// Offers a refill of stamina. Its opener adds the points.
class GameCurVITAddPopup : public ZubPopupBase {
public:
    static constexpr int GemExpend = 100;
    Event<bool> CurAddVITAc;
    BIND(ZubAdsBtnRv, ZubAdsBtn);
    BIND(Text, AmountTxt, GemAddVITBtn);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        AmountTxt->text = formatText("+{0}", MarketStamina::CurLevelVITRVCount);
        GemAddVITBtn->text = std::to_string(GemExpend);
        ZubAdsBtn->offer("CurVIT_Add_rv", "内容_RV获得体力值", this, [this] { deliver(); });
    }
    void ClickChildBtn(std::string pName) override {
        if (pName == "GemAddVITBtn") AddVITWithGem();
    }

private:
    void AddVITWithGem() {
        if (ZubKeys::GetCurrency(ZubKeys::GemKey) < GemExpend)
            return ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(ZubKeys::GemKey), ZubKeys::GemKey);
        spend(ZubKeys::GemKey, GemExpend, Money::unreported, &GemAddVITBtn->node(), 1);
        deliver();
    }
    // Both ways of paying meet here. The event fires before the popup closes, so the points are
    // there by the time the bar's routine goes on.
    void deliver() {
        if (!handleBackEvent) return;
        CurAddVITAc(true);
        ClosePopup();
    }
};
COMPONENT(GameCurVITAddPopup);
}

void StaminaBar::onFrame() {
    RefrushVIT();
    // A refill is added without a cap, so the count may pass the maximum, as in 12/10; from the
    // maximum upwards no wait is shown.
    bool refills = CurLevelVITCount < CurLevelVITMaxCount;
    CurVITtxt->text = formatText("{0}/{1}", CurLevelVITCount.get(), CurLevelVITMaxCount);
    NextPointTxt->text = refills ? minutesUntil(CurLevelVITTimer) : "";
}

Routine StaminaBar::AddVITPopup() {
    // The flag is set and tested in one step, so further taps open no second popup until this one
    // is gone.
    if (std::exchange(ClickAddVIT, true)) co_return;
    auto popup = ZubDialogManager::CreatePopup<GameCurVITAddPopup>("_Popup/GameCurVITAddPopup");
    popup->CurAddVITAc.add(this, [](bool) {  // in the frame in which they are paid for
        CurLevelVITCount += CurLevelVITRVCount;
        playSound("_Sounds/Collectrewards", 0.3f);
    });
    co_await gone(popup);
    ClickAddVIT = false;
}
