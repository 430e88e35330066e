#pragma once
#include "repair/tool.h"

/// Changes one wheel: each press of the finger drills one nail out, and then drives one into the new wheel.
class ComOpeBaseChangeWheel : public ComOpeBase {
public:
    enum Step { toNextOldNail = -1, drillingOut, toNextNewNail, drivingIn };

    BIND(Node, Socket, Sparks);
    SETTING(float, NailDis, 0.1f);  ///< metres that an old nail travels
    SETTING(float, InDis, 0.08f);   ///< ... and a new one
    SETTING(float, WorkSpeed, 2);   ///< nails a second

    RefList<Node> NailModels;
    int CurNailIndex = 0;
    float CurPercent = 0;  ///< how far the nail stands out: 0 to 1

    bool canWorkOn(const GameCarHandler& car) const override;
    void InitAssets() override;
    void ShowTool() override { changeWheel(); }
    void ProcessPress(bool pPress, const Pointer&) override;
    void ProcessDestroy() override;

private:
    Routine changeWheel();
    Routine drillOut();
    Routine swapWheel();
    Routine driveIn();
    Routine turnNail(Step step);
    Tween rollWheel(float toZ, Ease ease);

    void FindNails(bool inSeats);
    Ref<Node> nail() const { return NailModels[CurNailIndex]; }
    vec3 drillPlace(float standOff) const;
    Tween moveDrillToNail();
    Tween withdrawDrill();
    void setDrilling(bool drilling);
    void DropNail(Node* nail);
    void removeDroppedNails();
    void placeHandTip() override { HandTipAnim->restAt({0, -400}); }

    Ref<Node> WheelRoot;
    Ref<Camera> CameraExTrans;
    RefList<Node> droppedNails;
    bool EnablePress = false;  ///< the finger is down, and has not done a nail yet
    bool m_Played = false;     ///< the drill runs
};
