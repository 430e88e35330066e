#pragma once
#include "framework/start/service.h"
#include "services/store/store_back_end.h"

/// The front of the store: its products, and one payment at a time. Every end of a payment raises
/// `ZubEvents::purchaseResultEvent` and then `refreshStoreItemEvent`.
class ZubStoreController : public ZubBasicService {
public:
    static inline Ref<ZubStoreController> Instance;

    static bool isReady() { return Instance && Instance->m_Inited; }
    static std::optional<StoreProduct> GetProduct(const std::string& pStoreId);  ///< none while it is not ready

    // Without the product, these give its id, "not ready" or 0.
    static std::string GetTitle(const std::string& pStoreId);
    static std::string GetDescription(const std::string& pStoreId);
    static std::string GetLocalizedPrice(const std::string& pStoreId);
    static std::string GetISOCurrencySymbol(const std::string& pStoreId);
    static double GetLocalizedPriceDecimal(const std::string& pStoreId);
    static double GetPriceInLocalCurrency(const std::string& pStoreId) { return GetLocalizedPriceDecimal(pStoreId); }
    static void ClearTransactions() {}

    static bool sells(const std::string& id) { return isReady() && Instance->backEnd->product(id); }
    static bool canPay(const std::string& id);  ///< it is sold, and no other payment runs
    static void pay(const std::string& id);     ///< nothing unless `canPay`

    void InitService() override;

private:
    void LoadProducts();
    void OnInitialized();
    void OnInitializeFailed(const std::string& error, const std::string& message);
    Routine deliverOpenPurchases();
    void endPayment(const std::string& id, PaymentEnd end);

    Ref<StoreBackEnd> backEnd;
    bool m_Inited = false;
    bool paying = false;
};
