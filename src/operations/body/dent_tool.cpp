/*
 * Takes out the dents in the operation's `PosList` one at a time. `comeIn` brings camera and
 * puller to the dent and opens the `pulling` step; drags then raise `CurBlendValue`, and `onFrame`
 * lowers it once the finger is up. At `fullPull`, `popOut` and `MoveSuccess` end the dent, and
 * either `ShowTool` starts on the next one or the operation gives way to the next. `CurStep`
 * guards all this: outside `pulling`, drags and sinking change nothing.
 */
#include "operations/body/dent_tool.h"
#include "framework/widgets/operation_control.h"
#include "operations/body/effects.h"

COMPONENT(ComOpeBaseSheetMatel);

// An empty list is refused separately, because `all_of` accepts it and `dent()` would then have no
// entry to read.
bool ComOpeBaseSheetMatel::canWorkOn(const GameCarHandler& car) const {
    auto exists = [&](int place) { return place >= 0 && place < std::ssize(car.dentAnchors); };
    return !SelfOpe->PosList.empty() && std::ranges::all_of(SelfOpe->PosList, exists);
}

void ComOpeBaseSheetMatel::InitAssets() {
    ComOpeBase::InitAssets();
    CurStep = comingIn;
    MoveRoot->hide();
    ProgressBar->SetBarVisible(false);
}

Routine ComOpeBaseSheetMatel::comeIn() {
    CurBlendValue = 0;
    Puller->setShape("pull", 0);
    room()->releaseCamera();
    co_await room()->ChangeCamPos(CurCarHandler->dentViews[dent()], {}, 1);

    MoveRoot->show();
    takeWorldPose(MoveRoot, CurCarHandler->dentAnchors[dent()]);
    setWorldPosition(MoveRoot, offPanel(2));
    SelfAudio->play();
    co_await moveInWorldTo(MoveRoot, offPanel(0), 0.3f, Ease::quadIn);

    vibrate(0.05f, 0.5f, 0.7f);
    CurStep = pulling;
    ProgressBar->SetBarVisible(true);
    ProgressBar->SetProgress(0);
    ProcessShowed();
    ShowHandTip(true);
    showHint("ui_hint_pull", "ui_hint_pull_how");
    // Each tick reads `dent()` afresh, so this endless tween has to be cancelled before
    // `CurMetalIndex` moves on; `popOut` does that.
    flashing = tween(this, 1, 0, 0.4f, Ease::linear, [this](float brightness) {
                   CurCarHandler->PaintHandlerBody->markBlendShape(dent(), brightness);
               }).repeat(true);
}

void ComOpeBaseSheetMatel::placeHandTip() {
    vec2 start = placeOf(offPanel(0)) + vec2(200, 0);
    HandTipAnim->moveAlong({start, start + TipOffset}, 1.5f);
}

void ComOpeBaseSheetMatel::ProcessPress(bool pPress, const Pointer&) {
    m_PressEnable = pPress;
    if (CurStep == pulling) ShowHandTip(!pPress, HandWaitTime);
}

void ComOpeBaseSheetMatel::ProcessDrag(int pState, const Pointer& pData) {
    // A slow hand does not move in every frame, and must not pull more slowly for that.
    constexpr double longestGap = 0.05;
    // The time is noted before the early return, so drags outside `pulling` keep it up to date.
    // After a rest of 2 s the next move still counts as 0.05 s, which at a speed of 100 adds 5.
    double gap = std::min(world().clocks.game - std::exchange(lastDragTime, world().clocks.game), longestGap);
    if (CurStep != pulling || pState != GameOperationControl::dragMoves) return;
    m_PressEnable = true;
    ShowHandTip(false);
    // Just the direction is looked at: how far the finger moved makes no difference, the time
    // since the last drag event does.
    if (pData.delta.y < -0.01f) pull(float(gap));
}

void ComOpeBaseSheetMatel::pull(float seconds) {
    // The clamp lets the value land exactly on `fullPull`, which the comparison below relies on.
    CurBlendValue = std::min(CurBlendValue + seconds * ToolDragSpeed, fullPull);
    UpdateBlendShape();
    if (!EffectAudio->isPlaying()) {
        EffectAudio->play();
        vibrate(0.3f, 0.2f + 0.3f * CurBlendValue / fullPull, 0.3f);
    }
    if (CurBlendValue == fullPull) popOut();
}

void ComOpeBaseSheetMatel::onFrame() {
    // A finger that rests on the screen holds the dent where it is. Once lifted, a half-pulled
    // dent (50) sinks back in a quarter of a second at a speed of 200.
    if (CurStep != pulling || m_PressEnable || CurBlendValue == 0) return;
    CurBlendValue = std::max(CurBlendValue - float(world().clocks.frame) * ToolResumeSpeed, 0.0f);
    UpdateBlendShape();
}

void ComOpeBaseSheetMatel::UpdateBlendShape() {
    constexpr float travel = 0.15f;
    float share = CurBlendValue / fullPull;
    Puller->setShape("pull", share);
    // The weight is the depth of the dent, so it runs against the pull: at 30 the weight is 70 and
    // the puller stands 0.045 m off the panel.
    CurCarHandler->PaintHandlerBody->setBlendShapeWeight(dent(), fullPull - CurBlendValue);
    setWorldPosition(MoveRoot, offPanel(share * travel));
    ProgressBar->SetProgress(share);
}

Routine ComOpeBaseSheetMatel::popOut() {
    // Leaving `pulling` first keeps later drags from starting this a second time, and `onFrame`
    // from letting the dent sink back.
    CurStep = dentOut;
    flashing.cancel();
    CurCarHandler->PaintHandlerBody->markBlendShape(dent(), 0);
    setWorldPosition(MoveRoot, offPanel(0.8f));
    EffectAudio->stop();
    SelfAudio->play();
    vibrate(0.08f, 1, 0.8f);
    playEffect("Knock", offPanel(0.12f), offPanel(1) - offPanel(0));
    playEffect("Gleam", offPanel(0.12f));
    moveYTo(&MainCam->node(), MainCam->node().position.y - 0.05f, 0.1f, Ease::shake);
    wobble(dent());
    co_await seconds(0.2);
    MoveSuccess();
}

/// The panel springs in and out until it has found its old shape.
void ComOpeBaseSheetMatel::wobble(int place) {
    constexpr float widest = 22, radians = 28;
    // `place` is kept by value: the wobble lasts 0.45 s, but `MoveSuccess` advances the index
    // after 0.2 s.
    tween(this, 1, 0, 0.45f, Ease::linear, [this, place](float left) {
        // The square of `left` lets the swing die away: halfway through, its bound has fallen from
        // 22 to 5.5. Negative weights bend the panel past its rest shape.
        const float swing = widest * left * left * std::sin(radians * (1 - left));
        CurCarHandler->PaintHandlerBody->setBlendShapeWeight(place, left > 0 ? swing : 0);
    });
}

void ComOpeBaseSheetMatel::processSkipped() {
    for (int place : SelfOpe->PosList) CurCarHandler->PaintHandlerBody->setBlendShapeWeight(place, 0);
}

Routine ComOpeBaseSheetMatel::MoveSuccess() {
    CurStep = leaving;
    // The target is worked out before the index is raised below, since `offPanel` depends on
    // `dent()`.
    Tween withdrawal = moveInWorldTo(MoveRoot, offPanel(2), 0.3f, Ease::quadOut);
    // With two dents the index becomes 1, then 2, and the second is the last. After that `dent()`
    // would read past the end of the list.
    bool wasLast = ++CurMetalIndex == std::ssize(SelfOpe->PosList);
    OpePtr next = room()->GetOpeData(1);
    if (wasLast) {
        reportFinished();
        ShowFinishedEffect();
    }
    co_await withdrawal;
    MoveRoot->hide();
    ProgressBar->SetBarVisible(false);
    hideHint();

    bool grinderFollows = wasLast && next && next->Type == OpeType::Rust && !next->IsFinished;
    // The grinder flies to its own close view, so a detour over the wide one is spared.
    if (!grinderFollows) co_await room()->ChangeCamPos(room()->StartCamList[room()->wideView]);
    wasLast ? switchToNext() : ShowTool();
}
