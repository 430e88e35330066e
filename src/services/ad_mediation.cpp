#include "services/ad_mediation.h"
#include "core/game_data.h"
#include "framework/widgets/tip_message.h"

COMPONENT(AdMediation);

void AdMediation::onCreate() {
    GameData::DoNotSellAc.add(this, [](bool forbidden) { DoNotSell = forbidden; });
}

void AdMediation::ShowMediationDebugger() {
    auto told = [](std::optional<bool> answer) { return !answer ? "not told" : *answer ? "yes" : "no"; };
    ZubTipMessage::Show(
        formatText("Age restricted: {0}\nDo not sell: {1}", told(*AgeRestrictedUser), told(*DoNotSell)));
}
