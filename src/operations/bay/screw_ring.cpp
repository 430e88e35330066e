/*
 * Turns the circling of a finger around the on-screen ring into the rotation and lift of a part.
 * The turn routine stores the part, shows the ring and waits, while drags in the wanted direction
 * add degrees up to CoverMaxAngle. The drag that completes the angle clears the part, which ends
 * the wait and makes later input count for nothing.
 */
#include "operations/bay/screw_ring.h"
#include "core/game_data.h"
#include "engine/space/camera.h"
#include "framework/widgets/operation_control.h"

COMPONENT(ScrewRing);

namespace {
constexpr float degreesPerClick = 90, handWaitTime = 1.5f;

/// Degrees from one arm to the other; anticlockwise is positive.
float angleBetween(vec2 from, vec2 to) {
    // The cross product gives the sign: from (1, 0) to (0, 1) is +90. It is zero for an arm
    // without length, and also for opposite arms, where the direction of the turn cannot be told;
    // both count as no movement.
    float sense = from.x * to.y - from.y * to.x;
    return sense == 0 ? 0 : glm::degrees(std::atan2(sense, dot(from, to)));
}
}

void ScrewRing::onCreate() { OpeUiHandler->CoverProgressBar->SetBarVisible(false); }

Routine ScrewRing::turn(Ref<Node> part, Way wanted) {
    turned = part;
    way = wanted;
    startY = part->position.y;
    DragRotateAngle = 0;
    appear();
    co_await until([this] { return !turning(); });

    auto ring = OpeUiHandler->CoverProgressBar;
    scaleTo(&ring->node(), 1.25f, 0.2f, Ease::quadOut);
    fadeTo(ring->node().find<Widget>(), 0, 0.2f).then([ring] { ring->SetBarVisible(false); });
}

void ScrewRing::appear() {
    auto ring = OpeUiHandler->CoverProgressBar;
    auto widget = ring->node().find<Widget>();
    // The world position is taken once, so the ring stays put while the part rises, but it is
    // projected anew at each call and so keeps up with a moving camera.
    widget->follows = [middle = worldPosition(turned)] { return ui::placeAt(Camera::main()->toScreen(middle)); };
    widget->alpha = 0;
    ring->node().scale = vec3(0.7f);
    ring->SetBarVisible(true);
    fadeTo(widget, 1, 0.15f);
    scaleTo(&ring->node(), 1, 0.3f, Ease::backOut);
    OpeUiHandler->setClockwise(way == Way::on);
    OpeUiHandler->setShare(0);
    OpeUiHandler->moveKnob({0, 1});
    OpeUiHandler->SetUiPressed(false);
    OpeUiHandler->SetTipUiEnable(true);
}

vec2 ScrewRing::middle() const { return ui::screenPositionAt(ui::placeOf(&OpeUiHandler->CoverProgressBar->node())); }

void ScrewRing::ProcessPress(bool pPress, const Pointer& pData) {
    if (!turning()) return;
    OpeUiHandler->SetUiPressed(pPress);
    OpeUiHandler->moveKnob(pData.position - middle());
}

void ScrewRing::ProcessDrag(int pState, const Pointer& pData) {
    if (!turning()) return;
    OpeUiHandler->moveKnob(pData.position - middle());
    // Stored before the test below, so that the first event of a drag only sets the starting arm
    // and the gap from the previous touch does not count as a turn.
    vec2 before = std::exchange(m_StartPos, pData.position);
    if (pState == GameOperationControl::dragBegins) return;
    float anticlockwise = angleBetween(before - middle(), pData.position - middle());
    float forwards = way == Way::off ? anticlockwise : -anticlockwise;
    // Movement the wrong way is dropped rather than subtracted, so the share never falls during a
    // turn.
    if (forwards > 0) turnBy(forwards);
}

void ScrewRing::turnBy(float degrees) {
    float before = std::exchange(DragRotateAngle, std::min(DragRotateAngle + degrees, CoverMaxAngle));
    float share = DragRotateAngle / CoverMaxAngle, upwards = way == Way::off ? 1 : -1;
    // With the default settings, at 540 of 1080 degrees a part coming off is 0.015 above its
    // start, and one going on is 0.015 below it.
    turned->position.y = startY + upwards * CoverY * share;
    turned->angles.y = wrappedAngle(-upwards * DragRotateAngle);
    OpeUiHandler->setShare(share);
    // Compares whole quarter turns: going from 80 to 100 degrees changes 0 to 1 and clicks, going
    // from 100 to 120 does not.
    if (int(before / degreesPerClick) != int(DragRotateAngle / degreesPerClick)) click(share);

    // The hand keeps out of the way of whoever has understood.
    OpeUiHandler->SetTipUiEnable(false);
    // Each counted movement restarts the wait, so the hand returns only after 1.5 s without
    // progress.
    handReturn.cancel();
    handReturn = tweenDelay(this, handWaitTime).then([this] { OpeUiHandler->SetTipUiEnable(true); });

    // Cleared before the event, so a listener that gets the full share already finds turning()
    // false.
    if (share >= 1) turned = nullptr;
    onTurned(share);
}

void ScrewRing::click(float share) {
    Ratchet->mute = !GameData::EnableEffectMusic;
    Ratchet->pitch = glm::mix(0.8f, 1.5f, share);
    Ratchet->play();
}
