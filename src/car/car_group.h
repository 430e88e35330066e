#pragma once
#include "core/records.h"
#include "framework/popups/popup.h"

/// One of the two groups of a list of owned cars.
class GameSellCarListItemParent : public Component {
public:
    enum Kind { plain, fiveStars };

    BIND(Text, TitleTxt);
    BIND(Widget, Header);
    BIND(Node, tcarListParent);
    SETTING(std::vector<std::string>, BgColors);

    static int kindOf(const CarData& car);
    static Ref<GameSellCarListItemParent> Create(Node* tParent);
    void SetUIState(int seat);  ///< a `Kind`
};

/// Base of the popups that choose one of the owned cars, for a port of the yard or a stand of the showroom.
class CarChoicePopup : public ZubPopupBase {
public:
    static inline Event<> UpDateCarPortAc;  ///< closes whichever is open

    BIND(Scroll, ItemParent);

    void ProcessStart() override;
};

/// Stands in a group without cars, and leads to the market.
class EmptyCarGroup : public Component {
public:
    BIND(Text, TitleText);
    SETTING(std::vector<std::string>, TitleColors);
    SETTING(std::vector<std::string>, BgColors);

    void SetState(int state);  ///< the kind of its group
    void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);
};
