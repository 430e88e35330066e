#pragma once
#include "core/room_visit.h"
#include "framework/popups/popup.h"
#include "rewards/car_showcase.h"

/// All about one owned car, with the ways to the workshop and a view for photos. No key of the game opens it.
class GameShowCarMsgPopup : public ZubPopupBase {
public:
    CarPtr SelfCar;  ///< set by the opener

    BIND(CarShowcase, Showcase);
    BIND(Node, RepairBtn, RemouldBtn, CarMsgUIParent, BackShow, ItemParent);
    BIND_LIST(Node, CarStates);  ///< for `showCarStates`
    BIND(Text, NameText, destxt, yearstxt, kmtxt, TotalFunctionText, TotalPropertyText);
    BIND(Image, LevelIcon);
    SETTING(float, photoScale, 1);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void showStates();
    void showWearAndScores();
    void leave();
    void SetCarState(const RoomVisit& work);
    Routine showFullScreen(bool full);
};
