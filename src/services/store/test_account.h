#pragma once
#include "engine/data/json.h"

/// What the player has bought in the test store. Its file lies beside the save and does not go to the cloud.
class TestAccount {
public:
    static constexpr const char* fileName = "TestStoreAccount.json";

    static TestAccount read();  ///< a file that does not read is kept aside

    int64_t spentCents() const;
    std::vector<std::string> openPurchases() const;

    bool open(const std::string& product, int cents);  ///< false, and nothing is bought, when it cannot be written
    void close(const std::string& product);

    struct Purchase {
        std::string product;
        int cents = 0;
        bool isOpen = false;  ///< paid, but the game has not taken the goods yet
        MEMBERS(product, cents, isOpen);
    };
    std::vector<Purchase> purchases;
    MEMBERS(purchases);

private:
    bool write();
};
