#pragma once
#include "core/tables/shop_tables.h"
#include "engine/engine.h"
#include <optional>

/// What a store tells of a product, in the player's language and currency.
struct StoreProduct {
    std::string title, description, priceText;
    std::string currency;  ///< ISO code
    int cents = 0;         ///< hundredths of that currency
};

enum class PaymentEnd { paid, cancelled, declined, failed };

/// A store that takes payments. One stands below the service object. It never answers inside a call.
class StoreBackEnd : public Component {
public:
    Event<> becameReady;
    Event<const std::string&, const std::string&> failedToStart;  ///< error, message
    Event<const std::string&, PaymentEnd> paymentEnded;           ///< product; once for each `pay`

    virtual std::vector<StoreConfigData> catalogue() = 0;  ///< known at once
    virtual void start() = 0;
    virtual std::optional<StoreProduct> product(const std::string& id) const = 0;
    virtual bool chargesMoney() const = 0;
    virtual void pay(const std::string& id) = 0;

    /// A purchase is open from before its result goes out until the game has taken the goods.
    virtual std::vector<std::string> openPurchases() const = 0;
    virtual void closePurchase(const std::string& id) = 0;
};
