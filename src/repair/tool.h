#pragma once
#include "core/events.h"
#include "engine/device/sound.h"
#include "repair/hand_tip.h"
#include "repair/room.h"

/// Base of all repair tools. One plays one operation as a touch game, on the root of "_OpeTool/Ope_Tool_TYPE", which
/// hangs below the main camera. Its life, and how to write one: docs/repair.md.
class ComOpeBase : public Component {
public:
    /// Null when the type has no tool, or the car lacks what that works on.
    static Ref<ComOpeBase> Create(CarPtr pCar, OpePtr pOpe, Node* pParent);
    static Ref<GameRepairRoomManager> room() { return GameRepairRoomManager::Instance; }

    CarPtr SelfCar;
    OpePtr SelfOpe;
    int CurStep = 0;  ///< how far the game has come; each tool has its own numbers
    Ref<GameCarHandler> CurCarHandler;
    Ref<Camera> MainCam;

    BIND_OPTIONAL(Node, MoveRoot);  ///< what moves; the first child, or else the tool itself, unless one is so named
    SETTING(vec3, ShowPos);         ///< poses of `MoveRoot`: in use, and put away
    SETTING(vec3, ShowEulr);
    SETTING(vec3, HidePos);
    SETTING(vec3, HideEulr);
    SETTING(float, PosZ);                ///< metres ahead of the camera at which it follows the finger
    SETTING(float, OffsetScreenY, 100);  ///< canvas units by which its head stands above the finger
    vec3 CurScreenPos{0};                ///< of its head; z is `PosZ`

    SETTING(float, PaintBrushSize, 0.25f);     ///< radius, metres
    SETTING(float, PaintFinishPercent, 0.9f);  ///< the share of a surface that counts as all
    SETTING(float, ShowFinishPercent, 0.89f);  ///< progress above which the finish key shows

    SETTING(float, HandWaitTime, 3);  ///< idle seconds before the hand comes back
    Ref<ComHandTip> HandTipAnim;
    BIND_OPTIONAL(AudioSource, SelfAudio, EffectAudio);  ///< unless so named: on the tool, and on `MoveRoot`

    // The steps of its life. An override of `InitAssets`, `ProcessFinished` or `ProcessDestroy` calls the base too.
    virtual bool canWorkOn(const GameCarHandler&) const { return true; }  ///< asked before `InitAssets`
    virtual void InitAssets();  ///< inside `Create`, while the tool before may still exist
    virtual void ShowTool() {}
    void ProcessStart();                            ///< from now on it hears the finger; called right after `ShowTool`
    bool started() const { return RegistOperate; }  ///< and not yet finished
    virtual void ProcessPress(bool /*pPress*/, const Pointer&) {}
    virtual void ProcessDrag(int /*pState*/, const Pointer&) {}  ///< 0 begins, 1 moves, 2 ends
    virtual void ProcessFinalPaint() {}
    virtual void HideTool() {}
    virtual void ProcessFinished();  ///< it hears no finger any more; reports to analytics
    /// Once, when it goes for any reason. The next tool may be there already, and the car may be gone with the scene.
    virtual void ProcessDestroy() {}
    /// The player skips the rest. Give the car back what was taken from it; right after, it is made to look repaired.
    virtual void processSkipped() {}
    void abandon();  ///< by the room: stops at once and goes, without reporting

    enum FinishedTip { operationDone, goodHit, badHit };
    static void ShowFinishedTip(int pType);

    static void vibrate(float seconds, float intensity = 1, float sharpness = 0.5f);  ///< if the player allows it
    static void stopVibration();

    void onDestroy() override;

protected:
    void ProcessShowed();                  ///< its entry is over
    void ProcessMovePos(vec2 pScreenPos);  ///< puts `MoveRoot` above the finger
    vec2 placeOf(vec3 worldPoint) const { return ui::placeAt(MainCam->toScreen(worldPoint)); }

    /// Has `placeHandTip` called after the delay, or takes the hand away, also one that is yet to come.
    void ShowHandTip(bool pEnable, float pDelay = 0);
    virtual void placeHandTip() {}     ///< calls `restAt` or `moveAlong` of `HandTipAnim`
    virtual void onHandTipHidden() {}  ///< for guides that come and go with the hand
    void showHint(const std::string& text, const std::string& note = "");  ///< keys of the texts, at the lower edge
    void hideHint();

    // The end, in this order; each acts once.
    void ShowFinishedEffect();  ///< "Foam done!"; takes hand and hint away
    void reportFinished();      ///< the room ticks the operation off and saves
    void switchToNext();        ///< the room brings the next tool, and this one goes; calls what was left out above

private:
    void OnAudioMuteEvent(SoundLayer pLayer, bool pMute);
    void SendEventByStep() const;
    void tearDown();

    bool RegistOperate = false;
    bool reported = false, handedOver = false, tornDown = false;
    double StepTime = 0;  ///< of its start, on the real-time clock
    Tween handTimer;
    Ref<Node> hint;
};
