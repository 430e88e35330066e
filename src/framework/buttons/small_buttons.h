#pragma once
#include "core/events.h"
#include "framework/buttons/button.h"

bool fromText(const std::string& text, SoundLayer& value);

/// A key with two looks, for an option that is on or off.
class SwitchButton : public ZubCommButtonView {
public:
    BIND(Node, enableUi, disableUi);

    virtual bool isOn() const = 0;
    void UpdateUis();
    void onFirstFrame() override { UpdateUis(); }

protected:
    void report(const std::string& event) const;  ///< to analytics, with the new state
};

/// Switches the music or the effects on and off. For `All` it flips both, and shows the music's state.
class ZubAudioToggleBtn : public SwitchButton {
public:
    SETTING(SoundLayer, selfLayer, SoundLayer::Music);

    bool isOn() const override;
    void SetAudioUiStatus() { UpdateUis(); }
    void EnableAudio();
    void OnBtnClickEvent() override;
};

/// Switches vibration on and off.
class GameShakeToogleBtn : public SwitchButton {
public:
    bool isOn() const override;
    void OnBtnClickEvent() override;
};

/// On a text: shows the version of the game.
class ZubVersionText : public Component {
public:
    void onFirstFrame() override;
};

/// An empty text that tells all about the build after a quick series of taps.
class ZubVersionView : public ZubCommButtonView {
public:
    SETTING(int, TapCount, 7);
    SETTING(float, DurationCount, 0.6f);  ///< seconds between two taps of a series, at most

    void ShowVersionText();
    void OnBtnClickEvent() override;
    void onFirstFrame() override;

private:
    double m_TimeCount = 0;  ///< the series lasts until this game time
    int m_Count = 0;
};
