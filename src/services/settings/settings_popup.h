#pragma once
#include "framework/popups/popup.h"

/// The settings. Its switches, links and panels do their own work; the popup reports the taps and leads on.
class GameSettingPopup : public ZubPopupBase {
public:
    static inline const Saved<int> PopupShowCount{"SettingPopupShowCount"};
    BIND(Node, PolicyPanel);
    BIND(Node, Panels);  ///< all that opens above the settings themselves

    void ProcessStart() override;
    void HidePopAnim() override;
    void ClickChildBtn(std::string pName) override;
};

/// Tells that today's videos have been used up.
class GameRVFullTipPopup : public ZubPopupBase {
public:
    BIND(Text, TitleCountText, DesCountText);

    void ProcessStart() override;
};
