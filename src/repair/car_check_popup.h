#pragma once
#include "core/cars/car_data.h"
#include "framework/popups/popup.h"

/// A beam sweeps over a car, and a mark pops up behind it for each repair of the body. Then it closes by itself.
class GameCarCheckPopup : public ZubPopupBase {
public:
    CarPtr SelfCar;

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void onFrame() override;

private:
    static float drawIn(vec2 range);
    Routine animateTitle();
    Routine ProcessCheckPoints();
    bool justPassed(const Node* mark) const;

    BIND(Node, PointParent, ScanTrans);  ///< holds the places for marks; the beam
    BIND(Image, CarImage);
    BIND(Text, TextTitle);
    SETTING(vec2, PointTimeVec, vec2(0.2f, 0.4f));  ///< seconds between two marks
    SETTING(vec2, PointPosVec, vec2(-40, 40));      ///< of a mark from its place
    SETTING(vec2, ScanVec, vec2(-300, 300));        ///< where the beam turns
    SETTING(float, ScanMoveSpeed, 10);              ///< units a second; negative on its way back
    SETTING(float, TitleChangeRate, 0.2f);
    RefList<Node> AllPointUis;  ///< still hidden
};
