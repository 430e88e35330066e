/*
 * Runs the popups that teach a tap or a swipe. For a tap, `closeIn` aims the veil and shrinks its
 * hole frame by frame; the last tap calls `finish`, which only raises `TimeCount`, and `onFrame`
 * does the closing. The swipe lesson has no veil: its hand moves until a finger has gone far
 * enough or half a minute has passed without a touch.
 */
#include "framework/guide/hand_popups.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"

COMPONENT(GameFtueHandPopup);
COMPONENT(GameFtueTipPopup);
COMPONENT(GameFtueDragPopup);

namespace {
constexpr float narrowestSpot = 114, closingCount = 30;
}

Routine SpotlightPopup::closeIn(GuideTarget target, float radius, float speed, float softness) {
    radius = std::max(radius, narrowestSpot);
    // `target` is a copy, so the lift never adds up in the caller's target.
    target.lift += tPosY;
    // The wanted offset is read from the hand before aiming, which then moves the hand itself.
    aimAt(target, vec2(HandRoot->position), radius);
    TipRoot->show();
    SpotLight->softness = softness;
    SpotLight->radius = openSpotRadius;
    while (SpotLight->radius > radius) {
        co_await nextFrame();
        // At speed 8 and 60 frames a second the hole keeps about 87% a frame: 1000, 867, 751. The
        // lower bound ends the loop and also catches a frame so long that the factor turns
        // negative.
        SpotLight->radius = std::max(radius, SpotLight->radius * (1 - world().clocks.frame * speed));
    }
}

void SpotlightPopup::finish() {
    stopRoutines();
    TimeCount = closingCount + 1;
    TipRoot->hide();  // a second tap while it fades must not count
}

void SpotlightPopup::onFrame() {
    // While `handleBackEvent` is off the count stays at 31 and closing waits. Resetting it below
    // makes one tap close just once.
    if (TimeCount <= closingCount || !handleBackEvent) return;
    TimeCount = 0;
    ClosePopup();
}

Ref<GameFtueHandPopup> GameFtueHandPopup::pointAt(GuideTarget target, vec2 handOffset, float radius) {
    auto hand = ZubDialogManager::CreatePopup<GameFtueHandPopup>("_Popup/GameFtueHandPopup");
    if (hand) hand->SetConfig(target, handOffset, radius);
    return hand;
}

Ref<GameFtueHandPopup> GameFtueHandPopup::pointBelowNews(GuideTarget key, vec2 handOffset, float radius) {
    auto hand = pointAt(key, handOffset, radius);
    if (hand) hand->SpotLight->colour = "shade/0";
    return hand;
}

void GameFtueHandPopup::SetConfig(GuideTarget pTarget, vec2 pHandOffset, float tRadius) {
    TargetUi = pTarget;
    HandRoot->position = {pHandOffset, 0};
    lightRadius = tRadius;
}

void GameFtueHandPopup::ProcessStart() {
    GuidePopup::ProcessStart();
    closeIn(TargetUi, lightRadius, lightSpeed, lightTransition);
}

void GameFtueHandPopup::ClickChildBtn(std::string pName) {
    if (pName != "TipBtn") return;
    // With a count of 3, the first two taps only raise the event and the third also closes.
    if (--MaxTipCount <= 0) {
        finish();
        // The closing loop has been stopped by `finish`, so nothing shrinks the hole again.
        SpotLight->radius = openSpotRadius;
    }
    ClickHandAc();
    playSound(guideClickSound);
}

void GameFtueTipPopup::ProcessStart() {
    constexpr float aboveTarget = 2, speed = 8;
    GuidePopup::ProcessStart();
    closeIn(GuideTarget::inSpace(TargetModel, aboveTarget), narrowestSpot, speed, 1);
}

void GameFtueTipPopup::ClickChildBtn(std::string pName) {
    if (pName == "TipBtn") finish();
}

void GameFtueDragPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    OpeCtrl->OnPressEvent.set(this, &GameFtueDragPopup::onPress);
    OpeCtrl->OnDragEvent.set(this, &GameFtueDragPopup::onDrag);
    showHint(true);
}

void GameFtueDragPopup::showHint(bool shown) {
    constexpr float halfWay = 300, swipeTime = 2, patience = 30;
    // Swipe and timeout both hang on the hand, so each call ends both, and showing the hint again
    // starts a fresh 30 seconds.
    cancelTweens(HandRoot);
    HandRoot->show(shown);
    if (!shown) return;
    tweenDelay(HandRoot, patience).then([this] { ClosePopup(); });
    HandRoot->position = {-halfWay, 0, 0};
    moveXTo(HandRoot, halfWay, swipeTime).repeat(true);
}

void GameFtueDragPopup::onPress(bool pressed, const Pointer& pointer) {
    if (GameManager::Instance) GameManager::Instance->OperationControl->OnPressEvent(pressed, pointer);
    // The farthest distance counts, not the last: a finger that went 250 out and came back to 20
    // passes the limit of 200. A release after 150 brings the hint back.
    if (!pressed && CurDis > DragDis) ClosePopup();
    else showHint(!pressed);
}

void GameFtueDragPopup::onDrag(int step, const Pointer& pointer) {
    if (GameManager::Instance) GameManager::Instance->OperationControl->OnDragEvent(step, pointer);
    CurDis = std::max(CurDis, glm::distance(pointer.start, pointer.position));
}
