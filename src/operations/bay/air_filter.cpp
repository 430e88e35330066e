#include "operations/bay/air_filter.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/operation_control.h"

COMPONENT(ComOpeBaseChangeAirChip);

namespace {
constexpr float catchReach = 120;  // canvas units
constexpr float aside = 0.6f, behindBox = -0.18f, lidTime = 0.5f, slideTime = 0.3f;
}

void ComOpeBaseChangeAirChip::InitAssets() {
    BayTool::InitAssets();
    Bay().InitAirFliter(true);
    RecordAirChipPos = Subject()->position;
}

void ComOpeBaseChangeAirChip::ProcessDestroy() {
    if (ChipCollider) ChipCollider->destroy();
    BayTool::ProcessDestroy();
}

Routine ComOpeBaseChangeAirChip::Work() {
    CurStep = lidShut;
    CurProgressBar->SetBarVisible(true);
    ProcessShowed();
    ShowHint("ui_hint_lid");
    ShowHandTip(true);
    co_await until([this] { return CurStep == lidOpening; });

    co_await openLid();
    co_await takeOldFilterOut();
    co_await putNewFilterIn();
    co_await closeLid();

    Sparkle();
    ShowFinishedEffect();
    advanceBar(1, 0.2f);
    co_await seconds(0.2);
    CurProgressBar->SetBarVisible(false);
    ProcessFinished();
    ReportFinished();
}

void ComOpeBaseChangeAirChip::ProcessPress(bool pPress, const Pointer& pData) {
    if (pPress || pData.cancelled || CurStep != lidShut) return;
    if (PlaneDrag::touches(*MainCam, pData.position, CoverCollider)) CurStep = lidOpening;
}

Routine ComOpeBaseChangeAirChip::openLid() {
    ShowHandTip(false);
    HideHint();
    EffectAudio->play();
    playParticles(Dust);
    advanceBar(0.25f, lidTime);
    co_await turnTo(Bay().AirChipCover, {0, 0, -85}, lidTime, Ease::quadOut);
}

Routine ComOpeBaseChangeAirChip::takeOldFilterOut() {
    auto worn = Bay().AirChipModels[0];
    co_await moveYTo(worn, CarryHeight, 0.2f, Ease::quadOut);
    ShowHint("ui_hint_filter_out");
    co_await letDrag(worn, draggingOut, BinPlace, "bin");
    advanceBar(0.5f, slideTime);
    co_await moveXTo(worn, RecordAirChipPos.x + aside, slideTime, Ease::quadIn);
    worn->position = RecordAirChipPos;
}

Routine ComOpeBaseChangeAirChip::putNewFilterIn() {
    auto fresh = Bay().AirChipModels[1];
    Bay().InitAirFliter(false);
    fresh->position = {RecordAirChipPos.x - aside, CarryHeight, behindBox};
    co_await moveXTo(fresh, RecordAirChipPos.x, slideTime, Ease::quadOut);
    ShowHint("ui_hint_filter");
    co_await letDrag(fresh, draggingIn, PlaceOf(toWorld(Bench, {0, 0.04f, 0})), "arrow-down");
    advanceBar(0.75f, slideTime);
    co_await moveTo(fresh, RecordAirChipPos, slideTime, Ease::quadIn);
    Vibrate(0.04f, 0.6f);
}

/// Ends when the marker has caught the filter.
Routine ComOpeBaseChangeAirChip::letDrag(Ref<Node> filter, Step step, vec2 markerPlace, std::string icon) {
    CurStep = step;
    loose = filter;
    waitingPos = filter->position;
    ChipCollider->setParent(filter);
    TipIcon->is = icon;
    TipCanvas->node().position = vec3(markerPlace, 0);
    TipCanvas->node().show();
    fadeTo(TipCanvas, 1, 0.2f);
    ShowHandTip(true);
    co_await until([this] { return !loose; });

    CurStep = step + 1;
    HideHint();
    playSound("_Sounds/effect_pop");
    Vibrate(0.03f, 0.5f);
    fadeTo(TipCanvas, 0, 0.2f).then([this] { TipCanvas->node().hide(); });
    vec3 caughtAt = drag.spotUnder(markerPosition());
    drag.drop();
    co_await moveInWorldTo(filter, caughtAt, 0.2f, Ease::quadOut);
    co_await scaleTo(filter, 1.2f, 0.15f, Ease::quadOut).times(2, true);
}

void ComOpeBaseChangeAirChip::ProcessDrag(int pState, const Pointer& pData) {
    if (!loose) return;
    if (pState == GameOperationControl::dragBegins && PlaneDrag::touches(*MainCam, pData.start, loose)) {
        drag.take(MainCam, loose, pData.start);
        drag.keepTo(forwardOf(loose));
        ShowHandTip(false);
    }
    if (!drag.part()) return;
    drag.follow(pData.position);
    if (drag.passed(markerPosition(), catchReach)) {
        loose = nullptr;
    } else if (pState == GameOperationControl::dragEnds) {
        drag.drop();
        moveTo(loose, waitingPos, 0.1f, Ease::quadOut);
        ShowHandTip(true, HandWaitTime);
    }
}

Routine ComOpeBaseChangeAirChip::closeLid() {
    EffectAudio->play();
    co_await turnTo(Bay().AirChipCover, vec3(0), lidTime, Ease::quadOut);
    Vibrate(0.05f);
}

void ComOpeBaseChangeAirChip::advanceBar(float to, float seconds) {
    tween(this, CurProgressBar->FillPercent, to, seconds, Ease::linear,
          [this](float share) { CurProgressBar->SetProgress(share); });
}

void ComOpeBaseChangeAirChip::PlaceHandTip() {
    if (loose) HandTipAnim->MoveAlong({PlaceOf(worldPosition(loose)), ui::placeOf(&TipCanvas->node())}, 1);
    if (CurStep == lidShut) HandTipAnim->RestAt(PlaceOf(worldPosition(CoverCollider)));
}
