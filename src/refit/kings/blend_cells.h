#pragma once
#include "car/car_cell.h"

/// The place for one of the cars that go into a king car.
class CarFixSpaceItem : public Component {
public:
    BIND(Text, NameText);
    BIND(Image, CarIcon, ModelIcon);
    BIND(Stars, StarImages);
    BIND(Node, AddBtn, RemoverBtn);
    int SelfIndex = 0;
    std::string SelfCarType;

    static Ref<CarFixSpaceItem> Create(Node* tParent, const std::string& CarType);
    void SetCarMsg(const CarPtr& car);  ///< null empties it
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);
};

/// A car that could take such a place.
class GameBlendCarListItem : public CarCell {
public:
    BIND(Node, RefitState);  ///< it stands in the showroom

    static Ref<GameBlendCarListItem> Create(CarPtr pCarType, Node* pParent);
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);
};

/// Stands for a car that the player lacks, and leads to the market's card of it.
class GameCarKingBlendNoneItem : public Component {
public:
    BIND(Text, TitleText);
    BIND(Image, ModelIcon);
    std::string SelfCarType;

    static Ref<GameCarKingBlendNoneItem> Create(Node* pParent, const std::string& CarType);
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);
};
