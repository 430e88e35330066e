/*
 * Asks about the five-star card and hands the answer to the listeners of UsedCardAc; CarType must
 * be set before ProcessStart() reads it.
 */
#include "market/levels/five_star_question.h"
#include "core/zub_keys.h"

COMPONENT(GameUsedFiveStarCardTipPopup);

void GameUsedFiveStarCardTipPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    CardNum->text = formatText("x{0}", ZubKeys::GetCurrency(ZubKeys::Card5StarCarKey, CarType));
}

void GameUsedFiveStarCardTipPopup::ClickChildBtn(std::string pName) {
    if (!handleBackEvent) return;
    // Closes first, as an answer may lead straight to another scene.
    ClosePopup();
    UsedCardAc(pName == "AgreeBtn" ? useCard : pName == "NoBtn" ? keepCard : cancel);
}
