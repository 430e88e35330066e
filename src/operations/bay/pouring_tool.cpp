/*
 * Plays the pour game around a PourRule: routines bring the bottle, repeat attempts until one is
 * good and take it away, while presses feed the rule and each frame advances and shows it.
 * attemptRuns gates the presses and the gauge. Between attempts the rule still steps, so that the
 * bottle can right itself and the stream dry up.
 */
#include "operations/bay/pouring_tool.h"
#include "framework/widgets/tip_message.h"

namespace {
constexpr float pouringRoll = 85, rightingTime = 0.25f, slideTime = 0.5f;
}

Routine PouringTool::bringBottle() {
    MoveRoot->position = HidePos;
    MoveRoot->show();
    co_await moveTo(MoveRoot, ShowPos, slideTime, Ease::quadOut);
    MiniGameCanvas->appear();
}

Routine PouringTool::pourUntilGood(int pourStep, float firstHandDelay) {
    for (float handDelay = firstHandDelay;; handDelay = 1) {
        // A new rule starts with tilt and flow at 0. After a spill the old one has had 0.25 + 0.6
        // + 0.5 = 1.35 s to get there, so the bottle does not jump.
        pour = PourRule(PressEmptiesReserve);
        CurStep = pourStep;
        attemptRuns = true;
        ShowHandTip(true, handDelay);
        co_await until([this] { return pour.verdict() != PourRule::Verdict::open; });
        attemptRuns = false;
        ShowHandTip(false);
        if (pour.verdict() == PourRule::Verdict::good) co_return;
        co_await ProcessLose();
    }
}

Routine PouringTool::ProcessLose() {
    CurStep = spilledStep;
    ZubTipMessage::Show("txt_ope_fail_again");
    playParticles(Overflow);
    MiniGameCanvas->shake();
    // As long as the rule takes to right the bottle after a verdict, so it does not travel tipped.
    co_await seconds(rightingTime);
    co_await moveTo(MoveRoot, HidePos, 0.6f, Ease::quadIn);
    // Not awaited: the gauge empties while the bottle slides back, both within slideTime.
    MiniGameCanvas->drain(slideTime);
    co_await moveTo(MoveRoot, ShowPos, slideTime, Ease::quadOut);
}

Routine PouringTool::takeBottleAway() {
    co_await seconds(rightingTime);
    co_await moveTo(MoveRoot, HidePos, slideTime, Ease::quadIn);
    MiniGameCanvas->leave();
    MoveRoot->hide();
}

void PouringTool::ProcessPress(bool pPress, const Pointer&) {
    if (!attemptRuns) return;
    pPress ? pour.press() : pour.release();
    ShowHandTip(!pPress, HandWaitTime);
}

void PouringTool::placeHandTip() { HandTipAnim->restAt(placeOf(toWorld(Bottle, {0, -0.07f, -0.04f}))); }

void PouringTool::onFrame() {
    // A hidden bottle stops the rule too, so takeBottleAway hides it only after the stream has had
    // time to end and its sound to stop.
    if (!MoveRoot->active()) return;
    pour.step(float(world().clocks.frame));
    if (attemptRuns) MiniGameCanvas->Show(pour);
    showBottle();
}

void PouringTool::showBottle() {
    Bottle->angles.z = pouringRoll * eased(Ease::sineInOut, pour.tilt());
    float flow = pour.flow() * glm::smoothstep(0.7f, 1.0f, pour.tilt());  // none in the air without the bottle's mouth
    float glug = 1 + 0.16f * std::sin(float(world().clocks.game) * 34);
    Stream->node().show(flow > 0);
    Stream->node().scale = {1, flow, glug};
    Stream->alpha = std::min(1.0f, 3 * flow);
    showRunning(pour.running());
}

void PouringTool::showRunning(bool runs) {
    // The exchange yields the former state. If it is unchanged, only the pitch follows the marker,
    // for example 1.125 at 300 of 600; sound and drops start or stop once for each change.
    if (std::exchange(streamRuns, runs) == runs) {
        SelfAudio->pitch = glm::mix(0.9f, 1.35f, pour.marker() / PourRule::LineLength);  // as a vessel fills
    } else if (runs) {
        SelfAudio->play();
        playParticles(Drops);
    } else {
        SelfAudio->stop();
        stopParticles(Drops);
    }
}
