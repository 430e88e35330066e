#pragma once
#include "engine/engine.h"

/// The cheat panel's page for trying vibrations. It tells what the device was asked for, since a desktop keeps still.
class VibrationPage : public Component {
public:
    BIND(Slider, ShakeTimeSlider, ShakeIntensitySlider, ShakeSharpnessSlider);
    BIND(Text, ShakeTimeText, ShakeIntensityText, ShakeSharpnessText, AskedText);

    static void shakeOnce();

    void onCreate() override;
    void onShow() override;
    void onFrame() override;

private:
    void OnUiBtnPress(const std::string& pName, bool pPressed);
    void showValues();
};
