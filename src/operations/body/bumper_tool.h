#pragma once
#include "operations/body/bumper_timing.h"
#include "operations/plane_drag.h"
#include "repair/tool.h"

/// The crushed bumper is knocked off, and the player pushes a new one into its seat.
class ComOpeBaseChangeBumper : public ComOpeBase {
public:
    enum Step { busy = -1, knocking, oldOneLeaves, dragging, seated };

    SETTING(bool, UseNewLogic, true);  ///< the player guides the hammer; false: the timing game
    SETTING(float, MovePosToZ, 0.5f);  ///< metres by which the old bumper comes out
    SETTING(float, WaitingGap, 1);     ///< ... and between the new one and its seat
    SETTING(float, FallFinishDis, 0.1f);
    SETTING(Curve, RotateCurve);  ///< the shake after a hit of the timing game
    SETTING(float, MaxPosY, 0.02f);
    SETTING(float, MaxRotateZ, 2);
    BIND(Node, HammerRoot);  ///< at the end of a swing its head is at `MoveRoot`
    BIND(Camera, BumperView);
    BIND(Widget, AimMark, TipAreaCanvas);  ///< where the hammer will land; the empty seat
    BIND(BumperTimingGame, MiniGameCanvas);

    Ref<Node> Bumper;
    vec3 RecLocalPos{0};   ///< its seat
    float CurDropDis = 0;  ///< metres; in single precision five blows stay just short of `FallFinishDis`
    vec3 seatInWorld() const { return toWorld(Bumper->parent(), RecLocalPos); }
    vec3 faceOfBumper() const;  ///< the middle of what is seen of it, in the world

    bool canWorkOn(const GameCarHandler& car) const override { return car.PaintHandlerBumper; }
    void InitAssets() override;
    void ShowTool() override { changeBumper(); }
    void ProcessPress(bool pPress, const Pointer& pData) override;
    void ProcessDrag(int pState, const Pointer& pData) override;
    void ProcessDestroy() override;

private:
    Routine changeBumper();
    Tween showBumperView();
    void placeHandTip() override;
    std::optional<CarHit> bumperNear(vec2 screenPosition) const;

    Routine hammerOff();
    void guideHammer(vec2 finger);
    void releaseHammer();
    void followFinger();
    Routine swing(CarHit target);
    void loosen(const CarHit& blow);
    void showBlow(const CarHit& blow);
    Routine timeBlows();
    Routine swingInTime(bool hit);

    Routine exchange();
    void grabBumper(vec2 finger);
    void dragBumper(vec2 finger);
    void releaseBumper();
    Routine seat();

    std::optional<vec2> hammerFinger;
    bool swinging = false;  ///< the hammer stays on its mark meanwhile
    Tween returning;
    float CurRotateZ = 0;
    PlaneDrag drag;  ///< of the new bumper
};
