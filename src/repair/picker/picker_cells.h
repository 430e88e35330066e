#pragma once
#include "core/cars/car_data.h"
#include "framework/buttons/button.h"

/// Shows those marks that hold for the car. Their order: chosen, to repair, clean, rented out, in care.
void showCarStates(const RefList<Node>& marks, const CarData& car);

/// A car of the picker.
class GameAllCarsItem : public ZubCommButtonView {
public:
    CarPtr SelfCar;

    static Ref<GameAllCarsItem> Create(CarPtr pCar, Node* pParent);
    std::string LevelType() const;  ///< the one letter of its class
    bool isCurrent() const;
    void showIcon();
    void SetLayoutType(bool compact);

    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);
    // In a strip, a pull on a car is a pull on the sheet.
    void onDrag(const Pointer& pointer) override;
    void onDragEnd(const Pointer& pointer) override;

private:
    void Init();
    void showSelection();
    int score() const;

    BIND_LIST(Node, CarStates);  ///< for `showCarStates`
    BIND(Widget, ImageBg);
    BIND(Image, IconImage, LevelIcon, LevelIconBG);
    BIND(Text, NameText, ScoreText);
    BIND(Node, ScoreRow);
};

/// The cars to repair, or those to refit, below a title that folds them away.
class GameAllCarsGroup : public Component {
public:
    RefList<GameAllCarsItem> AllCarItems;

    static Ref<GameAllCarsGroup> Create(const std::string& pTag, const std::vector<CarPtr>& pAllCars, Node* pParent);
    void setCompact(bool compact);  ///< for a strip: no title, and only the first row is in sight
    void OnClickBtn(std::string pName);
    ACTIONS(OnClickBtn);

private:
    BIND(Node, TitleUiRoot, FoldArrow);
    BIND(Widget, ItemParent);
    BIND(Text, GroupNameText);
    BIND(Icon, StateIcon);
};
