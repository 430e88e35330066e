/*
 * Runs the dashboard game that starts the engine: the tool opens the popup and waits until it is
 * gone. Press events only set EnablePress or start the engine; onFrame moves needle and strain up
 * or down, and crank ticks the lamps and decides on a miss. Shaking, vibration and sound follow
 * CurStrength. With IsCheck the key and onFrame stay out of it, and ShowCheckEffect drives needle
 * and lamps alone.
 */
#include "operations/ignition.h"
#include "core/game_data.h"
#include "framework/widgets/tip_message.h"

COMPONENT(ComOpeBaseIgnition);
COMPONENT(MiniGameEngineStartPopup);

namespace {
using enum OpeType;
constexpr OpeType lampOrder[] = {AddOil, GlassWater, ChangeAirChip, ChangeOilChip, AddElectricity, AntiFreeze};
constexpr float idleTime = 3;         // seconds before the hand shows
constexpr float silentStrain = 0.3f;  // of the starter alone

// Does not overshoot: from 5 towards 0 with a step of 2 it gives 3, and from 1 it gives 0. The
// step must not be negative.
float movedTowards(float value, float goal, float step) { return value + std::clamp(goal - value, -step, step); }

bool carNeeded(OpeType type) {
    const auto& car = GameData::CurCar;
    return car && std::ranges::any_of(car->AllOpeList, [type](const OpePtr& ope) { return ope->Type == type; });
}
}

Routine ComOpeBaseIgnition::StartMiniGame() {
    room()->releaseCamera();
    co_await room()->ChangeCamPos(room()->StartCamList[GameRepairRoomManager::wideView]);
    ProcessShowed();
    EnginePop = ZubDialogManager::CreatePopup<MiniGameEngineStartPopup>("_Popup/MiniGameEngineStartPopup");
    co_await gone(EnginePop);
    ShowFinishedEffect();
    reportFinished();
    co_await seconds(0.1);
    switchToNext();
}

void ComOpeBaseIgnition::ProcessDestroy() {
    if (EnginePop) EnginePop->node().destroy();
}

void MiniGameEngineStartPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    PointerTrans->angles.z = CurEulrZ = PointEulrZ.x;
    CarEngineAudioSource->mute = !GameData::EnableEffectMusic;
    createLamps();
    HandTip->Hide();
    BtnEngineStart->show(!IsCheck);
    if (IsCheck) return;
    ZubEvents::uiButtonPressEvent.add(this, &MiniGameEngineStartPopup::OnUiBtnPress);
    SetHandTipEnable(true);
    for (OpeType type : CheckOpeTypes) SetIconByType(type, Lamp::warning);
}

void MiniGameEngineStartPopup::createLamps() {
    // Each lamp is shown, but only those with work enter CheckOpeTypes; crank and ShowCheckEffect
    // go through them in this same order.
    for (OpeType type : lampOrder) {
        CheckImageDic[type] = createTemplate("_Popup/MiniGameEngineCheckItem", CheckItemRoot)->findBelow<Image>();
        SetIconByType(type, Lamp::normal);
        if (carNeeded(type)) CheckOpeTypes.push_back(type);
    }
}

void MiniGameEngineStartPopup::SetIconByType(OpeType pType, Lamp lamp) {
    // Indexed by Lamp, so the order must match that of the enum.
    const char* states[] = {"normal", "good", "warning"};
    CheckImageDic[pType]->sprite = formatText("_ope_check/ico_{0}_{1}", nameOf(pType), states[int(lamp)]);
}

void MiniGameEngineStartPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    if (IsCheck) ShowCheckEffect();
}

void MiniGameEngineStartPopup::SetHandTipEnable(bool pEnable) {
    HandTip->Hide();
    if (pEnable) tweenDelay(HandTip, idleTime).then([this] { HandTip->restOn(BtnEngineStart, {24, -36}); });
}

void MiniGameEngineStartPopup::OnUiBtnPress(const std::string& pName, bool pPress) {
    if (pName != BtnEngineStart->name || Success) return;
    bool wasCranking = std::exchange(EnablePress, pPress);  // not so after a miss, when the needle falls back
    // Letting go outside the green, or at any time with m_AutoFinish, is no miss: the needle falls
    // back and the hand returns after idleTime.
    if (!pPress && wasCranking && !m_AutoFinish && needleInGreen()) startEngine();
    else SetHandTipEnable(!pPress);
}

void MiniGameEngineStartPopup::onFrame() {
    if (!handleBackEvent || IsCheck) return;
    float time = world().clocks.frame;
    if (EnablePress) {
        crank(time);
    } else {
        CurEulrZ = movedTowards(CurEulrZ, PointEulrZ.x, EulrSubSpeed * time);
        CurStrength = movedTowards(CurStrength, 0, StrengthSubSpeed * time);
    }
    PointerTrans->angles.z = CurEulrZ;
    StartGlow->alpha = movedTowards(StartGlow->alpha, Success || (EnablePress && needleInGreen()), 12 * time);
    shake();
    // Comes after crank, which may have cleared EnablePress and the strain: a miss then stops the
    // engine in the same frame.
    HandlePower(time);
}

void MiniGameEngineStartPopup::crank(float time) {
    CurEulrZ = movedTowards(CurEulrZ, PointEulrZ.y, EulrAddSpeed * time);
    CurStrength = movedTowards(CurStrength, 1, StrengthAddSpeed * time);
    // The timer and the lamp index outlast a release and a miss, so lamps once good stay good.
    // With m_AutoFinish and no lamp to tick, the engine starts after the first CheckDuration.
    CheckTimer += time;
    if (CheckTimer > CheckDuration) {
        CheckTimer = 0;
        if (CurCheckIndex < CheckOpeTypes.size()) tickLamp(CheckOpeTypes[CurCheckIndex++]);
        if (m_AutoFinish && CurCheckIndex == CheckOpeTypes.size()) startEngine();
    }
    if (!Success && CurEulrZ < PointSuccessZ.y) ProcessLose();
}

Routine MiniGameEngineStartPopup::tickLamp(OpeType type) {
    SetIconByType(type, Lamp::normal);
    co_await seconds(0.2);
    SetIconByType(type, Lamp::good);
    Node* lamp = &CheckImageDic[type]->node();
    lamp->scale = vec3(1.3f);
    scaleTo(lamp, 1, 0.25f, Ease::backOut);
}

Routine MiniGameEngineStartPopup::startEngine() {
    // Success shuts out further presses and a miss during the delay, and keeps the glow lit while
    // the needle falls back.
    Success = true;
    EnablePress = false;
    SetHandTipEnable(false);
    co_await seconds(DelaySuccessTime);
    ClosePopup();
}

Routine MiniGameEngineStartPopup::ProcessLose() {
    EnablePress = false;
    CurStrength = 0;
    ZubTipMessage::Show("txt_ope_fail_again");
    InputLock noTouches;  // goes with the popup, which the back key may close meanwhile
    // Touches stay locked for as long as onFrame needs to bring the needle back: 60 degrees at 10
    // a second take 6 seconds.
    co_await seconds(std::abs(CurEulrZ - PointEulrZ.x) / EulrSubSpeed);
}

void MiniGameEngineStartPopup::shake() {
    if (world().clocks.game < ShakeTime) return;
    ShakeTime = world().clocks.game + ShakeDuration;
    auto& luck = world().random;
    vec2 offset{luck.between(ShakeVecX.x, ShakeVecX.y), luck.between(ShakeVecY.x, ShakeVecY.y)};
    DashboardTrans->position = vec3(offset * CurStrength, 0);
}

// With the default settings the engine catches once the strain passes 0.4, which is silentStrain
// plus MinimumKnobValue. Holding on charges Power by 2 a second, up to 10. After the release Power
// runs down, but the engine also stops as soon as the strain is back at 0.4.
void MiniGameEngineStartPopup::HandlePower(float time) {
    float knob = CurStrength - silentStrain;
    if (EnablePress && !engineRuns && knob > MinimumKnobValue) {
        engineRuns = true;
        ComOpeBase::vibrate(MaximumPowerDuration, knob, knob);
        CarEngineAudioSource->play();
    } else if (EnablePress) {
        Power = std::min(Power + time * ChargingSpeed, MaximumPowerDuration);
    } else if (engineRuns) {
        Power = std::max(Power - time, 0.0f);
        engineRuns = knob > MinimumKnobValue && Power > 0;
        if (engineRuns) ComOpeBase::vibrate(Power, knob, knob);
        else ComOpeBase::stopVibration();
    }
    // At full strain the knob is 0.7 and the level (0.7 - 0.1) / 0.9, about 0.67, which leads to a
    // volume of 0.33 and a pitch of 1.
    float level = engineRuns ? (knob - MinimumKnobValue) / (1 - MinimumKnobValue) : 0;
    CarSpeed = glm::mix(CarSpeed, level, std::min(time * LerpSpeed, 1.0f));
    CarEngineAudioSource->volume = 0.5f * CarSpeed;
    CarEngineAudioSource->pitch = 0.5f + 0.75f * CarSpeed;
}

Routine MiniGameEngineStartPopup::ShowCheckEffect() {
    handleBackEvent = false;
    // There and back last one CheckDuration longer than the lamps: three lamps at 0.5 s light up
    // at 0.5, 1 and 1.5 s, and the needle is home at 2 s.
    float oneWay = CheckDuration * float(CheckOpeTypes.size() + 1) / 2;
    Tween sweep = tween(this, PointEulrZ.x, PointEulrZ.y, oneWay, Ease::linear, [this](float angle) {
                      PointerTrans->angles.z = angle;
                  }).times(2, true);
    for (OpeType type : CheckOpeTypes) {
        co_await seconds(CheckDuration);
        SetIconByType(type, Lamp::warning);
    }
    co_await sweep;
    co_await seconds(0.25);
    handleBackEvent = true;
    ClosePopup();
}

void MiniGameEngineStartPopup::ClosePopup() {
    // The vibration may have been asked for as long as MaximumPowerDuration and could outlast the
    // popup.
    ComOpeBase::stopVibration();
    SetHandTipEnable(false);
    DashboardTrans->position = vec3(0);
    ZubPopupBase::ClosePopup();
}
