#include "operations/bay/battery.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/operation_control.h"

COMPONENT(ChargerClip);
COMPONENT(ComOpeBaseAddElectricity);

namespace {
constexpr float biteReach = 50;  // canvas units
constexpr float jawsOpen = 18, flightTime = 0.4f;
}

Tween ChargerClip::FlyIn() {
    ShowPos = std::exchange(node().position, HidePos);
    setJaws(jawsOpen, flightTime);
    return moveTo(&node(), ShowPos, flightTime, Ease::quadOut);
}

void ChargerClip::FlyBack() { moveTo(&node(), ShowPos, 0.1f, Ease::quadOut); }

void ChargerClip::Bite() {
    constexpr float snapTime = 0.08f;
    Attached = true;
    ClipTip->node().hide();
    fadeTo(Halo, 0, snapTime);
    setJaws(0, 0.15f);
    turnTo(&node(), BiteEulr, snapTime);
    moveInWorldTo(&node(), worldPosition(Terminal), snapTime, Ease::quadIn).then([this] {
        playParticles(HitParticle);
        playSound("_Sounds/click_001");
    });
}

Tween ChargerClip::FlyOut() {
    setJaws(jawsOpen, 0.1f);
    return moveTo(&node(), HidePos, flightTime, Ease::cubicIn);
}

void ChargerClip::setJaws(float degreesOpen, float seconds) {
    turnTo(Jaw_1, {0, degreesOpen, 0}, seconds);
    turnTo(Jaw_2, {0, -degreesOpen, 0}, seconds);
}

void ComOpeBaseAddElectricity::InitAssets() {
    BayTool::InitAssets();
    Bay().ShowCharge(0);
    ClipTrans_1->Terminal = Bay().ElectricClip_1;
    ClipTrans_2->Terminal = Bay().ElectricClip_2;
    ClipTrans_1->ClipTip = ClipTip_1;
    ClipTrans_2->ClipTip = ClipTip_2;
    ZubEvents::uiButtonPressEvent.add(this, &ComOpeBaseAddElectricity::OnBthPressEvent);
}

Routine ComOpeBaseAddElectricity::blink() {
    for (bool lit = true;; lit = !lit) {
        Bay().ElectricProgress->node().show(lit);
        co_await seconds(0.3);
    }
}

Routine ComOpeBaseAddElectricity::Work() {
    co_await bringClips();
    CurStep = attaching;
    ProcessShowed();
    ShowHint("ui_hint_clip", "ui_hint_clip_how");
    ShowHandTip(true);
    co_await until([this] { return !NextClip(); });

    CurStep = attached;
    HideHint();
    co_await seconds(0.2);
    CurStep = charging;
    AddElectricBtn->node().show();
    ShowHandTip(true, 1);
    co_await charge();

    CurStep = charged;
    ShowFinishedEffect();
    HideTool();
    playParticles(Bay().EngineRoot->findNode("spark_03"));
    ReportFinished();
}

Routine ComOpeBaseAddElectricity::bringClips() {
    MoveRoot->show();
    ClipTrans_2->FlyIn();
    co_await ClipTrans_1->FlyIn();
    for (auto& clip : clips()) {
        clip->ClipTip->follows = [this, clip] { return PlaceOf(worldPosition(clip->Terminal)); };
        clip->ClipTip->node().show();
    }
}

Ref<ChargerClip> ComOpeBaseAddElectricity::NextClip() const {
    for (auto& clip : clips())
        if (!clip->Attached) return clip;
    return nullptr;
}

void ComOpeBaseAddElectricity::ProcessDrag(int pState, const Pointer& pData) {
    if (CurStep != attaching) return;
    if (pState == GameOperationControl::dragBegins) takeClip(pData.start);
    if (drag.part()) {
        drag.follow(pData.position);
        if (drag.passed(MainCam->toScreen(worldPosition(CurDragClip->Terminal)), biteReach)) {
            drag.drop();
            std::exchange(CurDragClip, nullptr)->Bite();
        }
    }
    if (pState != GameOperationControl::dragEnds) return;
    if (drag.part()) CurDragClip->FlyBack();
    drag.drop();
    ShowHandTip(true, HandWaitTime);
}

void ComOpeBaseAddElectricity::takeClip(vec2 finger) {
    for (auto& clip : clips())
        if (!clip->Attached && PlaneDrag::touches(*MainCam, finger, clip->Grip)) CurDragClip = clip;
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
        CurPercent = std::min(CurPercent + float(world().clocks.frame) / ChargeTime, 1.0f);
        Bay().ShowCharge(CurPercent);
        ChargeBar->SetProgress(CurPercent);
        SelfAudio->pitch = glm::mix(0.85f, 1.4f, CurPercent);
    }
    setCurrent(false);
}

void ComOpeBaseAddElectricity::setCurrent(bool flows) {
    if (std::exchange(currentFlows, flows) == flows) return;
    blinking.stop();
    Bay().ElectricProgress->node().show();
    ShowHandTip(!flows, HandWaitTime);
    flows ? SelfAudio->play() : SelfAudio->stop();
    for (auto& clip : clips()) flows ? playParticles(clip->LoopParticle) : stopParticles(clip->LoopParticle);
}

void ComOpeBaseAddElectricity::HideTool() {
    fadeTo(AddElectricBtn, 0, 0.2f).delay(0.2f).then([this] { AddElectricBtn->node().hide(); });
    for (auto& clip : clips()) clip->FlyOut().then([clip] { clip->node().hide(); });
}

void ComOpeBaseAddElectricity::PlaceHandTip() {
    if (CurStep == charging) HandTipAnim->RestAt(ui::placeOf(ElectricRightBtn));
    if (auto clip = NextClip())
        HandTipAnim->MoveAlong({PlaceOf(worldPosition(clip->Grip)), PlaceOf(worldPosition(clip->Terminal))}, 1.5f);
}
