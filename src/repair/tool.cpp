/*
 * Runs the life that all repair tools share. Create builds the tool's object, checks it against
 * the car and calls InitAssets; ProcessStart then lets the finger in. A played operation ends
 * through switchToNext, a skipped one through abandon. RegistOperate gates the input, while
 * reported, handedOver and tornDown are only ever set, so each ending step acts once whichever
 * path comes first.
 */
#include "repair/tool.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/tables/progress_tables.h"
#include "framework/device/vibration.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"

namespace {
// The table's name comes first; a type without a row falls back to a fixed word for Ignition, or
// to the name of its enum value.
std::string nameForAnalytics(OpeType type) {
    if (auto row = GameData::AllCarPreparingTypeGLDDic.find(int(type))) return row->defaultName;
    return type == OpeType::Ignition ? "打火" : nameOf(type);
}
}

Ref<ComOpeBase> ComOpeBase::Create(CarPtr pCar, OpePtr pOpe, Node* pParent) {
    auto object = createIfExists("_OpeTool/Ope_Tool_" + nameOf(pOpe->Type), pParent);
    if (!object) return nullptr;
    auto tool = object->find<ComOpeBase>();
    tool->SelfCar = pCar;
    tool->SelfOpe = pOpe;
    tool->CurStep = 0;
    if (!tool->canWorkOn(*GameCarHandler::CurCarHandler)) {
        // Set by hand because InitAssets has not run: onDestroy would otherwise call
        // ProcessDestroy on a tool that was never set up.
        tool->tornDown = true;
        object->hide();
        object->destroy();
        return nullptr;
    }
    tool->InitAssets();
    return tool;
}

void ComOpeBase::InitAssets() {
    if (!MoveRoot) MoveRoot = node().children().empty() ? Ref<Node>(&node()) : node().child(0);
    if (!SelfAudio) SelfAudio = node().findOrAdd<AudioSource>();
    // Needs MoveRoot, so it comes after the line that settles it.
    if (!EffectAudio) EffectAudio = MoveRoot->findOrAdd<AudioSource>();
    // The event below tells only of later changes, so the present setting is applied here, once
    // both sources exist.
    OnAudioMuteEvent(SoundLayer::Main, !GameData::EnableEffectMusic);
    ZubEvents::muteAudiEvent.add(this, &ComOpeBase::OnAudioMuteEvent);
    MainCam = room()->MainCam;
    CurCarHandler = GameCarHandler::CurCarHandler;
    HandTipAnim = create<ComHandTip>("ComHandTip", &node());
    HandTipAnim->Hide();
}

void ComOpeBase::OnAudioMuteEvent(SoundLayer pLayer, bool pMute) {
    if (pLayer != SoundLayer::Main) return;
    for (auto& source : node().findAll<AudioSource>()) source->mute = pMute;
    if (EffectAudio) EffectAudio->mute = pMute;  // it travels with MoveRoot, which may hang in the car
}

// The handlers stay subscribed after the game is over, hence the check of RegistOperate at each
// event. StepTime starts the duration that analytics gets.
void ComOpeBase::ProcessStart() {
    auto touches = GameManager::Instance->OperationControl;
    touches->OnDragEvent.add(this, [this](int state, const Pointer& pointer) {
        if (RegistOperate) ProcessDrag(state, pointer);
    });
    touches->OnPressEvent.add(this, [this](bool down, const Pointer& pointer) {
        if (RegistOperate) ProcessPress(down, pointer);
    });
    RegistOperate = true;
    StepTime = world().clocks.real;
}

void ComOpeBase::ProcessShowed() { ZubEvents::OpeToolShowedAc(); }

// With the default offset of 100, a finger at y 300 puts the head at y 400, so the finger does not
// cover it.
void ComOpeBase::ProcessMovePos(vec2 pScreenPos) {
    CurScreenPos = {pScreenPos.x, pScreenPos.y + OffsetScreenY, PosZ};
    setWorldPosition(MoveRoot, MainCam->toWorld(CurScreenPos, PosZ));
}

void ComOpeBase::ShowHandTip(bool pEnable, float pDelay) {
    // Drops a hand that is still waiting for its delay; without this it would appear after a later
    // call to hide it.
    handTimer.cancel();
    if (!HandTipAnim) return;
    if (pEnable) {
        handTimer = tweenDelay(HandTipAnim, pDelay).then([this] { placeHandTip(); });
        return;
    }
    HandTipAnim->Hide();
    onHandTipHidden();
}

// A first hint pops in. One that replaces another gets no entrance, and only swells from 0.92 to
// full size.
void ComOpeBase::showHint(const std::string& text, const std::string& note) {
    const bool replaces = bool(hint);
    if (replaces) hint->destroy();
    hint = createTemplate("_OpeTool/ToolHint", &node(),
                          {{"text", text}, {"note", note}, {"enter", replaces ? "" : "pop"}});
    if (!replaces) return;
    hint->child(0)->scale = vec3(0.92f);  // in the same place: only a nod
    scaleTo(hint->child(0), 1, 0.25f, Ease::backOut);
}

void ComOpeBase::hideHint() {
    if (!hint) return;
    fadeTo(hint->find<Widget>(), 0, 0.15f).then([leaving = hint] { leaving->destroy(); });
    // Forgotten at once, while the old hint still fades: a showHint within those 0.15 s makes a
    // new one, and the callback destroys only the one it captured.
    hint = nullptr;
}

void ComOpeBase::vibrate(float seconds, float intensity, float sharpness) {
    GameVibrationTool::ShakeContinuous(intensity, sharpness, seconds);
}

void ComOpeBase::stopVibration() { GameVibrationTool::StopShakeCon(); }

void ComOpeBase::ShowFinishedEffect() {
    ShowHandTip(false);
    hideHint();
    ShowFinishedTip(operationDone);
}

// pType is the index of a child, so the dialog's children must stand in the order of FinishedTip.
// The message grows for 0.3 s, stays until 1 s, then swells and fades until the dialog is
// destroyed at 1.3 s.
void ComOpeBase::ShowFinishedTip(int pType) {
    auto tip = ZubDialogManager::CreateNewDialog("_Popup/GameOpeFinishedTip", false, false);
    auto message = tip->child(pType);
    message->show();
    if (pType == operationDone) {
        // The operation comes from the room's current tool, as this method is static; with
        // operationDone there must be one.
        message->findBelow<Text>()->text = "ui_ope_done_" + nameOf(room()->CurOpeBase->SelfOpe->Type);
        playSound("_Sounds/LevleUp_01");
    }
    message->scale = vec3(0);
    scaleTo(message, 1, 0.3f, Ease::backOut);
    scaleTo(message, 2, 0.3f).delay(1);
    fadeTo(tip->find<Widget>(), 0, 0.3f, Ease::quadIn).delay(1);
    tip->find<Widget>()->after(1.3f, [tip] { tip->destroy(); });
}

void ComOpeBase::reportFinished() {
    if (!std::exchange(reported, true)) ZubEvents::OpeToolFinishedAc(SelfCar, SelfOpe);
}

void ComOpeBase::ProcessFinished() {
    // Ends here for a tool that never started or has finished already, so analytics hears of each
    // start at most once.
    if (!std::exchange(RegistOperate, false)) return;
    ShowHandTip(false);
    HandTipAnim->node().destroy();
    SendEventByStep();
}

// The step counts from one: index 2 in a list of 5 is sent as "3/5". The index is the room's, so
// this has to run before SwitchNextOpeAc moves on.
void ComOpeBase::SendEventByStep() const {
    auto duration = float(world().clocks.real - StepTime);
    Analytics::SendEventByDic(
        "Repair_car", {{"Car_name", SelfCar->configuration().defaultName},
                       {"Car_ID", SelfCar->Type},
                       {"Duration", formatText("{0}", duration)},
                       {"Repair_step", formatText("{0}/{1}", room()->CurOpeIndex + 1, SelfCar->AllOpeList.size())},
                       {"Repair_name", nameForAnalytics(SelfOpe->Type)}});
}

void ComOpeBase::switchToNext() {
    if (std::exchange(handedOver, true)) return;
    reportFinished();
    // Named with its class, so an override is not run from here. It does nothing if the tool has
    // finished before.
    ComOpeBase::ProcessFinished();
    ZubEvents::SwitchNextOpeAc();
    node().destroy();
}

// Both flags are set first, so nothing called below can still report or bring the next tool.
// Tweens are cancelled before processSkipped gives parts back, or they could go on moving them.
void ComOpeBase::abandon() {
    reported = handedOver = true;
    cancelTweensBelow(&node());
    processSkipped();
    tearDown();
    node().hide();  // which stops its routines and sounds in this very frame
    node().destroy();
}

void ComOpeBase::onDestroy() { tearDown(); }

// Reached from abandon and again from onDestroy; the flag lets ProcessDestroy run only the first
// time.
void ComOpeBase::tearDown() {
    if (std::exchange(tornDown, true)) return;
    RegistOperate = false;
    stopVibration();
    ProcessDestroy();
}
