#pragma once
#include "framework/popups/popup.h"

/// The settings. Its switches, links and panels do their own work; the popup reports the taps and leads on.
class GameSettingPopup : public ZubPopupBase {
public:
    static inline const Saved<int> PopupShowCount{"SettingPopupShowCount"};
    BIND(Node, PolicyPanel, AvatarPanel);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    bool ProcessBackKeyEvent() override;  ///< ends what is open above the settings first
};

/// Tells that today's videos have been used up.
class GameRVFullTipPopup : public ZubPopupBase {
public:
    BIND(Text, TitleCountText, DesCountText);

    void ProcessStart() override;
};
