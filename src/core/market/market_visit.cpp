#include "core/market/market_visit.h"
#include "core/zub_keys.h"

namespace {
const Saved<std::string> cardType{"MarketVisitFiveStarCard"};
}

void MarketVisit::Begin(float deposit, const std::string& typeOfFiveStarCard) {
    cardType = typeOfFiveStarCard;
    Deposit = deposit;
}

void MarketVisit::End() { Deposit = 0; }

/// Past `Money::book`: a deposit that comes back is no earning.
void MarketVisit::UndoIfCutOff() {
    float deposit = Deposit;
    if (deposit <= 0) return;
    End();
    ZubKeys::SetCurrency(ZubKeys::GoldKey, ZubKeys::GetCurrency(ZubKeys::GoldKey) + deposit);
    if (std::string type = cardType; !type.empty())
        ZubKeys::SetCurrency(ZubKeys::Card5StarCarKey, type, ZubKeys::GetCurrency(ZubKeys::Card5StarCarKey, type) + 1);
}
