#pragma once
#include "framework/popups/popup.h"
#include "rewards/car_showcase.h"

/// One car of the barn on a turntable, with its worth and the ways to the workshop.
class GameCarBarnShowCarPopup : public ZubPopupBase {
public:
    CarPtr SelfCarData;  ///< set by the opener

    BIND(CarShowcase, Showcase);
    BIND(Text, CarNameText, TagText, KingDesText);
    BIND(Image, LevelIcon);
    BIND(Stars, StarImages);
    BIND(Node, CarKingUI, CarMsgUI, ScrollNumberRoot, GotoRefitBtn);
    SETTING(Colour, UnusedDigitTint);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;

private:
    void InitUI();
    void rollPrice(int price);
};
