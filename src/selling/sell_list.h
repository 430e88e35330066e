#pragma once
#include "car/car_cell.h"
#include "car/car_group.h"

/// A car of the sell list.
class GameSellCarListItem : public CarCell {
public:
    BIND(Text, PriceTxt, ExpTxt);
    BIND(Node, RefitState);
    BIND(Widget, SelectBtn);
    SETTING(std::vector<std::string>, BgSprites);  ///< looks: up to four stars, five stars
    SETTING(std::vector<std::string>, TextColors);

    static Ref<GameSellCarListItem> Create(CarPtr pCarType, Node* pParent);
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);

private:
    void Init(CarPtr car);
    Routine pick();
};

/// Chooses the car for the port last tapped.
class GameSellCarListPopup : public CarChoicePopup {
public:
    static inline Ref<GameSellCarListPopup> Instance;

    RefList<GameSellCarListItem> AllListItems;  ///< the plain cars first

    void ProcessAwake() override;
    void ProcessStart() override;
    void ClosePopup() override;

private:
    Routine listCars();
};

/// Asks before a car with five stars is sold. Closed in any other way than by "SellBtn", it keeps the car.
class GameSellCarListRefitTipsPopup : public ZubPopupBase {
public:
    BIND(Node, ItemParent);
    BIND(Text, Warning, PartsWarning);
    Event<bool> SellCarAc;
    CarPtr SelfCarType;
    vec2 Position{0};  ///< place of the car's entry in the list

    void SellCar(bool isSell);
    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void lieOverEntry();
};
