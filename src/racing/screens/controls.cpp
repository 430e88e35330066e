/*
 * Merges touch buttons, joystick and keyboard into one DriveKeys, and shows on the controls what
 * is held. Buttons and keys are read when heldKeys() is called, while the joystick follows the
 * events that RegisterOpe() hooks up. The knob's position is the only store of the stick's
 * direction, so centring the knob also ends the steering. One finger at a time owns the stick.
 */
#include "racing/screens/controls.h"

COMPONENT(RaceUiControl);

void RaceUiControl::onCreate() {
    Instance = this;
    if (CountDownRig) CountDownCams = CountDownRig->findAll<Camera>();
}

void RaceUiControl::onFirstFrame() {
    OpeTypeDropDown->onChange.add(this, &RaceUiControl::showControlType);
    showControlType(0);
}

void RaceUiControl::showControlType(int type) {
    for (int group = 0; group < int(OpeUiGroups.size()); ++group) OpeUiGroups[group]->show(group == type);
    RockerRoot->hide();
    RockerCenter->position = vec3(0);
}

vec2 RaceUiControl::stickDirection() const {
    vec2 knob = RockerCenter->position;
    // Only the direction counts: a knob at (30, 40) and one at (60, 80) both give (0.6, 0.8). A
    // centred knob has no direction to normalise.
    return length(knob) > 1e-5f ? normalize(knob) : vec2(0);
}

DriveKeys RaceUiControl::heldKeys() const {
    const Keyboard& keys = world().keys;
    // Any of these keys switches the stick off for the moment. The nitro key does not, so it can
    // be used while a thumb steers.
    const bool byKeyboard = keys.held(KeyCode::left) || keys.held(KeyCode::right) || keys.held(brakeKey);
    return {.left = leftButton->PressState() || keys.held(KeyCode::left),
            .right = rightButton->PressState() || keys.held(KeyCode::right),
            .brake = brakeButton->PressState() || keys.held(brakeKey),
            .nitro = NOSButton->PressState() || keys.held(nitroKey),
            .stick = usesStick() && !byKeyboard ? std::optional(stickDirection()) : std::nullopt};
}

void RaceUiControl::showNitro(float capacity) {
    constexpr float fullRing = 0.8f;
    NitroProgress->fill = flat::share(capacity) * fullRing;
    NitroFace->grey = capacity <= 0;
}

void RaceUiControl::onFrame() {
    // Goes by the merged keys, so a button also sinks when its key on the keyboard is held.
    auto sink = [](Component* key, bool held) { key->node().scale = vec3(held ? 0.93f : 1); };
    DriveKeys held = heldKeys();
    sink(leftButton, held.left);
    sink(rightButton, held.right);
    sink(brakeButton, held.brake);
    sink(NOSButton, held.nitro);
    StickHint->show(!RockerRoot->shown());

    // Whoever drives by keyboard has no finger on the boost key: the nitro key does its work.
    if (BoostStartOpe && BoostStartOpe->active() && world().keys.pressed(nitroKey))
        BoostStartOpe->OnPressEvent(true, Pointer());
}

void RaceUiControl::RegisterOpe() {
    OpeCtrl->OnPressEvent.set(this, &RaceUiControl::ProcessPressEvent);
    OpeCtrl->OnDragEvent.set(this, &RaceUiControl::ProcessDragEvent);
}

void RaceUiControl::UnRegisterOpe() {
    OpeCtrl->OnPressEvent.clear();
    OpeCtrl->OnDragEvent.clear();
}

void RaceUiControl::ProcessPressEvent(bool pressed, const Pointer& pointer) {
    // With no steering finger, value_or() yields the pointer's own and the test lets it pass.
    // While one steers, presses and lifts of the others are ignored.
    if (steeringFinger.value_or(pointer.finger) != pointer.finger) return;
    if (pressed) return steerWith(pointer);
    steeringFinger.reset();
    RockerRoot->hide();
    RockerCenter->position = vec3(0);
}

void RaceUiControl::steerWith(const Pointer& pointer) {
    steeringFinger = pointer.finger;
    hasPushed = false;
    RockerRoot->show();
    ui::setPlace(RockerRoot, ui::placeAt(pointer.start));
    RockerCenter->position = vec3(0);
}

/// Of two thumbs the first that pushes steers, until it lifts: the other may rest, as on a tablet's edge, or tap beside
/// the nitro key. One that has slipped there does not steer either as the other lifts.
void RaceUiControl::ProcessDragEvent(int state, const Pointer& pointer) {
    constexpr float shortestPush = 20;  // units
    const float way = distance(pointer.position, pointer.start);
    const bool pushes = way > Pointer::longestSlip;
    // Also true while nobody steers, since an empty optional differs from any finger. A free stick
    // is taken after 20 units of way; an owned one only if its finger has not pushed yet and this
    // one does.
    if (steeringFinger != pointer.finger) {
        if (state == GameOperationControl::dragEnds || way < shortestPush) return;
        if (steeringFinger && (hasPushed || !pushes)) return;
        steerWith(pointer);
    }
    hasPushed |= pushes;
    vec2 knob = state == GameOperationControl::dragEnds ? vec2(0) : ui::localIn(RockerRoot, pointer.place());
    // Draws the knob back to the rim and keeps its direction: with a RockerLength of 160, (240,
    // 320) is 400 long and becomes (96, 128).
    if (length(knob) > RockerLength) knob *= RockerLength / length(knob);
    RockerCenter->position = vec3(knob, 0);
}

void RaceUiControl::HideAllOpeUi() {
    for (Node* group : OpeUiGroups) group->hide();
    NOSButton->node().hide();
}
