#pragma once
#include "car/car_cell.h"
#include "car/car_group.h"

/// A car of the picker, with what it would earn, or why it may not pose.
class GameRefitCarListItem : public CarCell {
public:
    BIND(Text, EarningText);
    BIND(Node, StarImages, TooPlain);
    BIND(Widget, SelectBtn, GetBtnImge);
    SETTING(std::vector<std::string>, BgSprites);  ///< looks: up to four stars, five stars
    SETTING(std::vector<std::string>, TextColors);
    SETTING(std::vector<std::string>, StarColors);  ///< lit, unlit

    static Ref<GameRefitCarListItem> Create(CarPtr pCarType, Node* pParent);
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);

private:
    void Init(CarPtr car);
    const char* objection() const;  ///< a key of the texts; null when the car may pose
};

/// Chooses the car for the stand in view.
class GameRefitCarListPopup : public CarChoicePopup {
public:
    RefList<GameRefitCarListItem> AllItemList;  ///< those with five stars first

    void ProcessStart() override;

private:
    Routine listCars();
    static std::vector<CarPtr> carsOf(int kind);
};
