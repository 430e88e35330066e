/*
 * Holds the switches for sound and vibration and the two version labels. A switch flips its saved
 * option, applies it to the sound or vibration system, and then redraws and reports itself from
 * isOn, so the flip has to come first.
 */
#include "framework/buttons/small_buttons.h"
#include "config/global_settings.h"
#include "config/platform_config.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "engine/device/services.h"
#include "framework/device/vibration.h"
#include "framework/sound/sound_manager.h"

COMPONENT(ZubAudioToggleBtn);
COMPONENT(GameShakeToogleBtn);
COMPONENT(ZubVersionText);
COMPONENT(ZubVersionView);

bool fromText(const std::string& text, SoundLayer& value) {
    // Unknown text leaves the value untouched and returns false.
    if (text != "Music" && text != "Main" && text != "All") return false;
    value = text == "Music" ? SoundLayer::Music : text == "Main" ? SoundLayer::Main : SoundLayer::All;
    return true;
}

void SwitchButton::UpdateUis() {
    enableUi->show(isOn());
    disableUi->show(!isOn());
}

void SwitchButton::report(const std::string& event) const {
    Analytics::SendEventByDic(event, {{"Action", isOn() ? "on" : "off"}});
}

bool ZubAudioToggleBtn::isOn() const {
    // Only a Main key reads the effects option; a key for All shows the state of the music.
    return selfLayer == SoundLayer::Main ? GameData::EnableEffectMusic.get() : GameData::EnableBgMusic.get();
}

void ZubAudioToggleBtn::EnableAudio() {
    auto flip = [](auto& option, SoundLayer layer) {
        option = !option;
        // The option has been flipped by now, so its negation is the new mute state.
        ZubSoundManager::MuteSoundByLayer(layer, !option);
    };
    // A key for All passes both tests and flips each option by itself.
    if (selfLayer != SoundLayer::Main) flip(GameData::EnableBgMusic, SoundLayer::Music);
    if (selfLayer != SoundLayer::Music) flip(GameData::EnableEffectMusic, SoundLayer::Main);
}

void ZubAudioToggleBtn::OnBtnClickEvent() {
    EnableAudio();
    SetAudioUiStatus();
    report("Setting_popup_sound");
}

bool GameShakeToogleBtn::isOn() const { return GameData::EnableShake; }

void GameShakeToogleBtn::OnBtnClickEvent() {
    GameData::EnableShake = !GameData::EnableShake;
    GameVibrationTool::SetShakeToggle(GameData::EnableShake, true);
    UpdateUis();
    report("Setting_popup_vibration");
}

void ZubVersionText::onFirstFrame() { node().findBelow<Text>()->text = formatText("v {0}", deviceServices().version); }

// Blank until enough quick taps have been made.
void ZubVersionView::onFirstFrame() { node().findBelow<Text>()->text = ""; }

void ZubVersionView::OnBtnClickEvent() {
    double now = world().clocks.game;
    // The first tap of a series counts as 0, and each tap renews the time allowed for the next. As
    // the count must exceed TapCount, a value of 5 would take seven taps; a pause that is too long
    // starts again at 0.
    m_Count = m_TimeCount > now + Clocks::slack ? m_Count + 1 : 0;
    m_TimeCount = now + DurationCount;
    if (m_Count > TapCount) ShowVersionText();
}

void ZubVersionView::ShowVersionText() {
    auto& platform = PlatformConfig::Instance();
    node().findBelow<Text>()->text = formatText("v{0} build{1} {2} {3} {4} \n{5}", deviceServices().version,
                                                platform.VersionCode, platform.Publisher, platform.Chanel,
                                                GameData::AbtestValue.get(), GlobalSettingData::Instance().CommitId);
}
