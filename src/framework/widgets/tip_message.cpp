/*
 * Shows a short message that rises, fades and destroys itself; each call of `Show` makes its own
 * object, so several may overlap.
 */
#include "framework/widgets/tip_message.h"
#include "framework/popups/dialog_manager.h"

COMPONENT(ZubTipMessage);

namespace {
constexpr float widestLabel = 800, besideLabel = 150, screenMargin = 16;
constexpr float rise = 100, lifeTime = 1.5f, fadeDelay = 0.375f;
}

void ZubTipMessage::Show(const std::string& pTxt, const std::string& pType, float pStartY) {
    if (auto tip = create<ZubTipMessage>("ZubTipMessage", ZubDialogManager::uiParent()))
        tip->ShowMessage(pTxt, pType, pStartY);
}

void ZubTipMessage::ShowMessage(const std::string& pTxt, const std::string& pType, float pStartY) {
    // The icon appears only if `pType` names something inside it; the loop below then leaves just
    // the child of that name visible.
    IconImage->show(!pType.empty() && IconImage->findPath(pType));
    for (auto& token : IconImage->children()) token->show(token->name == pType);

    TipText->text = pTxt;
    // Measured after the text is set. On a screen 720 wide a text of 900 gets 720 - 150 - 32 =
    // 538, and the background 688, which leaves 16 on each side.
    float width =
        std::min({TipText->contentWidth(), widestLabel, ui::screen().size.x - besideLabel - 2 * screenMargin});
    TipText->w = width;
    BgRectTrans->w = width + besideLabel;

    BgCanvas->alpha = 1;
    BgCanvas->node().position = {0, pStartY, 0};
    moveYTo(&BgCanvas->node(), pStartY + rise, lifeTime, Ease::cubicOut).realTime();
    // 0.375 of delay and 1.125 of fading end together with the rise, at 1.5 seconds.
    Tween fade = fadeTo(BgCanvas, 0, lifeTime - fadeDelay, Ease::cubicIn).delay(fadeDelay);
    fade.realTime().then([this] { node().destroy(); });
}
