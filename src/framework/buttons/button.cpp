/*
 * Turns touches into clicks. pressed gives the visual feedback and records which keys are down;
 * tap drops a click overtaken by another key, plays the sound and calls OnButtonClick. That
 * applies the locks and the cool-down, then tells the template, the hub and the listeners in turn.
 * A click asked for by name through the hub enters at OnButtonClick, without sound or overtaking
 * check.
 */
#include "framework/buttons/button.h"
#include "config/global_settings.h"
#include "core/events.h"
#include "engine/core/missing.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"

COMPONENT(ZubCommButtonView);
COMPONENT(ZubCommShowPopupBtn);

namespace {
constexpr float pressTime = 0.1f;

/// Where two fingers are heard, two keys may be down at once. Only the later one clicks: else two popups would open, or
/// two cars be chosen for one place.
class KeysDown {
public:
    void press(ZubCommButtonView* key) {
        // A new press clears the key's own old mark, and marks of destroyed keys go too.
        std::erase_if(overtaken, [key](auto& each) { return !each || each.get() == key; });
        if (latest && latest.get() != key) overtaken.push_back(latest);
        latest = key;
    }
    void release(ZubCommButtonView* key) {
        if (latest.get() == key) latest = nullptr;
    }
    // Asking uses up the mark. If A is pressed and then B, A's tap is refused once while B's
    // passes.
    bool mayClick(ZubCommButtonView* key) {
        return !std::erase_if(overtaken, [key](auto& each) { return each.get() == key; });
    }

private:
    Ref<ZubCommButtonView> latest;
    RefList<ZubCommButtonView> overtaken;
};
ClassWide<KeysDown> keysDown;
}

void ZubCommButtonView::ProcessAwake() {
    if (node().scale != vec3(0)) recordScale = node().scale;  // at 0 it is about to pop in
    if (auto image = node().find<Image>()) recorImage = image->sprite;
    ZubEvents::handleUiButtonEvent.add(this, &ZubCommButtonView::HandleButtonClickEvent);
    bool debugging = developmentBuild || GlobalSettingData::Instance().isDebugMode;
    if (EnableByDebugMode) (TargetRoots ? *TargetRoots : node()).show(debugging);
}

void ZubCommButtonView::setUsable(bool usable) {
    locked = !usable;
    handleButtonClick = handleScale = usable;
}

void ZubCommButtonView::pressed(bool down) {
    // Comes before the touch lock, so that a release during a lock is still noted.
    down ? keysDown->press(this) : keysDown->release(this);
    if (!ZubEvents::enableUiTouch) return;
    if (handleScale && grows != 1)
        scaleTo(&node(), recordScale * (down ? grows : 1), pressTime, Ease::quadOut).realTime();
    if (auto image = node().find<Image>(); image && !toImage.empty()) image->sprite = down ? toImage : recorImage;
    if (handleNameSignal) ZubEvents::uiButtonPressEvent(name(), down);
    onHold(down);
    OnBtnPressEvent(down);
}

void ZubCommButtonView::tap() {
    // mayClick is asked first even for keys that open nothing, because the call also removes the
    // mark.
    if (!keysDown->mayClick(this) && !opensNothing) return;
    if (handleAudio) playSound(audioName);
    OnButtonClick();
}

void ZubCommButtonView::OnButtonClick() {
    double now = world().clocks.real;
    if (!handleButtonClick || !ZubEvents::enableUiTouch || ClickTimer > now + Clocks::slack) return;
    // Set before any listener runs, so a click raised from within one meets the cool-down. A click
    // at 10.0 with 0.1 blocks others until about 10.1.
    ClickTimer = now + ClickCoolDown;
    std::string clicked = name();  // a listener may rename the key
    if (handleEvent) {
        if (press.empty()) callAction(&node(), "ClickChildBtn", argument.empty() ? clicked : argument);
        Touchable::tap();
    }
    if (handleNameSignal) ZubEvents::uiButtonClickEvent(clicked);
    OnClickAc();
    OnClickWithBtnAc(this);
    OnBtnClickEvent();
}

void ZubCommButtonView::HandleButtonClickEvent(const std::string& pName) {
    if (!pName.empty() && pName == name()) OnButtonClick();
}

void ZubCommShowPopupBtn::OnBtnClickEvent() { ZubDialogManager::CreateNewDialog(PopupName, NoParent, AddToDialogList); }
