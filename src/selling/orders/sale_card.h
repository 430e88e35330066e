#pragma once
#include "core/selling/buyer_orders.h"
#include "core/selling/quick_sales.h"
#include "engine/engine.h"

enum class SellCarState { Recyle, Customer };

/// One of the player's cars: held against the chosen order, or priced for scrap.
class GameSellCarItem : public Component {
public:
    BIND(Text, CarName, CarScoreTxt, CarProperty, CarYear, CarKm, PriceTxt);
    BIND(Image, CarIcon, CarLevel);
    BIND_OPTIONAL(Node, ParmParent);    ///< for a customer
    BIND_OPTIONAL(Node, RewardParent);  ///< for scrap
    CarPtr SelfCar;
    int CarScore = 0, CarSellPrice = 0;
    SaleExtras extras;
    bool IsRecycle = false;  ///< the question is open, or the car is gone

    static Ref<GameSellCarItem> Create(Node* tParent, CarPtr cardata, SellCarState sellCar);
    void InitUI(CarPtr cardata, SellCarState sellCar);
    void ClickBtn(std::string name);
    ACTIONS(ClickBtn);

private:
    void showTerms(CarOrder order);
    std::string ownValue(CarTERMSTyp kind, bool met) const;
    Routine RecycyleCar();
    Routine leaveList();
};
