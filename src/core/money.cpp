/*
 * Changes the player's stored amounts and passes the news on. `add` books a change and then
 * reports it to analytics. `book` stores the balance first, then raises the earned or spent total,
 * and only then tells the listeners and `Popularity`, so that they find the new amount in place.
 */
#include "core/money.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "engine/data/saved.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr double mostStored = 2147483648;

void countGemSpending() {
    Saved<int> times{"SpendCount_Gem"};
    times += 1;
    Analytics::SendEventByDic("spend_diamond", {{"Count", std::to_string(times)}});
}
}

void Money::add(const std::string& currency, double change, const std::string& reason) {
    book(currency, change);
    report(currency, change, reason);
}

// With 99.6 in stock a price of 100 is covered, with 99.4 it is not.
bool Money::covers(const std::string& currency, double price) { return ZubKeys::GetCurrency(currency) + 0.5 >= price; }

void Money::report(const std::string& currency, double change, const std::string& reason) {
    // By the sign bit, so that a price of nothing is still a cost.
    if (!reason.empty())
        GameData::SendEventByCoins(currency, reason, std::abs(change), std::signbit(change) ? "Cost" : "Get");
}

void Money::addUnbooked(const std::string& currency, double change, const std::string& postfix) {
    ZubKeys::SetCurrency(currency, postfix, ZubKeys::GetCurrency(currency, postfix) + change);
}

void Money::book(const std::string& currency, double change) {
    double old = ZubKeys::GetCurrency(currency);
    // A cost of 100 with 99.6 in stock leaves 0 and not -0.4; the spent total still grows by the
    // full 100.
    ZubKeys::SetCurrency(currency, std::clamp(old + change, 0.0, mostStored));
    auto total = change > 0 ? ZubKeys::GetAllEarnCurrencyKey(currency) : ZubKeys::GetAllCostCurrencyKey(currency);
    addUnbooked(total, std::abs(change));
    ZubEvents::CurrencyValueChangedAc(currency);
    Popularity::UpdateCurPopularityLevelAc(currency, old);
    if (change < 0 && currency == ZubKeys::GemKey) countGemSpending();
}
