#pragma once
#include "engine/engine.h"

/// Every key of the game. A click plays a sound, calls the template's `press` (without one, `ClickChildBtn` of the
/// nearest component above that has it), tells its name to the hub, and then raises `OnClickAc`.
class ZubCommButtonView : public Touchable {
public:
    Event<> OnClickAc;
    Event<ZubCommButtonView*> OnClickWithBtnAc;

    SETTING(bool, handleButtonClick, true);  ///< false: clicks only make their sound
    SETTING(bool, handleEvent, true);        ///< false: neither `press` nor `ClickChildBtn` is called
    SETTING(bool, handleNameSignal, true);   ///< false: the hub hears neither clicks nor presses
    SETTING(std::string, buttonName);        ///< what the hub is told; the node's name unless set
    SETTING(bool, handleScale, true);        ///< it swells by `grows` while pressed
    SETTING(std::string, toImage);           ///< shown while pressed, by an `Image` on the same node
    SETTING(bool, handleAudio, true);
    SETTING(std::string, audioName, "_Sounds/click_001");
    SETTING(bool, opensNothing);          ///< it clicks also if another key has been pressed since, as two thumbs do
    SETTING(float, ClickCoolDown, 0.1f);  ///< real seconds, so that a key also works in a pause
    SETTING(bool, EnableByDebugMode);     ///< shown in debug builds only
    BIND_OPTIONAL(Node, TargetRoots);     ///< what that shows or hides; the key itself unless it holds such a node

    const std::string& name() const { return buttonName.empty() ? node().name : buttonName; }
    /// Looks disabled and ignores clicks, or the reverse.
    void setUsable(bool usable);

    virtual void ProcessAwake();
    virtual void ProcessDestroy() {}
    virtual void OnButtonClick();  ///< the click without its sound
    virtual void OnBtnClickEvent() {}
    virtual void OnBtnPressEvent(bool /*pDown*/) {}

    void onCreate() override { ProcessAwake(); }
    void onDestroy() override { ProcessDestroy(); }
    void tap() override;
    void pressed(bool down) override;

private:
    void HandleButtonClickEvent(const std::string& pName);

    double ClickTimer = 0;  ///< clicks before this real time are refused
    vec3 recordScale{1};
    std::string recorImage;
};

/// A key that opens a popup.
class ZubCommShowPopupBtn : public ZubCommButtonView {
public:
    SETTING(std::string, PopupName);
    SETTING(bool, NoParent);
    SETTING(bool, AddToDialogList, true);

    void OnBtnClickEvent() override;
};
