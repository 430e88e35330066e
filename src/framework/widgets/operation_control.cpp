/*
 * Forwards each touch to the surface's own event, then to the named one, and only then updates the
 * state and the sprites.
 */
#include "framework/widgets/operation_control.h"

COMPONENT(GameOperationControl);

void GameOperationControl::onCreate() {
    // Numbers must run from 0 without a gap; the search stops at the first one missing.
    while (auto found = node().findNode(formatText("StateImage[{0}]", int(StateImage.size()))))
        StateImage.push_back(found->find<Image>());
}

void GameOperationControl::relayPress(bool pressed, const Pointer& pointer) {
    OnPressEvent(pressed, pointer);
    EventPress(SelfName, pressed, pointer);
    // Fingers are kept apart, so lifting one of two leaves the surface pressed.
    if (pressed) resting.insert(pointer.finger);
    else resting.erase(pointer.finger);
    auto& sprites = PressState() ? StatePress : StateNormal;
    for (size_t i = 0; i < sprites.size(); ++i)
        if (StateImage[i]) StateImage[i]->sprite = sprites[i];
}

void GameOperationControl::relayDrag(int step, const Pointer& pointer) {
    OnDragEvent(step, pointer);
    EventDrag(SelfName, step, pointer);
    m_DragState = step;
}
