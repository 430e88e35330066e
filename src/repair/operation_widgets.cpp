#include "repair/operation_widgets.h"

COMPONENT(GameOpeUiHandler);

void GameOpeUiHandler::SetClockwise(bool clockwise) {
    ProgressFillImage->left = !clockwise;
    TurnIcon->is = clockwise ? "turn-right" : "turn-left";
    TipRotateAxis->rotateAxis = {0, 0, clockwise ? -1 : 1};
}

/// The hand circles, but stays upright.
void GameOpeUiHandler::onLateFrame() { TipTextUi->angles = -TipRotateAxis->node().angles; }
