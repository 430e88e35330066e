/*
 * Keeps three saved values in step with three sliders and asks the device for vibrations with
 * them. A moved slider writes its value and renews the texts, while showing the page goes the
 * other way, from the saved values to the sliders. Holding a button starts a long vibration that
 * its release stops, and each frame tells of the last request.
 */
#include "debug/cheats/vibration_page.h"
#include "core/events.h"
#include "engine/device/services.h"
#include "framework/device/vibration.h"

COMPONENT(VibrationPage);

namespace {
const Saved<float> ShakeTime{"ShakeTime", 0.5f}, ShakeIntensity{"ShakeIntensity", 0.6f},
    ShakeSharpness{"ShakeSharpness", 0.6f};
// How long a hold will last is unknown when it starts, so it asks for this much and the release
// cuts it short. A longer hold outlasts its vibration.
constexpr float longestHold = 8;  // seconds
}

void VibrationPage::shakeOnce() { GameVibrationTool::ShakeContinuous(ShakeIntensity, ShakeSharpness, ShakeTime); }

void VibrationPage::onCreate() {
    ZubEvents::uiButtonPressEvent.add(this, &VibrationPage::OnUiBtnPress);
    // `saved` is captured by reference, which works because the three values live as long as the
    // program. A local one would dangle.
    auto store = [this](Slider* slider, const Saved<float>& saved) {
        slider->onChange.add(this, [this, &saved](float value) {
            saved = value;
            showValues();
        });
    };
    store(ShakeTimeSlider, ShakeTime);
    store(ShakeIntensitySlider, ShakeIntensity);
    store(ShakeSharpnessSlider, ShakeSharpness);
}

void VibrationPage::onShow() {
    ShakeTimeSlider->value = ShakeTime;
    ShakeIntensitySlider->value = ShakeIntensity;
    ShakeSharpnessSlider->value = ShakeSharpness;
    showValues();
}

void VibrationPage::showValues() {
    ShakeTimeText->text = formatText("调整消息震动时间: {0:F3}", ShakeTime.get());
    ShakeIntensityText->text = formatText("调整震动强度: {0:F3}", ShakeIntensity.get());
    ShakeSharpnessText->text = formatText("调整震动锐度: {0:F3}", ShakeSharpness.get());
}

void VibrationPage::OnUiBtnPress(const std::string& pName, bool pPressed) {
    if (pName != "ShakeLoop") return;
    if (pPressed) GameVibrationTool::ShakeContinuous(ShakeIntensity, ShakeSharpness, longestHold);
    else GameVibrationTool::StopShakeCon();
}

void VibrationPage::onFrame() {
    const DeviceServices& device = deviceServices();
    // `back()` needs an entry, so the text stays as it is until the first request.
    if (device.vibrations.empty()) return;
    const Vibration& last = device.vibrations.back();
    AskedText->text = formatText("{0}: {1:F2} s\nintensity {2:F2}, sharpness {3:F2}",
                                 device.vibrating() ? "Running" : "Last", last.seconds, last.intensity, last.sharpness);
}
