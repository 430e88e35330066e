#include "framework/popups/popup.h"
#include "core/events.h"
#include "framework/buttons/button.h"
#include "framework/game/game_manager.h"

COMPONENT(ZubPopupBase);

static int popupsOpened = 0;

void ZubPopupBase::onCreate() {
    if (useAlpha) animTime = std::max(animTime, alphaTime);
    if (useScale) animTime = std::max(animTime, scaleTime);
    if (scaleParent) scaleParent->takesInput = false;
    if (auto root = node().find<Widget>()) root->arrival = ++popupsOpened;
    if (auto content = unfilled()) content->alpha = 0;
    ProcessAwake();
}

/// What is not to be seen until it starts, or one picture would show it at full size.
Ref<Widget> ZubPopupBase::unfilled() { return coversAtOnce ? scaleParent : node().find<Widget>(); }

void ZubPopupBase::ProcessAwake() { ZubEvents::uiButtonClickEvent.add(this, &ZubPopupBase::OnBtnClickEvent); }

void ZubPopupBase::onFirstFrame() {
    if (auto content = unfilled()) content->alpha = 1;
    ZubEvents::popupShowedEvent(popupKey);
    ZubBackEventService::AddListener(this);
    ZubEvents::removeClosedEvent.add(this, &ZubPopupBase::RemovePopupEvent);
    try {
        ProcessStart();
    } catch (...) {
        if (!poppingIn) node().destroy();  // it would never take touches, and so never close
        throw;
    }
}

void ZubPopupBase::ProcessStart() {
    ShowPopAnim();
    after(animTime, [this] { ProcessShowFinished(); });
    poppingIn = true;
}

void ZubPopupBase::ShowPopAnim() {
    if (bgCanvas) bgCanvas->alpha = 1;
    if (useAlpha) {
        scaleParent->alpha = 0;
        fadeTo(scaleParent, 1, alphaTime, alphaShowType);
    }
    if (useScale) {
        scaleParent->node().scale = vec3(0);
        scaleTo(&scaleParent->node(), 1, scaleTime, scaleShowType);
    }
}

void ZubPopupBase::ProcessShowFinished() {
    handleBackEvent = true;
    scaleParent->takesInput = true;
}

void ZubPopupBase::ClosePopup() {
    if (!handleBackEvent) return;
    ZubEvents::popupClosedEvent(popupKey);
    scaleParent->takesInput = false;
    handleBackEvent = false;
    // On the way to another room it stays until it is covered: without its ground, the old room would flash up. Whoever
    // closes it may call for that room just after.
    after(0, [this] {
        if (!GameManager::curtainFalls) HidePopAnim();
    });
    after(animTime, [this] { DestroyPopup(); });
}

void ZubPopupBase::HidePopAnim() {
    if (bgCanvas) bgCanvas->alpha = 0;
    if (useAlpha) fadeTo(scaleParent, 0, alphaTime, alphaHideType);
    if (useScale) scaleTo(&scaleParent->node(), 0, scaleTime, scaleHideType);
}

void ZubPopupBase::DestroyPopup() {
    CleanAssets();
    node().destroy();
    ZubEvents::popupDestroyedEvent(popupKey);
}

void ZubPopupBase::onDestroy() {
    popupCloseEvent(this);
    ZubBackEventService::RemoveListener(this);
}

void ZubPopupBase::ForceClosePopup() {
    if (handleBackEvent) ClosePopup();
}

void ZubPopupBase::RemovePopupEvent() { ForceClosePopup(); }

void ZubPopupBase::OnBtnClickEvent(std::string pBtnName) {
    // A popup that has stepped aside, as the phone does during a job, takes no touches and must stay.
    // optional: a popup may have such a key beside its own
    if (pBtnName == "BaseClosePop" && scaleParent && scaleParent->takesInput) ForceClosePopup();
}

bool ZubPopupBase::ProcessBackKeyEvent() {
    ForceClosePopup();
    return true;
}

void ZubPopupBase::setClosedByBackground(bool closes) {
    if (!bgCanvas) return;
    if (auto button = bgCanvas->node().find<ZubCommButtonView>()) button->handleButtonClick = closes;
}
