#pragma once
#include "engine/space/space.h"
#include "engine/ui/ui.h"
#include "framework/widgets/operation_control.h"
#include "racing/drive/player_inputs.h"

/// The driving controls: keys or a joystick, nitro, and the key of the boost start. The keyboard works beside them.
/// It stands on the scene's root, for its parts lie in several panels.
class RaceUiControl : public Component {
public:
    static inline Ref<RaceUiControl> Instance;
    static constexpr KeyCode brakeKey = KeyCode('1'), nitroKey = KeyCode('2');

    BIND(GameOperationControl, leftButton, rightButton, brakeButton, NOSButton, OpeCtrl);
    BIND(Node, RockerRoot, RockerCenter, StickHint);
    SETTING(float, RockerLength, 160);
    BIND_LIST(Node, OpeUiGroups);   ///< the keys, the joystick
    BIND(Choice, OpeTypeDropDown);  ///< which of them
    BIND(Widget, OpeCanvas, NitroProgress, NitroFace);

    // The real race only.
    BIND_OPTIONAL(Widget, RacePanelCanvas);
    BIND_OPTIONAL(GameOperationControl, BoostStartOpe);  ///< its first child is the ring that closes
    BIND_OPTIONAL(Node, BoostStartParticle);
    BIND_OPTIONAL(Node, CountDownRig);
    RefList<Camera> CountDownCams;  ///< on that rig, for "1", "2" and "3"; each flies to its first child
    double BoostStartTime = 0;

    bool usesStick() const { return OpeTypeDropDown->chosen() == 1; }
    vec2 stickDirection() const;  ///< 1 long, or 0
    DriveKeys heldKeys() const;
    void showNitro(float capacity);

    void RegisterOpe();
    void UnRegisterOpe();
    void HideAllOpeUi();

    void onCreate() override;
    void onFirstFrame() override;
    void onFrame() override;

private:
    void showControlType(int type);
    void ProcessPressEvent(bool pressed, const Pointer& pointer);
    void ProcessDragEvent(int state, const Pointer& pointer);
    void steerWith(const Pointer& pointer);

    std::optional<int> steeringFinger;  ///< on the joystick
    bool hasPushed = false;             ///< that finger, farther than a tap slides
};
