/*
 * Follows the do-not-sell choice as GameData announces it and shows both consents in a tip, where
 * an answer that was not given reads "not told".
 */
#include "services/ad_mediation.h"
#include "core/game_data.h"
#include "framework/widgets/tip_message.h"

COMPONENT(AdMediation);

void AdMediation::onCreate() {
    GameData::doNotSellAc.add(this, [](bool forbidden) { doNotSell = forbidden; });
}

void AdMediation::showMediationDebugger() {
    auto told = [](std::optional<bool> answer) { return !answer ? "not told" : *answer ? "yes" : "no"; };
    ZubTipMessage::Show(
        formatText("Age restricted: {0}\nDo not sell: {1}", told(*ageRestrictedUser), told(*doNotSell)));
}
