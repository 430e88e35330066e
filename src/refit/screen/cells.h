#pragma once
#include "core/cars/part_data.h"
#include "core/events.h"
#include "framework/buttons/button.h"

std::string categoryIcon(PartType group, const std::string& size = "_s");
std::string categoryName(PartType group);  ///< a key of the texts
void showChosenCategory(Widget* ground, Image* icon, bool chosen);

/// A group of parts in the refit screen's strip.
class GameRefitUiCategory : public ZubCommButtonView {
public:
    int SelfGroup = 0;
    PartType SelfType = PartType::None;
    bool IsSelect = false;
    BIND(Widget, ImageBg);
    BIND(Image, ImageIcon);
    BIND(Text, TextName);

    static Ref<GameRefitUiCategory> Create(int pGroup, Node* pParent);
    void OnBtnClickEvent() override;

private:
    void Init(int pGroup);
    void OnSelectCateEvent(int pGroup);
};

/// A part to try on, or the clean cell that brings back the factory's.
class GameRefitUiItem : public Component {
public:
    PartPtr SelfData;
    bool IsSelect = false;
    BIND(Widget, ImageBg);

    static Ref<GameRefitUiItem> Create(PartPtr pData, Node* pParent);
    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);
    void OnItemRefreshEvent();

private:
    BIND(Node, NormalUiRoot, CleanUiRoot, SelectUi, ShownUi, CostUiRoot, PriceRow, BtnBuy);
    BIND(Image, ImageIcon, CostPriceImage);
    BIND(Text, TextAmount, CostPriceText);

    void Init(PartPtr pData);
    void UpdateAmount();
    void SetSelectState();
    void ProcessClick();
    void offerForVideo();
};

/// A row of the bill: a part that is on the car but not paid.
class GameRefitPreviewItem : public Component {
public:
    PartPtr SelfPart;

    void UpdateUis(PartPtr pData);
    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);

private:
    BIND(Image, IconImage, PriceImage);
    BIND(Text, PriceText);
    BIND(Node, PartKeys, BtnGet);
};
