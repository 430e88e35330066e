#pragma once
#include "framework/popups/popup.h"
#include "repair/tool.h"
#include <map>

/// The dashboard on which the engine is started: hold the key, and let go while the needle is in the green.
/// All angles fall from rest to end. However it closes, the engine counts as started.
class MiniGameEngineStartPopup : public ZubPopupBase {
public:
    SETTING(bool, IsCheck);       ///< no game: the needle sweeps once while the warning lamps light up
    SETTING(bool, m_AutoFinish);  ///< no timing: the engine starts when all lamps have turned good
    BIND(Node, DashboardTrans, BtnEngineStart, PointerTrans, CheckItemRoot);
    BIND(Widget, StartGlow);  ///< lit while letting go would start the engine
    BIND(ComHandTip, HandTip);
    BIND(AudioSource, CarEngineAudioSource);

    SETTING(vec2, PointEulrZ);         ///< the needle's angles: at rest, at its end
    SETTING(vec2, PointSuccessZ);      ///< where the green begins and ends
    SETTING(float, EulrAddSpeed, 10);  ///< degrees a second
    SETTING(float, EulrSubSpeed, 10);
    SETTING(float, StrengthAddSpeed, 1);  ///< strain, from 0 to 1, a second
    SETTING(float, StrengthSubSpeed, 1);
    SETTING(vec2, ShakeVecX);  ///< range of the dashboard's shaking at full strain
    SETTING(vec2, ShakeVecY);
    SETTING(float, ShakeDuration, 0.1f);
    SETTING(float, CheckDuration, 0.5f);  ///< seconds of holding for each lamp
    SETTING(float, DelaySuccessTime, 0.5f);
    SETTING(float, MinimumKnobValue, 0.1f);  ///< the engine catches this far above a strain of 0.3
    SETTING(float, MaximumPowerDuration, 10);
    SETTING(float, ChargingSpeed, 2);
    SETTING(float, LerpSpeed, 3);

    float CurEulrZ = 0;
    bool Success = false;
    bool needleInGreen() const { return CurEulrZ > PointSuccessZ.y && CurEulrZ < PointSuccessZ.x; }

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClosePopup() override;
    void onFrame() override;

private:
    enum class Lamp { normal, good, warning };
    void createLamps();
    void SetIconByType(OpeType pType, Lamp lamp);
    void SetHandTipEnable(bool pEnable);
    void OnUiBtnPress(const std::string& pName, bool pPress);
    void crank(float time);
    Routine tickLamp(OpeType type);
    Routine startEngine();
    Routine ProcessLose();
    void shake();
    void HandlePower(float time);
    Routine ShowCheckEffect();

    std::vector<OpeType> CheckOpeTypes;  ///< the lamps that this car has work for
    std::map<OpeType, Ref<Image>> CheckImageDic;
    size_t CurCheckIndex = 0;
    float CheckTimer = 0, CurStrength = 0;
    double ShakeTime = 0;
    bool EnablePress = false, engineRuns = false;
    float CarSpeed = 0;  ///< loudness of the engine, 0 to 1
    float Power = 0;     ///< seconds that it may run on after the key is let go
};

/// The last operation of a repair: opens the dashboard and is done when that has gone.
class ComOpeBaseIgnition : public ComOpeBase {
public:
    Ref<MiniGameEngineStartPopup> EnginePop;

    void ShowTool() override { StartMiniGame(); }
    void ProcessDestroy() override;

private:
    Routine StartMiniGame();
};
