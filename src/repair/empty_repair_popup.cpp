/*
 * Slides a character in, then grows the button that leads to the market. The button and the back
 * key both end in OnBtnClickEvent, which closes this popup and opens the next. handleBackEvent is
 * the shared lock: the closing clears it, and later taps are ignored.
 */
#include "core/events.h"
#include "framework/popups/popup.h"

namespace {
/// Pip says that there is no car to repair, and offers the way to the market.
class GameEmptyRepairPopup : public ZubPopupBase {
public:
    BIND(Node, RoleUi, GoBtn);
    SETTING(float, RoleShowPosX, -330);
    SETTING(float, RoleHidePosX, -1000);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        RoleUi->position.x = RoleHidePosX;
        GoBtn->scale = vec3(0);
    }

    void ProcessShowFinished() override {
        ZubPopupBase::ProcessShowFinished();
        comeIn();
    }

    bool ProcessBackKeyEvent() override {
        // Sends the same event as a tap on the button, but not while the entrance is still
        // playing.
        if (handleBackEvent && !m_InAnim) ZubEvents::uiButtonClickEvent(marketKey);
        return true;
    }

    void OnBtnClickEvent(std::string pBtnName) override {
        ZubPopupBase::OnBtnClickEvent(pBtnName);
        if (pBtnName != marketKey || !handleBackEvent) return;
        ClosePopup();
        openPopup("_Popup/GameCurViewPopup");
    }

    void ClosePopup() override {
        // The exchange lets one call through, so the exit cannot be started twice.
        if (std::exchange(handleBackEvent, false)) leave();
    }

private:
    static constexpr const char* marketKey = "EmptyToMarketBtn";
    static constexpr float moveTime = 0.3f;

    Routine comeIn() {
        m_InAnim = true;
        co_await moveXTo(RoleUi, RoleShowPosX, moveTime, Ease::backOut);
        co_await scaleTo(GoBtn, 1, moveTime, Ease::backOut);
        m_InAnim = false;
    }

    Routine leave() {
        // Not awaited, so the button shrinks while the character slides out.
        scaleTo(GoBtn, 0, moveTime, Ease::backIn);
        co_await moveXTo(RoleUi, RoleHidePosX, moveTime, Ease::backIn);
        HidePopAnim();
        co_await seconds(animTime);
        DestroyPopup();
    }

    bool m_InAnim = false;
};
COMPONENT(GameEmptyRepairPopup);
}
