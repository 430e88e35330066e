#include "repair/operation_widgets.h"

COMPONENT(GameOpeUiHandler);
COMPONENT(GameOpeUseProgressControl);

void GameOpeUiHandler::setClockwise(bool clockwise) {
    ProgressFillImage->left = !clockwise;
    TurnIcon->is = clockwise ? "turn-right" : "turn-left";
    TipRotateAxis->rotateAxis = {0, 0, clockwise ? -1 : 1};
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
