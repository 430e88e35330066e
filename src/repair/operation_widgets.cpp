/*
 * Turns shares and directions into the look of a ring that a finger turns and of a gauge with two
 * marks. Neither keeps the progress itself: callers pass it in.
 */
#include "repair/operation_widgets.h"

COMPONENT(GameOpeUiHandler);
COMPONENT(GameOpeUseProgressControl);

void GameOpeUiHandler::setClockwise(bool clockwise) {
    ProgressFillImage->left = !clockwise;
    TurnIcon->is = clockwise ? "turn-right" : "turn-left";
    TipRotateAxis->rotateAxis = {0, 0, clockwise ? -1 : 1};
}

void GameOpeUiHandler::setShare(float share) {
    constexpr float openUntilDone = 0.15f;  // twice what the knob hides
    CoverProgressBar->SetProgress(share);
    // Overrides the fill that `SetProgress` has just set: half way shows 0.425. At 1 it is left
    // alone, which closes the ring.
    if (share < 1) ProgressFillImage->fill = share * (1 - openUntilDone);
}

void GameOpeUiHandler::moveKnob(vec2 towards) {
    vec3& place = ImagePress->node().position;
    // Keeps the knob's distance from the middle: from (0, 100), a finger towards (3, 4) brings it
    // to (60, 80). A zero vector has no direction to normalize.
    if (towards != vec2(0)) place = vec3(normalize(towards) * length(vec2(place)), 0);
}

/// The hand circles, but stays upright.
void GameOpeUiHandler::onLateFrame() { TipTextUi->angles = -TipRotateAxis->node().angles; }

void GameOpeUseProgressControl::onCreate() {
    SetLinePos(RedLineTrans, PercentVec.x);
    SetLinePos(GreenLineTrans, PercentVec.y);
}

void GameOpeUseProgressControl::SetLinePos(Node* pLine, float pPercent) const {
    pLine->position.y = glm::mix(PosYLimitVec.x, PosYLimitVec.y, pPercent);
}
