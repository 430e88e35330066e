#pragma once
#include "operations/bay/pouring_tool.h"
#include "operations/bay/screw_ring.h"

/// A fluid behind a screw cap: unscrew, pour, screw on.
class CappedFluidTool : public PouringTool {
public:
    enum Step { unscrewing, capLeaving, pouring, capReturning, screwingOn, capSeated };

    BIND(ScrewRing, CapRing);
    SETTING(float, CapAside, 1);  ///< how far the loose cap goes to the side

    void InitAssets() override;
    void ProcessPress(bool pPress, const Pointer& pData) override;
    void ProcessDrag(int pState, const Pointer& pData) override { CapRing->ProcessDrag(pState, pData); }

protected:
    Routine TopUp();  ///< the subject is the cap

private:
    Routine takeCapOff();
    Routine bringCapBack();
    Tween shiftCamera(float toTheRight);
    void playTwist();

    vec3 OilCoverPos{0};  ///< where the cap rests
    Tween twistEnd;
};

/// Engine oil.
class ComOpeBaseAddOil : public CappedFluidTool {
    Ref<Node> subject() const override { return bay().oilCover; }
    Routine work() override;
};

/// Coolant.
class ComOpeBaseAntiFreeze : public CappedFluidTool {
    Ref<Node> subject() const override { return bay().AntiFreezeCover; }
    Routine work() override;
};

/// Washer fluid. Its lid opens and shuts by itself.
class ComOpeBaseGlassWater : public PouringTool {
public:
    enum Step { pouring, closing };

private:
    Ref<Node> subject() const override { return bay().GlassWaterCover->child(0); }  ///< the lid, not its hinge
    Routine work() override;
};
