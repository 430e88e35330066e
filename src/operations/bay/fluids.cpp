#include "operations/bay/fluids.h"
#include "framework/sound/sound_manager.h"

COMPONENT(ComOpeBaseAddOil);
COMPONENT(ComOpeBaseAntiFreeze);
COMPONENT(ComOpeBaseGlassWater);

namespace {
constexpr float capLift = 0.2f, capMoveTime = 0.4f;
constexpr float roomForBottle = 0.07f;  // by which the camera steps aside
}

void CappedFluidTool::InitAssets() {
    PouringTool::InitAssets();
    OilCoverPos = Subject()->position;
    CapRing->OnTurned.add(this, [this](float) { playTwist(); });
}

void CappedFluidTool::ProcessPress(bool pPress, const Pointer& pData) {
    CapRing->ProcessPress(pPress);
    PouringTool::ProcessPress(pPress, pData);
}

Routine CappedFluidTool::TopUp() {
    CurStep = unscrewing;
    ProcessShowed();
    ShowHint("ui_hint_turn_left", "ui_hint_turn_left_how");
    co_await CapRing->Turn(Subject(), ScrewRing::Way::off);

    CurStep = capLeaving;
    HideHint();
    co_await takeCapOff();
    co_await shiftCamera(roomForBottle);
    co_await BringBottle();
    co_await PourUntilGood(pouring, 1);

    CurStep = capReturning;
    Sparkle();
    playSound("_Sounds/effect_pop");
    co_await TakeBottleAway();
    co_await shiftCamera(0);
    co_await bringCapBack();

    CurStep = screwingOn;
    ShowHint("ui_hint_turn_right", "ui_hint_turn_right_how");
    co_await CapRing->Turn(Subject(), ScrewRing::Way::on);
    Subject()->position = OilCoverPos;
    CurStep = capSeated;
    Sparkle();
}

Routine CappedFluidTool::takeCapOff() {
    playSound("_Sounds/effect_pop");
    co_await moveYTo(Subject(), OilCoverPos.y + capLift, capMoveTime, Ease::backOut);
    co_await moveXTo(Subject(), OilCoverPos.x + CapAside, capMoveTime, Ease::quadIn);
    Subject()->scale = vec3(0);  // a wide window would show it hanging in the air
}

Routine CappedFluidTool::bringCapBack() {
    Subject()->scale = vec3(1);
    co_await moveXTo(Subject(), OilCoverPos.x, capMoveTime, Ease::quadOut);
    co_await moveYTo(Subject(), OilCoverPos.y + CapRing->CoverY, capMoveTime, Ease::quadInOut);
}

Tween CappedFluidTool::shiftCamera(float toTheRight) {
    return moveInWorldTo(&MainCam->node(), toWorld(&CameraExTrans->node(), {toTheRight, 0, 0}), 0.2f, Ease::sineInOut);
}

void CappedFluidTool::playTwist() {
    if (!EffectAudio->isPlaying()) EffectAudio->play();
    twistEnd.cancel();
    twistEnd = tweenDelay(this, 0.15f).then([this] { EffectAudio->pause(); });
}

Routine ComOpeBaseAddOil::Work() {
    co_await TopUp();
    ReportFinished();
    ShowFinishedEffect();
}

Routine ComOpeBaseAntiFreeze::Work() {
    co_await TopUp();
    ShowFinishedEffect();
    ProcessFinished();
    ReportFinished();
}

Routine ComOpeBaseGlassWater::Work() {
    constexpr float lidTime = 0.4f;
    auto lid = Bay().GlassWaterCover;
    playSound("_Sounds/effect_pop");
    co_await turnTo(lid, {-85, 0, 0}, lidTime, Ease::backOut);
    co_await BringBottle();
    ProcessShowed();
    co_await PourUntilGood(pouring, 0);

    CurStep = closing;
    Sparkle();
    ShowFinishedEffect();
    co_await TakeBottleAway();
    co_await turnTo(lid, vec3(0), lidTime, Ease::cubicIn);
    playSound("_Sounds/click_001");
    ProcessFinished();
    ReportFinished();
}
