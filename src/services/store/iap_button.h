#pragma once
#include "core/tables/shop_tables.h"
#include "framework/buttons/button.h"

/// The key that buys one product for money (`<Store.Key>`). It is grey while the store does not sell it.
class ZubIapButtonView : public ZubCommButtonView {
public:
    static inline const Saved<int> ClickAmount{"ZubIapBtnClickAmount"};

    Event<> PurchasedEvent;
    SETTING(std::string, StoreId);
    BIND_OPTIONAL(Text, priceText, nameText);
    BIND_LIST(Node, LockUis);    ///< shown for what can be bought
    BIND_LIST(Node, UnlockUis);  ///< shown for a one-time product

    void InitButonStatus();

    void onFirstFrame() override;
    void OnBtnClickEvent() override;
    void ProcessDestroy() override { stopWaiting(); }

private:
    bool isOneTime() const;
    void stopWaiting();
    void OnPurchaseResultEvent(bool pReal, const StoreConfigData& pData, bool pSuccess);

    Ref<Node> LoadingPop;
};
