/*
 * Turns kinds of touch feedback, single knocks and whole patterns into calls of the device's
 * vibrator. Single vibrations go straight to the device, while `PlayVibration` hands a waveform to
 * a routine on a component under the root, which sends one step after another. `switchedOn` is
 * shared by them and is asked again before each step of a pattern. Waveforms may come from AHAP
 * text or from the presets of a configuration that is read once.
 */
#include "framework/device/vibration.h"
#include "config/platform_config.h"
#include "core/game_data.h"
#include "engine/device/services.h"

namespace {
constexpr float strongest = 255;

// The values are seconds, intensity and sharpness, in this order. `None` gives an empty vibration,
// which `ShakeByType` never sends.
Vibration feelOf(HapticType type) {
    switch (type) {
    case HapticType::Selection: return {0.02f, 0.3f, 0.8f};
    case HapticType::Success: return {0.12f, 0.7f, 0.6f};
    case HapticType::Warning: return {0.16f, 0.8f, 0.4f};
    case HapticType::Failure: return {0.3f, 1, 0.5f};
    case HapticType::LightImpact: return {0.02f, 0.35f, 0.5f};
    case HapticType::MediumImpact: return {0.04f, 0.65f, 0.5f};
    case HapticType::HeavyImpact: return {0.08f, 1, 0.5f};
    case HapticType::RigidImpact: return {0.02f, 1, 1};
    case HapticType::SoftImpact: return {0.08f, 0.35f, 0.1f};
    case HapticType::None: break;
    }
    return {};
}

// These four types mirror the nesting of an AHAP text, and their members are named after its keys,
// so renaming one would lose its values.
struct AhapPoint {
    double Time = 0, ParameterValue = 0;
    MEMBERS(Time, ParameterValue);
};
struct AhapCurve {
    std::string ParameterID;
    std::vector<AhapPoint> ParameterCurveControlPoints;
    MEMBERS(ParameterID, ParameterCurveControlPoints);
};
// An element whose `ParameterID` stays empty is passed over by `AHAPtoRumbleWaveForm`.
struct AhapElement {
    AhapCurve ParameterCurve;
    MEMBERS(ParameterCurve);
};
struct Ahap {
    std::vector<AhapElement> Pattern;
    MEMBERS(Pattern);
};
}

GameVibrationTool& GameVibrationTool::Instance() {
    if (!m_Instance) m_Instance = world().root().addChild("GameVibrationTool")->add<GameVibrationTool>();
    return *m_Instance;
}

void GameVibrationTool::SetShakeToggle(bool pEnable, bool pShake) {
    switchedOn = true;  // the warning is the last thing felt
    if (pShake) ShakeByType(pEnable ? HapticType::Success : HapticType::Warning);
    switchedOn = pEnable;
}

void GameVibrationTool::ShakeContinuous(float pIntensity, float pSharpness, float pTime) {
    if (PlatformConfig::Instance().Device != DeviceType::Android) {
        if (switchedOn) deviceServices().vibrate({pTime, pIntensity, pSharpness});
    } else if (GameData::EnableShake) {
        // That vibrator knows whole milliseconds and 256 strengths, and no sharpness.
        int amplitude = truncateToInt(Remap(pIntensity, 0, 1, 0, strongest));
        // Both values are cut down, not rounded: 0.0125 seconds become 12 milliseconds, and an
        // intensity of 0.5 becomes 127, sent as 127 / 255, about 0.498.
        deviceServices().vibrate({float(truncateToInt(pTime * 1000)) / 1000, float(amplitude) / strongest});
    }
}

void GameVibrationTool::StopShakeCon() {
    // Ends a pattern in progress, which would otherwise go on with its next step. `m_Instance` is
    // used directly, so that stopping does not create the component.
    if (m_Instance) m_Instance->stopRoutines();
    deviceServices().stopVibration();
}

void GameVibrationTool::ShakeByType(HapticType pType) {
    if (switchedOn && pType != HapticType::None) deviceServices().vibrate(feelOf(pType));
}

void GameVibrationTool::ShakeByParas(float intensity, float sharpness) {
    if (switchedOn) deviceServices().vibrate({feelOf(HapticType::LightImpact).seconds, intensity, sharpness});
}

void GameVibrationTool::PlayVibration(const RumbleWaveForm& pAsset) {
    // Without this, the steps of an earlier pattern would mix with those of the new one.
    StopShakeCon();
    Instance().playSteps(pAsset);
}

// The waveform is taken by value because the routine goes on after the caller has returned.
Routine GameVibrationTool::playSteps(RumbleWaveForm form) {
    for (size_t step = 0; step < form.Pattern.size() && switchedOn; ++step) {
        // A motor with fewer entries than there are steps rests in the remaining ones.
        auto share = [step](const std::vector<int>& motor) {
            return step < motor.size() ? motor[step] / strongest : 0;
        };
        float length = float(form.Pattern[step]) / 1000;
        // Steps without a length are skipped, such as the one that a curve starting at time 0
        // yields first.
        if (length <= 0) continue;
        deviceServices().vibrate({length, share(form.LowFrequencyAmplitudes), share(form.HighFrequencyAmplitudes)});
        co_await realSeconds(length);
    }
}

RumbleWaveForm GameVibrationTool::AHAPtoRumbleWaveForm(const std::string& AHAPasString, float intensityMultiplier,
                                                       float sharpnessMultiplier) {
    Ahap pattern;
    fromJson(AHAPasString, pattern, "a haptic pattern");
    RumbleWaveForm form;
    double previousTime = 0;
    for (auto& [curve] : pattern.Pattern) {
        bool intensity = curve.ParameterID == "HapticIntensityControl";
        if (!intensity && curve.ParameterID != "HapticSharpnessControl") continue;
        auto& motor = intensity ? form.LowFrequencyAmplitudes : form.HighFrequencyAmplitudes;
        float multiplier = intensity ? intensityMultiplier : sharpnessMultiplier;
        for (auto& point : curve.ParameterCurveControlPoints) {
            // Points hold absolute times, but steps need lengths: points at 0, 0.25 and 0.75
            // seconds give 0, 250 and 500 milliseconds. `std::exchange` returns the previous time
            // while storing the new one.
            form.Pattern.push_back(truncateToInt((point.Time - std::exchange(previousTime, point.Time)) * 1000));
            motor.push_back(truncateToInt(point.ParameterValue * multiplier * strongest));
        }
    }
    return form;
}

const GameVibrationConfig* GameVibrationConfig::Instance() {
    static ClassWide<std::shared_ptr<GameVibrationConfig>> loaded;
    const std::string name = "GameVibrationConfig.json";
    // While nothing has been loaded, each call tries the file again; after a success the same
    // object is returned.
    if (std::string text; !*loaded && resources().read(name, text)) fromJson(text, *loaded, name);
    return loaded->get();
}

void GameVibrationConfig::InitForRunning() {
    // The dictionary holds copies, so a later change in `AllItems` does not reach it.
    for (auto& preset : AllItems)
        if (!PresetItemDic.find(preset.Name)) PresetItemDic[preset.Name] = preset;
}
