#pragma once
#include "core/popup_queue.h"
#include "framework/popups/back_key.h"
#include "framework/popups/dialog_manager.h"
#include <optional>

/// Base of every popup: it pops in, takes touches once fully shown, pops out and goes.
/// An override calls the base step where it wants what that does; this holds for the `on...` steps too.
class ZubPopupBase : public Component, public IBackEventLister {
public:
    Event<ZubPopupBase*> popupCloseEvent;  ///< its object is destroyed, whatever the cause
    SETTING(std::string, popupKey);        ///< its name in the popup events of the hub
    std::optional<ZubPopQue> PopQue;       ///< the queue entry that opened it, if one did

    BIND_OPTIONAL(Widget, bgCanvas);  ///< what dims the screen behind
    BIND(Widget, scaleParent);        ///< what fades, scales and takes touches
    SETTING(bool, useAlpha, true);
    SETTING(float, alphaTime, 0.3f);
    SETTING(Ease, alphaShowType, Ease::quadOut);
    SETTING(Ease, alphaHideType, Ease::quadOut);
    SETTING(bool, useScale, true);
    SETTING(float, scaleTime, 0.3f);
    SETTING(Ease, scaleShowType, Ease::backOut);
    SETTING(Ease, scaleHideType, Ease::backIn);
    SETTING(float, animTime);     ///< seconds of showing and of hiding; at least those of the tweens in use
    SETTING(bool, coversAtOnce);  ///< its ground stands from its creation: it may follow one whose ground has just gone
    bool handleBackEvent = false;  ///< fully shown: it takes touches and may be closed

    virtual void ProcessAwake();
    virtual void ProcessStart();  ///< in the frame after its creation: the opener has set the fields
    virtual void ProcessShowFinished();
    virtual void ClosePopup();
    virtual void ForceClosePopup();  ///< `ClosePopup`, but overrides are not even called unless it is fully shown
    virtual void DestroyPopup();     ///< the end of closing; skipped when a change of scene takes the popup along
    virtual void ShowPopAnim();
    virtual void HidePopAnim();
    virtual void CleanAssets() {}
    virtual void RemovePopupEvent();
    virtual void ClickChildBtn(std::string /*pName*/) {}  ///< every key inside that has no `press` of its own
    virtual void OnBtnClickEvent(std::string pBtnName);   ///< every key of the game
    bool ProcessBackKeyEvent() override;
    ACTIONS(ClosePopup, ForceClosePopup, ClickChildBtn);

    void setClosedByBackground(bool closes);  ///< whether a tap beside the popup closes it

    // Without these two a popup would block the screen unseen: override `ProcessAwake` and `ProcessStart` instead.
    void onCreate() final;
    void onFirstFrame() final;
    void onDestroy() override;

private:
    Ref<Widget> unfilled();
    bool poppingIn = false;  ///< or beyond that
};
