#pragma once
#include "core/store/save_wide.h"
#include "framework/popups/popup.h"
#include "selling/orders/bargain_dial.h"
#include "selling/orders/buyer_card.h"

/// Sells cars to buyers with wishes, or for scrap. It belongs to the workshop, and closing it leads there.
class GameCarSellSystemPopup : public ZubPopupBase, public BuyerOrders {
public:
    enum Tab { buyers, recycling };
    static inline ClassWide<int> TabIndex;  ///< it opens on the tab that was chosen last
    static inline SaveWide<std::optional<CarOrder>> SelfCarOrder;
    static inline Event<CarOrder> SelectCarOrderAc;
    static inline Event<CarPtr> OpenDealCarPriceAc;

    BIND(Choice, TabBtns);
    BIND(Node, Lists, NoCarCanSell, NothingToRecycle);
    BIND_LIST(Node, OrderSystem);  ///< all orders, the chosen one
    BIND_LIST(Node, ItemParents);  ///< cars for the chosen order, cars for scrap, buyers
    BIND(GameCarSellBuyerInfo, SelfCarOrderItem);
    BIND(BargainDial, CarPriceSystem);

    // No key starts these two.
    Routine RefuseBuyerPopup();
    Routine SuggestCarPopup();

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;
    void onFrame() override;

private:
    void SelectTab(int pIndex);
    void InitSellCustomerPage();
    void InitRecyclePage();
    void SelectOrder(CarOrder carOrder);
    void OpenDealCarPriceSystem(CarPtr carData);
    void leaveDial();
    void RefOrderList();

    Ref<GameCarSellBuyerInfo> NoOrderItem;
    float UpdateTimer = 0;  ///< seconds to the next look at the refill
    bool ClickRefuse = false, ClickSuggest = false;
};
