/*
 * Keeps the list of test purchases in a JSON file that is written anew on each change. open adds a
 * purchase as paid but not yet handed over, and close marks it as taken. Closed entries stay in
 * the list, because spentCents adds up open and closed ones alike.
 */
#include "services/store/test_account.h"
#include "engine/data/files.h"
#include <algorithm>

TestAccount TestAccount::read() {
    TestAccount account;
    std::string text;
    if (!savedFiles().has(fileName) || (savedFiles().read(fileName, text) && fromJson(text, account, fileName)))
        return account;
    // The file is there but did not read. An empty account is returned in place of the one that
    // parsing may have half filled.
    savedFiles().keepAside(fileName);
    return {};
}

int64_t TestAccount::spentCents() const {
    int64_t sum = 0;
    // A negative amount counts as 0, so it cannot give credit back: 300 and -500 make 300.
    for (const Purchase& purchase : purchases) sum += std::max(purchase.cents, 0);
    return sum;
}

std::vector<std::string> TestAccount::openPurchases() const {
    std::vector<std::string> products;
    for (const Purchase& purchase : purchases)
        if (purchase.isOpen) products.push_back(purchase.product);
    return products;
}

bool TestAccount::open(const std::string& product, int cents) {
    if (savedFiles().isBehind()) return false;
    purchases.push_back({product, cents, true});
    if (write()) return true;
    // Takes the entry back, so the list in memory agrees with the file that was not written.
    purchases.pop_back();
    return false;
}

void TestAccount::close(const std::string& product) {
    // Closes the first open entry of the product. If the same one was bought twice, it takes two
    // calls.
    auto purchase = std::ranges::find_if(purchases, [&](auto& each) { return each.isOpen && each.product == product; });
    if (purchase == purchases.end()) return;
    purchase->isOpen = false;
    write();
}

bool TestAccount::write() { return savedFiles().write(fileName, toJson(*this)); }
