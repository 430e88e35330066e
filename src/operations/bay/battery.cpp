/*
 * Charges a battery in two stages: both clips are dragged onto their terminals, then a key is held
 * until the bar is full. `work` leads through the stages and waits for state that the input
 * handlers change. `ProcessDrag` makes a clip bite near its terminal, and `nextClip` returns null
 * once both are attached. The key events only set flags, which `charge` reads in each frame and
 * passes to `setCurrent`, where sound, particles and hand tip are switched.
 */
#include "operations/bay/battery.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/operation_control.h"

COMPONENT(ChargerClip);
COMPONENT(ComOpeBaseAddElectricity);

namespace {
constexpr float biteReach = 50;  // canvas units
constexpr float jawsOpen = 18, flightTime = 0.4f;
}

Tween ChargerClip::flyIn() {
    // Remembers the place that the template gave the clip and puts it at `HidePos` in the same
    // step. `flyBack` relies on `ShowPos`, so this must have run first.
    ShowPos = std::exchange(node().position, HidePos);
    setJaws(jawsOpen, flightTime);
    return moveTo(&node(), ShowPos, flightTime, Ease::quadOut);
}

void ChargerClip::flyBack() { moveTo(&node(), ShowPos, 0.1f, Ease::quadOut); }

void ChargerClip::bite() {
    constexpr float snapTime = 0.08f;
    // Set before the movement ends, so `nextClip` passes over this clip at once.
    attached = true;
    clipTip->node().hide();
    fadeTo(Halo, 0, snapTime);
    setJaws(0, 0.15f);
    turnTo(&node(), BiteEulr, snapTime);
    moveInWorldTo(&node(), worldPosition(Terminal), snapTime, Ease::quadIn).then([this] {
        playParticles(HitParticle);
        playSound("_Sounds/click_001");
    });
}

Tween ChargerClip::flyOut() {
    setJaws(jawsOpen, 0.1f);
    return moveTo(&node(), HidePos, flightTime, Ease::cubicIn);
}

// The jaws turn in opposite directions: 18 degrees put 36 between them, and 0 closes them.
void ChargerClip::setJaws(float degreesOpen, float seconds) {
    turnTo(Jaw_1, {0, degreesOpen, 0}, seconds);
    turnTo(Jaw_2, {0, -degreesOpen, 0}, seconds);
}

void ComOpeBaseAddElectricity::InitAssets() {
    BayTool::InitAssets();
    bay().showCharge(0);
    ClipTrans_1->Terminal = bay().ElectricClip_1;
    ClipTrans_2->Terminal = bay().ElectricClip_2;
    ClipTrans_1->clipTip = ClipTip_1;
    ClipTrans_2->clipTip = ClipTip_2;
    ZubEvents::uiButtonPressEvent.add(this, &ComOpeBaseAddElectricity::OnBthPressEvent);
}

Routine ComOpeBaseAddElectricity::blink() {
    // Never ends by itself. It runs from the opening of the bay until `setCurrent` stops it at the
    // first flow of current.
    for (bool lit = true;; lit = !lit) {
        bay().ElectricProgress->node().show(lit);
        co_await seconds(0.3);
    }
}

Routine ComOpeBaseAddElectricity::work() {
    co_await bringClips();
    CurStep = attaching;
    ProcessShowed();
    showHint("ui_hint_clip", "ui_hint_clip_how");
    ShowHandTip(true);
    co_await until([this] { return !nextClip(); });

    CurStep = attached;
    hideHint();
    // Gives the last clip time to finish its bite, as its snap takes 0.08 seconds and its jaws
    // 0.15.
    co_await seconds(0.2);
    CurStep = charging;
    AddElectricBtn->node().show();
    ShowHandTip(true, 1);
    co_await charge();

    CurStep = charged;
    ShowFinishedEffect();
    HideTool();
    playParticles(bay().EngineRoot->findNode("spark_03"));
    reportFinished();
}

Routine ComOpeBaseAddElectricity::bringClips() {
    MoveRoot->show();
    // Not awaited, so both clips fly in together. Their flights take equally long, and waiting for
    // one is enough.
    ClipTrans_2->flyIn();
    co_await ClipTrans_1->flyIn();
    for (auto& clip : clips()) {
        clip->clipTip->follows = [this, clip] { return placeOf(worldPosition(clip->Terminal)); };
        clip->clipTip->node().show();
    }
}

Ref<ChargerClip> ComOpeBaseAddElectricity::nextClip() const {
    for (auto& clip : clips())
        if (!clip->attached) return clip;
    return nullptr;
}

void ComOpeBaseAddElectricity::ProcessDrag(int pState, const Pointer& pData) {
    if (CurStep != attaching) return;
    if (pState == GameOperationControl::dragBegins) takeClip(pData.start);
    if (drag.part()) {
        drag.follow(pData.position);
        if (drag.passed(MainCam->toScreen(worldPosition(CurDragClip->Terminal)), biteReach)) {
            // The drag must let go before the bite moves the clip. Emptying `CurDragClip` as well
            // keeps the next gesture from taking hold of an attached clip.
            drag.drop();
            std::exchange(CurDragClip, nullptr)->bite();
        }
    }
    if (pState != GameOperationControl::dragEnds) return;
    if (drag.part()) CurDragClip->flyBack();
    drag.drop();
    ShowHandTip(true, HandWaitTime);
}

void ComOpeBaseAddElectricity::takeClip(vec2 finger) {
    // A clip that was let go too early is still in `CurDragClip`, so a drag that begins on neither
    // grip moves it again. Touching the grip of the other free clip switches to that one. If the
    // finger touches both, the second wins.
    for (auto& clip : clips())
        if (!clip->attached && PlaneDrag::touches(*MainCam, finger, clip->Grip)) CurDragClip = clip;
    if (!CurDragClip) return;
    drag.take(MainCam, &CurDragClip->node(), finger, OffsetScreenY);
    ShowHandTip(false);
}

void ComOpeBaseAddElectricity::OnBthPressEvent(const std::string& pName, bool pPress) {
    if (pName == "ElectricLeftBtn") LeftBtnPress = pPress;
    if (pName == "ElectricRightBtn") RightBtnPress = pPress;
}

Routine ComOpeBaseAddElectricity::charge() {
    while (CurPercent < 1) {
        co_await nextFrame();
        setCurrent(LeftBtnPress || RightBtnPress);
        if (!currentFlows) continue;
        // Adds the share of `ChargeTime` that the frame took: at 2 seconds, a frame of 0.02 brings
        // 0.01. Letting go pauses the charge without losing any, and the cap makes it end at
        // exactly 1.
        CurPercent = std::min(CurPercent + float(world().clocks.frame) / ChargeTime, 1.0f);
        bay().showCharge(CurPercent);
        ChargeBar->SetProgress(CurPercent);
        // The pitch rises with the charge, from 0.85 when empty over 1.125 at half to 1.4 when
        // full.
        SelfAudio->pitch = glm::mix(0.85f, 1.4f, CurPercent);
    }
    // Ends the sound and the particles even if a key is still held.
    setCurrent(false);
}

void ComOpeBaseAddElectricity::setCurrent(bool flows) {
    // `charge` calls this in every frame, so only a change may go further. The first calls without
    // a key change nothing, and the display goes on blinking.
    if (std::exchange(currentFlows, flows) == flows) return;
    blinking.stop();
    // The blinking may have been stopped in its dark phase.
    bay().ElectricProgress->node().show();
    ShowHandTip(!flows, HandWaitTime);
    flows ? SelfAudio->play() : SelfAudio->stop();
    for (auto& clip : clips()) flows ? playParticles(clip->LoopParticle) : stopParticles(clip->LoopParticle);
}

void ComOpeBaseAddElectricity::HideTool() {
    fadeTo(AddElectricBtn, 0, 0.2f).delay(0.2f).then([this] { AddElectricBtn->node().hide(); });
    // Each clip is hidden only when its own flight out has ended.
    for (auto& clip : clips()) clip->flyOut().then([clip] { clip->node().hide(); });
}

void ComOpeBaseAddElectricity::placeHandTip() {
    if (CurStep == charging) HandTipAnim->restOn(ElectricRightBtn, {});
    // Points to the first clip that is still free. While charging there is none left, so the hand
    // stays on the key.
    if (auto clip = nextClip())
        HandTipAnim->moveAlong({placeOf(worldPosition(clip->Grip)), placeOf(worldPosition(clip->Terminal))}, 1.5f);
}
