#pragma once
#include "core/rewards/rewards.h"
#include "core/tables/shop_tables.h"
#include "framework/start/service.h"

/// Turns a pack that was paid for, in whatever way, into its contents, and raises `ZubEvents::ShowRewardEvent`.
/// On the service object it stands before the store, so that it is the first to hear of a payment.
class GameStorePurchasing : public ZubBasicService {
public:
    static inline const Saved<int> GamePayAmount{"GamePayAmount"};  ///< results of payments with real money
    static inline ClassWide<int> grantedAmount;                     ///< by the latest pack of a currency

    static Saved<int> timesPaid(const std::string& pack);  ///< completed payments, those of the test store too
    static int amountOf(const GameStoreGLD& pack);         ///< of its currency, without the first payment's bonus
    static int cashInBox(int draws);
    static bool canGrant(const GameStoreGLD& pack);  ///< not a pack whose gift is missing: ask before taking a price

    static void GetStoreReward(const std::string& pStoreId, bool firstPayment = false);
    static void UnlockKingCar(const std::string& pCarId, int pTrumpId);  ///< unless it is obtained already

    void InitService() override { Initialize(); }

private:
    void Initialize();
    void OnPurchaseResultEvent(bool pIsRealPurchase, const StoreConfigData& pStoreConfigData, bool pComplated);
    Routine thank();
};
