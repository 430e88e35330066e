/*
 * Draws the loading screen in its two looks, the title at a launch and a sliding curtain between
 * rooms. GameManager drives it: it sets IsFirstLoading right after creation, awaits the start
 * animation, moves the bar and awaits the end. In return the screen counts LoadingTimer and sets
 * or clears WaitPrivacyTip, which holds the load until the player has pressed start or closed the
 * age notice.
 */
#include "framework/game/loading_screen.h"
#include "core/analytics.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"

COMPONENT(GameLoadingPopup);

namespace {
constexpr float stripPiece = 1000;
}

void GameLoadingPopup::onCreate() { drawTip(); }

void GameLoadingPopup::onFirstFrame() {
    // The screen must not stay below uiParent, whose children a restart on the cloud's game
    // destroys while the screen is up.
    node().setParent(&world().root());
    if (MoveRoot) {
        float offset = world().random.between(-stripPiece / 2, stripPiece / 2);
        // One offset for all pieces, so they remain edge to edge.
        for (auto& piece : MoveRoot->children()) piece->position.x += offset;
    }
    CADPABtn->show();
    StartGameBtn->hide();
    setProgress(0);
    // Not possible in onCreate, which may run before IsFirstLoading has been set.
    if (IsFirstLoading) GameManager::WaitPrivacyTip = true;
}

void GameLoadingPopup::showLook() {
    AnimCanvas->node().show(!IsFirstLoading);
    NormalCanvas->node().show(IsFirstLoading);
}

void GameLoadingPopup::drawTip() {
    // A drawn tip leaves the list, which is refilled only when empty, so no tip returns before the
    // others have had their turn. With a TotalTipCount of 0 the text stays as it is.
    auto& left = *TipIndexList;
    if (left.empty())
        for (int tip = 1; tip <= TotalTipCount; ++tip) left.push_back(tip);
    if (left.empty()) return;
    auto drawn = left.begin() + world().random.whole(0, int(left.size()));
    TipText->text = formatText("txt_tip_{0}", *drawn);
    left.erase(drawn);
}

void GameLoadingPopup::onFrame() {
    LoadingTimer += world().clocks.frame;
    if (world().clocks.game > m_DotTime) advanceDots();
    if (MoveRoot) moveStrip();
}

void GameLoadingPopup::advanceDots() {
    m_DotTime = world().clocks.game + DotAnimTime;
    // Runs through 0, 1, 2 and 3 dots and starts again.
    m_DotIndex = (m_DotIndex + 1) % 4;
    for (auto& label : {DotText, DotText1})
        if (label) label->text = std::string(m_DotIndex, '.');
}

void GameLoadingPopup::moveStrip() {
    float length = stripPiece * float(MoveRoot->childList().size());
    for (Node* piece : MoveRoot->childList()) {
        piece->position.x -= MoveSpeed * world().clocks.frame;
        // Adds the whole length instead of setting a fixed place, which keeps the overshoot and
        // leaves no gap. With three pieces the length is 3000, and one at -1510 goes to 1490.
        if (piece->position.x < -length / 2) piece->position.x += length;
    }
}

Routine GameLoadingPopup::StartLoadingAnim() {
    showLook();  // now, for this very frame is drawn
    if (IsFirstLoading) co_return;
    // Comes in from the left and, in EndLoadingAnim, leaves to the right, so it crosses the screen
    // in one direction.
    Curtain->position.x = -ui::screen().size.x;
    co_await moveXTo(Curtain, 0, curtainTime, Ease::quadOut);
    co_await seconds(WaitMoreTime);
}

Routine GameLoadingPopup::EndLoadingAnim(bool pDestroy) {
    if (IsFirstLoading) co_return;
    co_await moveXTo(Curtain, ui::screen().size.x, curtainTime, Ease::quadIn);
    co_await seconds(WaitMoreTime);
    if (pDestroy) node().destroy();
}

void GameLoadingPopup::setProgress(float share) {
    FillImage->fill = share;
    // Cut down to whole percent, so 100% appears only when the bar is full.
    ProgressTxt->text = formatText("{0}%", int(share * 100));
}

void GameLoadingPopup::offerStart() {
    wheelAnim->hide();
    ProgressBar->hide();
    StartGameBtn->show();
}

void GameLoadingPopup::ClickChildBtn(std::string pName) {
    if (pName != "StartBtn") return;
    Analytics::SendEvent("Tap_start_game");
    // Releases waitForScene, and with it the rest of the launch.
    GameManager::WaitPrivacyTip = false;
    Analytics::SendEventDicByAf("af_login");
    Analytics::SendEventDicByAf("af_login_first", {}, false);
}

void GameLoadingPopup::ClosePopup() { GameManager::WaitPrivacyTip = false; }

void GameLoadingPopup::ShowCADPAPopup() { showAgeNotice(); }

Routine GameLoadingPopup::showAgeNotice() {
    // On the title screen the wait goes on until the start key is pressed, unless that has happened already.
    bool startAwaited = IsFirstLoading && GameManager::WaitPrivacyTip;
    // Holds the load while the notice is open, on later loading screens as well.
    GameManager::WaitPrivacyTip = true;
    auto notice = ZubDialogManager::CreateNewDialog("_Popup/GameCADPAPopup", true);
    notice->setParent(&node());  // above this screen, and safe from the change of scene behind it
    if (auto root = notice->find<Widget>()) root->order = node().find<Widget>()->drawOrder() + 1;
    co_await gone(notice);
    // Puts back what was awaited before: on the title the start key is still needed, while between
    // rooms the load may go on at once.
    GameManager::WaitPrivacyTip = startAwaited;
}
