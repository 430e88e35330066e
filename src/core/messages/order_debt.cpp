/*
 * Keeps the amounts owed as JSON under a single saved key and books them when they are settled.
 */
#include "core/messages/order_debt.h"
#include "core/money.h"
#include "engine/data/json.h"
#include "engine/data/saved.h"

namespace {
const Saved<std::string> noted{"OrderDebt", "{}"};
}

OrderDebt::Amounts OrderDebt::owed() {
    Amounts owed;
    fromJson(noted.get(), owed, "the saved key OrderDebt");
    return owed;
}

void OrderDebt::Note(const Amounts& owed) {
    if (std::string text = toJson(owed); text != noted.get()) noted = text;
}

bool OrderDebt::settle() {
    Amounts due = owed();
    // Cleared before the booking, so that another call finds nothing left to book.
    Note({});
    for (auto& [currency, amount] : due) Money::book(currency, amount);
    return !due.empty();
}
