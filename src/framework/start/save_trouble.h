#pragma once
#include "framework/popups/popup.h"

/// Names the folder that takes nothing, and why. Only a key of its own closes it: the player must not miss it, and a
/// key that closes all popups means others.
class SaveTroublePopup : public ZubPopupBase {
public:
    BIND(Text, ReasonText, FolderText);

    void ProcessStart() override;
    void RemovePopupEvent() override {}
    void OnBtnClickEvent(std::string) override {}
    bool ProcessBackKeyEvent() override { return true; }
};

/// Asks the player who closes the window all the same. Meanwhile the game stands still, a race included.
class QuitUnsavedPopup : public SaveTroublePopup {
public:
    void leave();
    ACTIONS(leave);

    void onFrame() override;
    void onDestroy() override;

private:
    std::optional<float> paceBefore;  ///< of the game's clock
};
