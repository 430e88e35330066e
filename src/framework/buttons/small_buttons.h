#pragma once
#include "core/events.h"
#include "framework/buttons/button.h"

bool fromText(const std::string& text, SoundLayer& value);

/// Switches the music or the effects on and off. For `All` it flips both, and shows the music's state.
class ZubAudioToggleBtn : public ZubCommButtonView {
public:
    SETTING(SoundLayer, selfLayer, SoundLayer::Music);
    BIND(Node, enableUi, disableUi);

    void SetAudioUiStatus();
    void EnableAudio();
    void OnBtnClickEvent() override;
    void onFirstFrame() override { SetAudioUiStatus(); }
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
