#pragma once
#include "engine/data/json.h"
#include "engine/engine.h"

enum class HapticType {
    Selection,
    Success,
    Warning,
    Failure,
    LightImpact,
    MediumImpact,
    HeavyImpact,
    RigidImpact,
    SoftImpact,
    None
};

/// A vibration in steps: how long each lasts, in milliseconds, and the strength of two motors, 0 to 255.
struct RumbleWaveForm {
    std::vector<int64_t> Pattern;
    std::vector<int> LowFrequencyAmplitudes, HighFrequencyAmplitudes;
    MEMBERS(Pattern, LowFrequencyAmplitudes, HighFrequencyAmplitudes);
};

/// What the player feels. Intensity and sharpness go from 0 to 1; a new vibration replaces the running one.
///     GameVibrationTool::ShakeContinuous(0.6f, 0.6f, 8);      ...      GameVibrationTool::StopShakeCon();
class GameVibrationTool : public Component {
public:
    /// Lets vibrations through or not. With `pShake` the player feels the change.
    static void SetShakeToggle(bool pEnable, bool pShake);

    static void ShakeContinuous(float pIntensity, float pSharpness, float pTime);
    static void StopShakeCon();

    static void ShakeByType(HapticType pType);
    static void ShakeSoft() { ShakeByType(HapticType::SoftImpact); }
    static void ShakeSuccess() { ShakeByType(HapticType::Success); }
    static void ShakeMedium() { ShakeByType(HapticType::MediumImpact); }
    static void ShakeHeavy() { ShakeByType(HapticType::HeavyImpact); }
    static void ShakeByParas(float intensity, float sharpness);  ///< one short knock
    static void PlayVibration(const RumbleWaveForm& pAsset);

    /// From the curves of a pattern in the AHAP format; empty when the text is no JSON.
    static RumbleWaveForm AHAPtoRumbleWaveForm(const std::string& AHAPasString, float intensityMultiplier,
                                               float sharpnessMultiplier);
    static float Remap(float x, float A, float B, float C, float D) { return (x - A) / (B - A) * (D - C) + C; }

private:
    static GameVibrationTool& Instance();  // steps through patterns; made at its first use, and outlives scenes
    Routine playSteps(RumbleWaveForm form);

    static inline Ref<GameVibrationTool> m_Instance;
    static inline ClassWide<bool> switchedOn{true};
};

/// Vibrations by name, from "GameVibrationConfig.json".
struct GameVibrationConfig {
    struct Preset {
        std::string Name, AHAP;
        RumbleWaveForm Rumble;
        MEMBERS(Name, AHAP, Rumble);
    };
    static constexpr float ComIntensity = 0.9f, ComSharpness = 0.3f, ComDuration = 0.01f;

    static const GameVibrationConfig* Instance();  ///< null in a build without that file

    std::vector<Preset> AllItems;
    OrderedMap<std::string, Preset> PresetItemDic;  ///< of two with one name, the first

    MEMBERS(AllItems);
    void afterReading() { InitForRunning(); }
    void InitForRunning();
};
