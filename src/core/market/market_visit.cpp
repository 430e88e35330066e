/*
 * Keeps the stake of a visit in saved keys, where a deposit above 0 marks it as standing;
 * undoIfCutOff clears that mark before it pays, so a second call returns nothing.
 */
#include "core/market/market_visit.h"
#include "core/money.h"
#include "core/zub_keys.h"

namespace {
const Saved<std::string> cardType{"MarketVisitFiveStarCard"};
}

void MarketVisit::begin(float paid, const std::string& typeOfFiveStarCard) {
    undoIfCutOff();
    // Type before deposit: until the deposit is stored, no stake counts as standing.
    cardType = typeOfFiveStarCard;
    deposit = paid;
}

bool MarketVisit::hasCard() { return deposit > 0 && !cardType.get().empty(); }

void MarketVisit::end() { deposit = 0; }

/// Unbooked: a deposit that comes back is no earning.
void MarketVisit::undoIfCutOff() {
    float paid = deposit;
    if (paid <= 0) return;
    end();
    Money::addUnbooked(ZubKeys::GoldKey, paid);
    if (std::string type = cardType; !type.empty()) Money::addUnbooked(ZubKeys::Card5StarCarKey, 1, type);
}
