/*
 * Runs the popups around refitting: a part for a video, the question before leaving, the sign-up
 * for a race, and a store that only shows its template. The first two report through BuyResultAc
 * and ConformResultAc, so whoever opens them must be listening before they close. The race popup
 * reports to nobody and keeps its state in a saved number.
 */
#include "refit/screen/popups.h"
#include "core/analytics.h"
#include "core/money.h"
#include "core/rewards/rewards.h"
#include "core/zub_keys.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"

COMPONENT(GameRefitBuyPopup);
COMPONENT(GameRefitConformPopup);

void GameRefitBuyPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    PartIcon->sprite = SelfData->GetIcon();
    PartPrice->text = ZubKeys::GetStringStr(float(SelfData->CostValue));
    RvBtn->OnRewardAc.add(this, &GameRefitBuyPopup::OnRvResultEvent);
}

void GameRefitBuyPopup::OnRvResultEvent(bool pSuccess) {
    // Without a successful video nothing is granted and the popup stays open.
    if (!pSuccess || !handleBackEvent) return;
    // Granted before BuyResultAc is raised, because its listener redraws the amounts owned.
    Rewards::grant({.AssetType = ZubKeys::RefitKey, .AssetId = SelfData->Id, .AssetAmount = 1});
    playSound("_Sounds/Collectrewards", 0.3f);
    BuyResultAc(1);
    ClosePopup();
}

void GameRefitConformPopup::speakOfOwnParts() {
    PopupTitle->text = "ui_leave_now";
    QuestionTxt->text = "ui_refit_leave_own";
}

// If the suspension is all that is open, the warning takes the place of the question; otherwise it
// is a note beside it. Too little gold decides the wording first, in either place.
void GameRefitConformPopup::warnOfSuspension(int price, bool nothingElse) {
    const bool canPay = Money::covers(ZubKeys::GoldKey, price);
    Text& words = nothingElse ? *QuestionTxt : *SuspensionNote;
    if (nothingElse) PopupTitle->text = "ui_leave_now";
    words.text = !canPay       ? "ui_refit_leave_stance_poor"
                 : nothingElse ? "ui_refit_leave_stance"
                               : "ui_refit_leave_suspension";
    words.with = ZubKeys::GetStringStr(float(price));
    words.node().show();
}

void GameRefitConformPopup::ClickChildBtn(std::string pName) {
    if (pName != "BtnYes") return;
    // Set before closing, as ClosePopup sends it. It starts as false, so any other way of closing
    // answers no.
    m_Result = true;
    ClosePopup();
}

void GameRefitConformPopup::ClosePopup() {
    // While handleBackEvent is false, a call neither closes the popup nor sends an answer.
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    ConformResultAc(m_Result);
}

namespace {
/// Announces a race for tuned cars, and lets the player sign up.
class GameRefitRacePopup : public ZubPopupBase {
public:
    static inline const Saved<int> RefitRaceState{"RefitRaceStateKey"};  ///< 1: signed up
    BIND(Widget, RefitRaceBtn);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        InitUI();
        Analytics::SendEvent("Custom_game_popup_show");
    }

    void ClickChildBtn(std::string pName) override {
        if (pName != "RefitRaceBtn") return;
        // Only the first tap is saved and reported; later ones just show the thanks again.
        if (RefitRaceState == 0) {
            RefitRaceState = 1;
            Analytics::SendEvent("Custom_game_preoder_tap");
            InitUI();
        }
        ZubTipMessage::Show("ui_refit_race_thanks");
    }

private:
    void InitUI() {
        // Grey also serves as the sign of a booking, and the label below follows from it.
        RefitRaceBtn->grey = RefitRaceState != 0;
        RefitRaceBtn->node().findBelow<Text>()->text =
            RefitRaceBtn->grey ? "ui_refit_race_booked" : "ui_refit_race_book";
    }
};
COMPONENT(GameRefitRacePopup);

/// A shop for parts that has not opened yet: all that it shows stands in its template.
class GameRefitStorePopup : public ZubPopupBase {};
COMPONENT(GameRefitStorePopup);
}
