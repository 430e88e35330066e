/*
 * Two windows that turn spare parts into currency: one for a chosen number of copies of a single
 * part, one for a whole list. The first only hands the chosen count to `DissolveAc`; the second
 * melts the parts itself and pays the sum through `payForMelting`. Both act only while
 * `handleBackEvent` is set, and close before they act.
 */
#include "refit/boxes/dissolve_popups.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/sound/sound_manager.h"
#include "refit/rules/parts_boxes.h"

COMPONENT(GameDissolveTipsPopup);
COMPONENT(GameDissolveAllTipsPopup);

// The sound plays even for 0 coins, but then nothing is paid.
void payForMelting(int coins, vec2 from) {
    playSound("_Sounds/effect_flyout");
    if (coins > 0) payWithIcons(ZubKeys::GemKey, coins, Money::unreported, from);
}

void GameDissolveTipsPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    Face->show(*SelfData);
    // At least 1, so that the slider's range and the count stay valid even when no copy is
    // counted.
    DissolveMaxCount = std::max(1, GameData::GetPartAmount(SelfData->Id));
    // A single copy leaves nothing to choose: the slider stands full and locked. With more it
    // starts at 0, which means one copy.
    CountSlider->value = DissolveMaxCount == 1 ? 1 : 0;
    CountSlider->takesInput = DissolveMaxCount > 1;
    CountSlider->onChange.add(this, &GameDissolveTipsPopup::SetDissolveCount);
    // The value was set before the handler was added, so the texts need this first call.
    SetDissolveCount(CountSlider->value);
    DissolveBtn->setUsable(SelfData->SplitNum > 0);
}

void GameDissolveTipsPopup::SetDissolveCount(float share) {
    // Maps the share to 1 up to the maximum: of 5 copies, 0 gives 1, 0.5 gives int(2.0) + 1 = 3,
    // and 1 gives 5.
    DissolveCount = int(float(DissolveMaxCount - 1) * share) + 1;
    DissolveCountTxt->text = formatText("{0}/{1}", DissolveCount, DissolveMaxCount);
    GetNumTxt->text = std::to_string(SelfData->SplitNum * DissolveCount);
}

void GameDissolveTipsPopup::ClickChildBtn(std::string pName) {
    if (!handleBackEvent || (pName != "DissolveBtn" && pName != "RefuseDissolveBtn")) return;
    ClosePopup();
    // Refusing is reported too, as a count of 0.
    DissolveAc(pName == "DissolveBtn" ? DissolveCount : 0);
}

void GameDissolveAllTipsPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    for (const PartPtr& part : PartDatas) createTemplate("_Tuning/Thumb", PartsRoot, {{"icon", shelfIconOf(*part)}});
    UseToggle->set(State);
    UseToggle->onChange.add(this, &GameDissolveAllTipsPopup::ChangeToggleState);
    // The shop, opened above, may have sold more of them.
    ZubEvents::RefitRefreshItemAc.add(this, [this] {
        if (handleBackEvent) UpdateRewardNum();
    });
    UpdateRewardNum();
}

void GameDissolveAllTipsPopup::ChangeToggleState(bool keepsOne) {
    State = keepsOne;
    UpdateRewardNum();
}

// Sums anew from the parts each time: 3 spare copies at 10 and 2 at 20 make 5 copies and 70.
void GameDissolveAllTipsPopup::UpdateRewardNum() {
    allDissolveNum = allDissolveCount = 0;
    for (const PartPtr& part : PartDatas) {
        int copies = PartsBoxes::spareCopies(*part, State);
        allDissolveCount += copies;
        allDissolveNum += copies * part->SplitNum;
    }
    CopiesTxt->text = formatText("x{0}", allDissolveCount);
    GetNumTxt->text = std::to_string(allDissolveNum);
    DissolveAllBtn->setUsable(allDissolveCount > 0);
}

void GameDissolveAllTipsPopup::ClickChildBtn(std::string pName) {
    if (pName != "DissolveAllBtn" || !handleBackEvent) return;
    ClosePopup();
    GetDissolve();
}

void GameDissolveAllTipsPopup::GetDissolve() {
    int coins = 0;
    // The spare copies are asked for again here, with the toggle's present state, and the sum of
    // what `melt` returns is paid once, not part by part.
    for (const PartPtr& part : PartDatas) coins += PartsBoxes::melt(*part, PartsBoxes::spareCopies(*part, State));
    payForMelting(coins, ui::placeOf(&GetNumTxt->node()));
    showShelfAnew();
}
