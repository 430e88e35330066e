// The phone as a popup: opening, stepping aside for a job, and the ways out.
#include "messages/phone.h"
#include "car/pictures/car_photo.h"
#include "core/analytics.h"
#include "framework/popups/confirm_popup.h"
#include "framework/widgets/ui_layer.h"

COMPONENT(ComDialogPopup);

namespace {
/// Everyday orders may be dropped; friends, quizzes, guests of events, and half-done work wait.
bool canBeDropped(const MessageItem& order) {
    const std::string& group = order.DialogGroup;
    return !order.CurGroup().IsStory && order.Type != PhoneMessageType::Question && !order.holdsWork() &&
           group.find("_Lumbra") == group.npos && group.find("_Winter_Game") == group.npos;
}

/// The lessons need their chats read. With none to read, nothing may keep the player in the phone.
bool tutorialHoldsPlayer() { return !GameData::FtueFinished() && !GameData::MessageItemList.empty(); }
}

void ComDialogPopup::ProcessAwake() {
    OrderChat::ProcessAwake();
    if (Instance) {
        Instance->LeaveDialog();
        Instance->DestroyPopup();
    }
    Instance = this;
    current = this;
    phone = this;
}

void ComDialogPopup::ProcessStart() {
    OrderChat::ProcessStart();
    HaveNewMessage = false;
    CheckMessageCount();
    InitMessageItems();
    InitSkinItems();
}

void ComDialogPopup::ProcessShowFinished() {
    OrderChat::ProcessShowFinished();
    SetMainCamEnable(false);
}

void ComDialogPopup::onFrame() {
    constexpr float openingSpeed = 540;
    float wanted = *ZubUiLayer::AsTopCount > 0 ? topBarsHeight : 0, step = openingSpeed * world().clocks.frame;
    BarRoom->h = std::clamp(wanted, BarRoom->h.units - step, BarRoom->h.units + step);
    sinceTap = tapsAnswers() ? 0 : sinceTap + world().clocks.frame;
    if (world().clocks.game < TempTimer) return;
    TempTimer = world().clocks.game + 1;
    showRefreshClock();
    UpdateChangeSkinBtn();
}

/// Or rests there before they come.
bool ComDialogPopup::tapsAnswers() const {
    constexpr float highestAnswer = 370;  // units from the lower edge; the keys of an offer of cash lie just above
    auto fingers = ui::fingers();
    auto isLow = [](const Pointer& finger) { return finger.position.y < highestAnswer; };
    if (ui::fingerCameDown()) return fingers.empty() || std::ranges::any_of(fingers, isLow);
    return !SelectRoot->shown() && std::ranges::any_of(fingers, isLow);
}

bool ComDialogPopup::isTappedOn() const {
    constexpr float slowestTapping = 1.3f;  // seconds from tap to tap
    return sinceTap < slowestTapping;
}

/// The phone covers the whole screen, so the scene behind it need not be drawn.
void ComDialogPopup::SetMainCamEnable(bool enable) {
    if (!enable && !MainCam) MainCam = Camera::main();
    if (MainCam) MainCam->enabled = enable;
    if (enable) MainCam = nullptr;
}

void ComDialogPopup::setState(State next) {
    state = next;
    showWaysOut();
    UpdateChangeSkinBtn();
    Widget::of(node())->blocks = !isAwayForJob();  // also while it opens: two quick taps would open two things
}

void ComDialogPopup::showWaysOut() {
    bool mayLeave = state == State::free && !tutorialHoldsPlayer();
    DialogBackBtn->show(mayLeave && chatIsOpen());
    DialogCloseBtn->show(mayLeave);
}

void ComDialogPopup::HidePopForTask() {
    SetMainCamEnable(true);
    setState(State::awayForJob);
    scaleParent->takesInput = false;
    HidePopAnim();
    after(animTime, [this] { scaleParent->node().show(!isAwayForJob()); });
    ComCarCreateRT::ShowHideAc(false);
}

void ComDialogPopup::ShowPopForTask() {
    node().setIndex(node().parent()->childList().size() - 1);
    setState(State::committed);
    scaleParent->node().show();
    scaleParent->takesInput = true;
    ShowPopAnim();
    after(animTime, [this] { SetMainCamEnable(!handleBackEvent || isAwayForJob()); });
    ComCarCreateRT::ShowHideAc(true);
}

void ComDialogPopup::ClickChildBtn(std::string pName) {
    if (pName == "GemRefreshBtn") return refreshForGems();
    if (pName == "SkinBtn") return pickSkin();
    bool closesPhone = pName == "DialogCloseBtn";
    if (!closesPhone && pName != "DialogBackBtn") return;
    if (state != State::free) return;
    if (chatIsOpen()) askToLeave(closesPhone);
    else if (closesPhone) ClosePopup();
}

void ComDialogPopup::askToLeave(bool closesPhone) {
    if (interruption) return;
    bool mayDrop = canBeDropped(*CurMessage);
    auto question =
        ZubConfirmPopup::ShowPop(mayDrop ? "_Popup/ComDialogLeavePopup_Order" : "_Popup/ComDialogLeavePopup_Story");
    question->ClickBtnAc.add(this, [this, closesPhone, mayDrop](int answer) {
        if (answer != 0 && chatIsOpen()) leaveOnAnswer(closesPhone, mayDrop && answer == 1);
    });
    interruption = question.get();
}

void ComDialogPopup::leaveOnAnswer(bool closesPhone, bool dropsOrder) {
    Analytics::SendEventByDic("Phone_message_close", {{"message_id", CurMessage->DialogGroup}});
    if (dropsOrder) deleteMessage(CurMessage);
    if (closesPhone || !std::ranges::count(GameData::MessageItemList, CurMessage)) ClosePopup();
    else LeaveDialog();
}

bool ComDialogPopup::ProcessBackKeyEvent() {
    if (isAwayForJob()) return false;
    if (tutorialHoldsPlayer() || state != State::free) return true;
    if (!chatIsOpen()) return OrderChat::ProcessBackKeyEvent();
    if (interruption) return true;
    auto question = ZubConfirmPopup::ShowPop("_Popup/ComDialogLeavePopup_Story");
    question->resAc.add(this, [this](bool leaves) {
        if (leaves) LeaveDialog();
    });
    interruption = question.get();
    return true;
}

/// Others may close all popups, but not an order that is under way.
void ComDialogPopup::ForceClosePopup() {
    if (state == State::free) OrderChat::ForceClosePopup();
}

void ComDialogPopup::ClosePopup() {
    if (!handleBackEvent) return;
    stopChat();
    SetMainCamEnable(true);
    OrderChat::ClosePopup();
}

void ComDialogPopup::onDestroy() {
    destroyPhotos();
    OrderChat::onDestroy();
}

void ComDialogPopup::DestroyPopup() {
    SetMainCamEnable(true);
    if (Instance.get() == this) CurMessage = nullptr;
    OrderChat::DestroyPopup();
}
