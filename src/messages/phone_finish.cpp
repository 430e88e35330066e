// The end of an order: handing over, the customer's last words, and the pay.
#include "car/pictures/car_icon.h"
#include "core/analytics.h"
#include "core/messages/single_chats.h"
#include "core/tables/order_tables.h"
#include "core/tutorial_steps.h"
#include "framework/currency/sale_cheer.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/ui_layer.h"
#include "messages/chat/answers.h"
#include "messages/chat/line_item.h"
#include "messages/chat/reward_panel.h"
#include "messages/phone.h"
#include "messages/rules/order_deal.h"

namespace {
// The step is handed in rather than read here, because the tutorial may have moved on by the time
// the reward is taken.
void reportLesson(int tutorialStep, bool watchedVideo) {
    if (tutorialStep == TutorialStep::firstMessage) Analytics::SendEvent("F_Message_01_finish");
    if (tutorialStep == TutorialStep::secondMessage)
        Analytics::SendEvent(watchedVideo ? "F_Message_02_finish_RV" : "F_Message_02_finish");
}
}

Routine ComDialogPopup::ProcessFinishTask(bool pShowPopAnim) {
    // Without an order or an open chat there is nothing to hand over, and the code below would
    // read a null CurMessage.
    if (!CurMessage || !chatIsOpen()) co_return;
    if (pShowPopAnim) ShowPopForTask();
    setState(State::committed);
    co_await waitForOneAnswer(LineRules::handOverText());
    co_await WaitRewardUiProgress();
    endOrder();
}

// Ends an order that has no job to go to: a pause for reading, the pay, and then, for a bought car
// in need of repair, the workshop.
Routine ComDialogPopup::FinishMessageBuyCar(float pDelayTime) {
    co_await seconds(pDelayTime);
    co_await WaitRewardUiProgress();
    // Kept in a local because endOrder drops CurMessage. Orders of other types leave it null and
    // stop at the test below.
    CarPtr car = CurMessage->Type == PhoneMessageType::BuyCar ? CurMessage->SelfCar : nullptr;
    endOrder();
    if (!car || !car->InRepair) co_return;
    // There must be no wait between endOrder and this line, or the routine would end before the
    // scene changes.
    GameManager::EnterScene(RoomVisit::repair(car));
}

// Tells the caller true if the last line of the chat leads to no further job. Otherwise the popup
// returns, the next line's words stand on a button, and the chat goes on from that line to its
// job.
Routine ComDialogPopup::CheckDialogFinished(std::function<void(bool)> pResAc) {
    const LineFacts* job = GameData::lineFacts.find(m_LastLine.Id);
    const DialogLine* next = job ? GameData::DialogLineDic.find(job->nextJob) : nullptr;
    pResAc(!next);
    if (!next) co_return;
    ShowPopForTask();
    // Text keeps the variant it draws, so a later call for this line in the same chat gives the
    // words that stood on the button.
    co_await waitForOneAnswer(LineRules::bubbleText(*next));
    co_await WaitForDialogLines(next->Id);
    ProcessGoMessage();
}

Routine ComDialogPopup::waitForOneAnswer(std::string words) {
    auto key = addAnswer("_Popup/ComBtnHandler")->find<ComBtnHandler>();
    // Shared by the button's callback and the wait below, so it stays alive for whichever of the
    // two lasts longer.
    auto answered = std::make_shared<bool>(false);
    key->SetBtnType(false, 0, words);
    key->SelectResAc.add(this, [answered](int) { *answered = true; });
    co_await until([answered] { return *answered; });
    // The button must finish hiding before clearAnswers destroys it.
    co_await key->HideUi();
    clearAnswers();
}

// Completes the deal first, then lets the customer say his last words, then pays. The order is
// still needed throughout, so callers run endOrder after this.
Routine ComDialogPopup::WaitRewardUiProgress() {
    RaisedLayer bars;
    bars.raise();
    ZubEvents::MoveCanvasAc("TopCenter_1", true, 0.2f);  // the room of the job may have slid them away
    // Read before the deal is completed, so that reportLesson names the step at which the order
    // was handed over.
    int tutorialStep = GameData::CurFtueStep;
    if (CurMessage->Type == PhoneMessageType::SellCar) cheerSale(float(LineRules::salePrice()), {});
    if (CarPtr gained = OrderDeal::Complete()) co_await GameCarScreenImage::renew(gained);
    if (CurMessage->DialogGroup == SingleChat::robotTest) co_await waitForOneAnswer(texts::of("txt_com_finish"));

    co_await WaitForDialogLines(CurMessage->CurGroup().EndDiaglog);
    // Empty if the group has no closing line, since WaitForDialogLines resets it; then there is
    // nothing to read and no pause.
    if (!m_LastLine.Id.empty()) {
        InputLock noTouches;
        co_await seconds(RewardWaitTime);
    }
    co_await handOutReward(tutorialStep);
}

// Waits until the popup has the player's decision. A watched video doubles the pay: factor 2
// instead of 1.
Routine ComDialogPopup::handOutReward(int tutorialStep) {
    auto popup = create<ComDialogMessageReward>("_Popup/ComDialogRewardPopup", &node());
    popup->InitUis(CurMessage, true);
    popup->InitBtns("激励视频_订单奖励");
    playSound("_Sounds/LevleUp_01");
    co_await until([popup] { return !popup->ShouldWait; });
    reportLesson(tutorialStep, popup->WatchRv);

    InputLock noTouches;
    // The gains start from the popup's icons, so it must still be open, and each currency that is
    // paid needs its entry in RewardDic.
    for (auto& [currency, amount] : OrderDeal::payReward(popup->WatchRv ? 2 : 1))
        showGain(currency, amount, &popup->RewardDic.at(currency)->IconImage->node());
    co_await seconds(1.5);
    popup->ClosePopup();
    co_await gone(popup);
}

/// Also ends the routine that calls it, at that one's next wait.
void ComDialogPopup::endOrder() {
    ClosePopup();
    CurMessage = nullptr;
}
