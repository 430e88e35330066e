/*
 * Runs the change of an air filter as one routine that waits for the player at three points: the
 * tap on the lid, the drag of the old filter and the drag of the new one. The input handlers move
 * nothing on by themselves except through shared state. `ProcessPress` sets `CurStep` to let the
 * lid open, and `ProcessDrag` clears `loose` once the marker has caught the filter, which is what
 * `letDrag` waits for. The bar gains a quarter with each of the four stages.
 */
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
    bay().InitAirFliter(true);
    // Read from the old filter before anything moves, and used as the seat of the new one too.
    // This holds only while both models share the same parent.
    RecordAirChipPos = subject()->position;
}

void ComOpeBaseChangeAirChip::ProcessDestroy() {
    // `letDrag` has hung the collider under a filter of the bay, so it must be destroyed by hand.
    if (ChipCollider) ChipCollider->destroy();
    BayTool::ProcessDestroy();
}

Routine ComOpeBaseChangeAirChip::work() {
    CurStep = lidShut;
    CurProgressBar->SetBarVisible(true);
    ProcessShowed();
    showHint("ui_hint_lid");
    ShowHandTip(true);
    co_await until([this] { return CurStep == lidOpening; });

    co_await openLid();
    co_await takeOldFilterOut();
    co_await putNewFilterIn();
    co_await closeLid();

    sparkle();
    ShowFinishedEffect();
    advanceBar(1, 0.2f);
    co_await seconds(0.2);
    CurProgressBar->SetBarVisible(false);
    ProcessFinished();
    reportFinished();
}

void ComOpeBaseChangeAirChip::ProcessPress(bool pPress, const Pointer& pData) {
    // A tap counts when the finger is lifted. `CurStep` is -1 until `work` begins and moves on
    // with the first tap, so early and repeated taps do nothing.
    if (pPress || pData.cancelled || CurStep != lidShut) return;
    if (PlaneDrag::touches(*MainCam, pData.position, CoverCollider)) CurStep = lidOpening;
}

Routine ComOpeBaseChangeAirChip::openLid() {
    ShowHandTip(false);
    hideHint();
    EffectAudio->play();
    playParticles(Dust);
    // Not awaited: the bar fills beside the lid's turn, and both take `lidTime`.
    advanceBar(0.25f, lidTime);
    co_await turnTo(bay().AirChipCover, {0, 0, -85}, lidTime, Ease::quadOut);
}

Routine ComOpeBaseChangeAirChip::takeOldFilterOut() {
    auto worn = bay().AirChipModels[0];
    co_await moveYTo(worn, CarryHeight, 0.2f, Ease::quadOut);
    showHint("ui_hint_filter_out");
    co_await letDrag(worn, draggingOut, BinPlace, Bin);
    advanceBar(0.5f, slideTime);
    co_await scaleTo(worn, 0, slideTime, Ease::quadIn);  // behind the bin's picture, and so into it
    hideMarker();
    // The model belongs to the bay, so it gets its seat and its size back after it has shrunk
    // away.
    worn->position = RecordAirChipPos;
    worn->scale = vec3(1);
}

Routine ComOpeBaseChangeAirChip::putNewFilterIn() {
    auto fresh = bay().AirChipModels[1];
    bay().InitAirFliter(false);
    // Starts 0.6 to the side of the seat, and the slide changes only x. The filter then waits
    // above the seat's x at carrying height, and only the last move brings it down.
    fresh->position = {RecordAirChipPos.x - aside, CarryHeight, behindBox};
    co_await moveXTo(fresh, RecordAirChipPos.x, slideTime, Ease::quadOut);
    showHint("ui_hint_filter");
    co_await letDrag(fresh, draggingIn, placeOf(toWorld(Bench, {0, 0.04f, 0})), Seat);
    hideMarker();
    advanceBar(0.75f, slideTime);
    co_await moveTo(fresh, RecordAirChipPos, slideTime, Ease::quadIn);
    vibrate(0.04f, 0.6f);
}

/// Ends when the marker has caught the filter.
Routine ComOpeBaseChangeAirChip::letDrag(Ref<Node> filter, Step step, vec2 markerPlace, Ref<Node> look) {
    // `step` must be a dragging step, because its successor in the enum is set once the filter is
    // caught: `draggingOut` leads to `exchanging`, and `draggingIn` to `lidClosing`.
    CurStep = step;
    loose = filter;
    waitingPos = filter->position;
    ChipCollider->setParent(filter);
    for (auto& marker : {Bin, Seat}) marker->show(marker == look);
    TipCanvas->node().position = vec3(markerPlace, 0);
    TipCanvas->node().show();
    fadeTo(TipCanvas, 1, 0.2f);
    ShowHandTip(true);
    co_await until([this] { return !loose; });

    CurStep = step + 1;
    hideHint();
    playSound("_Sounds/effect_pop");
    vibrate(0.03f, 0.5f);
    // The spot is asked of the drag while it still holds the filter, so this must come before
    // `drop`.
    vec3 caughtAt = drag.spotUnder(markerPosition());
    drag.drop();
    co_await moveInWorldTo(filter, caughtAt, 0.2f, Ease::quadOut);
    co_await scaleTo(filter, 1.2f, 0.15f, Ease::quadOut).times(2, true);
}

void ComOpeBaseChangeAirChip::hideMarker() {
    // The node is hidden 0.2 seconds later. The new filter takes 0.3 seconds to slide in before
    // `letDrag` shows the marker again, so a `slideTime` below the fade would let this hide the
    // new marker.
    fadeTo(TipCanvas, 0, 0.2f).then([this] { TipCanvas->node().hide(); });
}

void ComOpeBaseChangeAirChip::ProcessDrag(int pState, const Pointer& pData) {
    if (!loose) return;
    if (pState == GameOperationControl::dragBegins && PlaneDrag::touches(*MainCam, pData.start, loose)) {
        drag.take(MainCam, loose, pData.start);
        drag.keepTo(forwardOf(loose));
        ShowHandTip(false);
    }
    // Without a part in hand the gesture began beside the filter, and is ignored to its end.
    if (!drag.part()) return;
    drag.follow(pData.position);
    if (drag.passed(markerPosition(), catchReach)) {
        // Coming near enough to the marker is sufficient, without letting go. Clearing `loose`
        // wakes `letDrag`, which drops the drag and brings the filter to the marker.
        loose = nullptr;
    } else if (pState == GameOperationControl::dragEnds) {
        drag.drop();
        // `loose` stays set, so the filter can be taken again from where it waited.
        moveTo(loose, waitingPos, 0.1f, Ease::quadOut);
        ShowHandTip(true, HandWaitTime);
    }
}

Routine ComOpeBaseChangeAirChip::closeLid() {
    EffectAudio->play();
    co_await turnTo(bay().AirChipCover, vec3(0), lidTime, Ease::quadOut);
    vibrate(0.05f);
}

void ComOpeBaseChangeAirChip::advanceBar(float to, float seconds) {
    // Starts from what the bar shows now, so a new target carries on without a jump.
    tween(this, CurProgressBar->FillPercent, to, seconds, Ease::linear,
          [this](float share) { CurProgressBar->SetProgress(share); });
}

void ComOpeBaseChangeAirChip::placeHandTip() {
    // During a drag step the hand shows the way from the filter to the marker. While the lid is
    // shut it rests on the lid instead.
    if (loose) HandTipAnim->moveAlong({placeOf(worldPosition(loose)), ui::placeOf(&TipCanvas->node())}, 1);
    if (CurStep == lidShut) HandTipAnim->restAt(placeOf(worldPosition(CoverCollider)));
}
