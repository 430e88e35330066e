#pragma once
#include "core/records.h"
#include "framework/popups/popup.h"

/// A car of the sell list.
class GameSellCarListItem : public Component {
public:
    BIND(Image, IconImage, LevelIcon);
    BIND(Text, NameText, PriceTxt, ExpTxt);
    BIND(Stars, StarImages);
    BIND(Node, CarKingIcon, RefitState);
    BIND(Widget, SelectBtn);
    SETTING(std::vector<std::string>, BgSprites);  ///< looks: up to four stars, five stars
    SETTING(std::vector<std::string>, TextColors);
    CarPtr SelfCarType;

    static Ref<GameSellCarListItem> Create(CarPtr pCarType, Node* pParent);
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);

private:
    void Init(CarPtr car);
    Routine pick();
};

/// One of the list's two groups: 0 plain cars, 1 those with five stars.
class GameSellCarListItemParent : public Component {
public:
    BIND(Text, TitleTxt);
    BIND(Widget, Header);
    BIND(Node, tcarListParent);
    SETTING(std::vector<std::string>, BgColors);

    static Ref<GameSellCarListItemParent> Create(Node* tParent);
    void SetUIState(int seat);
};

/// Stands in a group without cars, and leads to the market.
class GameSellCarListNoneItem : public Component {
public:
    BIND(Text, TitleText);
    SETTING(std::vector<std::string>, TitleColors);
    SETTING(std::vector<std::string>, BgColors);

    static Ref<GameSellCarListNoneItem> Create(Node* pParent);
    void SetState(int state);
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);
};

/// Chooses the car for the port last tapped.
class GameSellCarListPopup : public ZubPopupBase {
public:
    static inline Ref<GameSellCarListPopup> Instance;
    static inline Event<> UpDateCarPortAc;  ///< closes the list

    BIND(Scroll, ItemParent);
    RefList<GameSellCarListItem> AllListItems;  ///< the plain cars first

    void ProcessAwake() override;
    void ProcessStart() override;
    void ClosePopup() override;

private:
    void addGroup(int seat);
};

/// Asks before a car with five stars is sold. Closed in any other way than by "SellBtn", it keeps the car.
class GameSellCarListRefitTipsPopup : public ZubPopupBase {
public:
    BIND(Node, ItemParent);
    Event<bool> SellCarAc;
    CarPtr SelfCarType;
    vec2 Position{0};  ///< place of the car's entry in the list

    void SellCar(bool isSell);
    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void lieOverEntry();
};
