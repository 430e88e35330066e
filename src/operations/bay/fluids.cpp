/*
 * Refills the fluids under the bonnet with the pouring game of `PouringTool`. Oil and antifreeze
 * share `TopUp`, which unscrews a cap, moves it and the camera out of the way, pours, and then
 * undoes each step in reverse. The glass water has a hinged lid, so its `work` only tips that open
 * and shut around the pouring.
 */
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
    // The seat of the closed cap, from which the later moves are measured. It must be read before
    // the cap is turned.
    OilCoverPos = subject()->position;
    CapRing->onTurned.add(this, [this](float) { playTwist(); });
}

void CappedFluidTool::ProcessPress(bool pPress, const Pointer& pData) {
    CapRing->ProcessPress(pPress, pData);
    PouringTool::ProcessPress(pPress, pData);
}

Routine CappedFluidTool::TopUp() {
    CurStep = unscrewing;
    ProcessShowed();
    showHint("ui_hint_turn_left", "ui_hint_turn_left_how");
    co_await CapRing->turn(subject(), ScrewRing::Way::off);

    CurStep = capLeaving;
    hideHint();
    co_await takeCapOff();
    co_await shiftCamera(roomForBottle);
    co_await bringBottle();
    co_await pourUntilGood(pouring, 1);

    CurStep = capReturning;
    sparkle();
    playSound("_Sounds/effect_pop");
    co_await takeBottleAway();
    co_await shiftCamera(0);
    co_await bringCapBack();

    CurStep = screwingOn;
    showHint("ui_hint_turn_right", "ui_hint_turn_right_how");
    co_await CapRing->turn(subject(), ScrewRing::Way::on);
    // Puts the cap exactly on its seat, whatever height the turning has left it at.
    subject()->position = OilCoverPos;
    CurStep = capSeated;
    sparkle();
}

Routine CappedFluidTool::takeCapOff() {
    playSound("_Sounds/effect_pop");
    co_await moveYTo(subject(), OilCoverPos.y + capLift, capMoveTime, Ease::backOut);
    co_await moveXTo(subject(), OilCoverPos.x + CapAside, capMoveTime, Ease::quadIn);
    subject()->scale = vec3(0);  // a wide window would show it hanging in the air
}

Routine CappedFluidTool::bringCapBack() {
    subject()->scale = vec3(1);
    co_await moveXTo(subject(), OilCoverPos.x, capMoveTime, Ease::quadOut);
    // Stops `CoverY` above the seat, which leaves that height for the player to screw down.
    co_await moveYTo(subject(), OilCoverPos.y + CapRing->CoverY, capMoveTime, Ease::quadInOut);
}

Tween CappedFluidTool::shiftCamera(float toTheRight) {
    // Measured from the close view and not from where the camera is now, so 0 brings it back
    // exactly and repeated shifts do not add up.
    return moveInWorldTo(&MainCam->node(), toWorld(&CameraExTrans->node(), {toTheRight, 0, 0}), 0.2f, Ease::sineInOut);
}

void CappedFluidTool::playTwist() {
    if (!EffectAudio->isPlaying()) EffectAudio->play();
    // Each turn puts the pause off again. With turns at 0 and 0.1 seconds, the sound stops at
    // 0.25, so it lasts as long as the cap keeps moving.
    twistEnd.cancel();
    twistEnd = tweenDelay(this, 0.15f).then([this] { EffectAudio->pause(); });
}

Routine ComOpeBaseAddOil::work() {
    co_await TopUp();
    reportFinished();
    ShowFinishedEffect();
}

Routine ComOpeBaseAntiFreeze::work() {
    co_await TopUp();
    ShowFinishedEffect();
    ProcessFinished();
    reportFinished();
}

Routine ComOpeBaseGlassWater::work() {
    constexpr float lidTime = 0.4f;
    auto lid = bay().GlassWaterCover;
    playSound("_Sounds/effect_pop");
    // The lid turns by 85 degrees and stays in place, so there is no cap to carry away and the
    // camera need not step aside.
    co_await turnTo(lid, {-85, 0, 0}, lidTime, Ease::backOut);
    co_await bringBottle();
    ProcessShowed();
    co_await pourUntilGood(pouring, 0);

    CurStep = closing;
    sparkle();
    ShowFinishedEffect();
    co_await takeBottleAway();
    co_await turnTo(lid, vec3(0), lidTime, Ease::cubicIn);
    playSound("_Sounds/click_001");
    ProcessFinished();
    reportFinished();
}
