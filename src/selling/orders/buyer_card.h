#pragma once
#include "core/selling/buyer_orders.h"
#include "engine/engine.h"

/// A buyer and his wishes; or, while no order is open, the wait for the next.
class GameCarSellBuyerInfo : public Component {
public:
    BIND(Image, BuyerIcon);
    BIND(Text, TakeMoneytxt, CarDes, NextBuyerTimerTxt);
    BIND(Stars, OrderStars);
    BIND(Node, ParmParent, RewardParent);
    BIND_LIST(Node, OrderState);  ///< an order, the wait
    CarOrder SelfBuyer;

    static Ref<GameCarSellBuyerInfo> Create(Node* tParent, std::optional<CarOrder> sellCarBuyer);
    static std::string portraitOf(CarOrder order);
    void InitUI(CarOrder sellCarBuyer);
    void ClickBtn(std::string name);
    ACTIONS(ClickBtn);

    void onFrame() override;

private:
    void NoOrder();
};
