#include "core/market/market_visit.h"
#include "core/zub_keys.h"

namespace {
const Saved<std::string> cardType{"MarketVisitFiveStarCard"};
}

void MarketVisit::begin(float paid, const std::string& typeOfFiveStarCard) {
    cardType = typeOfFiveStarCard;
    deposit = paid;
}

void MarketVisit::end() { deposit = 0; }

/// Past `Money::book`: a deposit that comes back is no earning.
void MarketVisit::undoIfCutOff() {
    float paid = deposit;
    if (paid <= 0) return;
    end();
    ZubKeys::SetCurrency(ZubKeys::GoldKey, ZubKeys::GetCurrency(ZubKeys::GoldKey) + paid);
    if (std::string type = cardType; !type.empty())
        ZubKeys::SetCurrency(ZubKeys::Card5StarCarKey, type, ZubKeys::GetCurrency(ZubKeys::Card5StarCarKey, type) + 1);
}
