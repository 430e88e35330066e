// The end of a visit: back to where the car came from, or to the customer who ordered the work.
#include "car/pictures/car_icon.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/garage/barn.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "framework/game/game_manager.h"
#include "framework/popups/confirm_popup.h"
#include "framework/popups/order_chat.h"
#include "refit/rules/part_lists.h"
#include "refit/screen/popups.h"
#include "refit/screen/refit_screen.h"

void GameRefitUiControl::askToLeave() {
    m_PageAdPlace = "改装返回";
    leaveUnpaid(&GameRefitUiControl::leaveUnfinished);
}

// Blocks further taps through m_InBack, then runs the given way out: at once if the bill is empty,
// or else after the player has agreed to lose the previews.
void GameRefitUiControl::leaveUnpaid(void (GameRefitUiControl::*leave)()) {
    m_InBack = true;
    if (PreviewUiDic_Outlook.empty()) return (this->*leave)();
    auto question = ZubDialogManager::CreatePopup<GameRefitConformPopup>("_Popup/GameRefitConformPopup");
    std::vector<PartPtr> parts = unpaidParts();
    // Changed suspension work stands last in the list and gets its own warning with a price. If it
    // was the sole change, `parts` is now empty, and all_of holds for an empty list too.
    if (SuspensionChanged()) parts.pop_back();
    if (std::ranges::all_of(parts, [this](auto& part) { return isPaid(*part); })) question->speakOfOwnParts();
    if (SuspensionChanged()) question->warnOfSuspension(PartLists::suspensionWork()->CostValue, parts.empty());
    question->ConformResultAc.add(this, [this, leave](bool leaves) {
        // A refusal unlocks the screen again. A consent discards the previews first, so that the
        // way out sees the car without them.
        m_InBack = leaves;
        if (!leaves) return;
        SaveRefitData(Checkout::discard);
        (this->*leave)();
    });
}

void GameRefitUiControl::leaveUnfinished() {
    Analytics::SendEvent("CarRefit_exit");
    Analytics::SendEvent("RG_CarRefit_btn_back_ck");
    CurCarHandler->SetGasTailEnable(false);
    ProcessDialogs();
}

void GameRefitUiControl::askToFinish(const std::string& adPlace) {
    // The lesson's key leads here as well, so a hidden OK key must stop it.
    if (!BtnOkUi->shown()) return;
    m_PageAdPlace = adPlace;
    leaveUnpaid(&GameRefitUiControl::leaveFinished);
}

void GameRefitUiControl::leaveFinished() {
    Analytics::SendEvent("CarRefit_finish");
    ProcessDialogs();
}

// Chooses between three ends: no open order returns the car, an unfulfilled wish asks whether to
// give up, and the rest is delivered. Input stays off unless the player decides to stay.
Routine GameRefitUiControl::ProcessDialogs() {
    Analytics::SendEvent("pelquin_game_refit", {{"carid", SelfCar->Type}, {"gameresult", "1"}});
    RootCanvas->takesInput = false;
    finish();
    bool ordered = Messages::CurMessage && Messages::CurMessage->Type == PhoneMessageType::Refit && OrderChat::current;
    if (!ordered) co_await returnCar();
    else if (RefitWish::hasOne() && !fulfilsOrder()) co_await askToGiveUpOrder();
    else co_await deliverOrder();
}

Routine GameRefitUiControl::returnCar() {
    co_await GameCarScreenImage::renew(SelfCar);
    co_await nextFrame();
    bool toBarn = AfterRefit(Barn::RefitState) == AfterRefit::barnList;
    GameManager::EnterScene(toBarn ? SceneId::CarsSell : SceneId::CarsPort);
    if (toBarn) SellYard::reopenList(AfterLook::barnList, SelfCar);
    closeAfterVisit();
}

Routine GameRefitUiControl::askToGiveUpOrder() {
    // A tuning order without paid parts is lost on leaving; others wait, and their message is
    // kept.
    bool drops = Messages::CurMessage->DialogGroup == SingleChat::tuning && !Messages::CurMessage->holdsPaidParts();
    Question leave(drops ? "ui_refit_order_lost" : "ui_refit_order_waits", "ui_refit_leave_yes", "ui_refit_leave_no",
                   "_Popup/GameRefitLeaveMessagePopup");
    co_await leave.answered();
    if (!leave.confirmed()) {
        // Staying undoes the locks set on the way here, and the exhaust smoke that leaveUnfinished
        // turned off.
        m_InBack = false;
        RootCanvas->takesInput = true;
        CurCarHandler->SetGasTailEnable(shownGroup == PartType::ExhaustPipe);
        co_return;
    }
    if (drops) Messages::deleteMessage(Messages::CurMessage);
    OrderChat::current->ClosePopup();
    GameManager::EnterScene(SceneId::CarsSell);
    // An empty place keeps closeAfterVisit from showing an ad.
    m_PageAdPlace.clear();
    closeAfterVisit();
}

Routine GameRefitUiControl::deliverOrder() {
    if (Messages::CurMessage->DialogGroup == SingleChat::tuning) Messages::TotalScore = int(NewChangeTypes.size());
    // Shared with the callback, which may outlive this routine. The optional tells "no answer yet"
    // from an answer of false.
    auto lastStage = std::make_shared<std::optional<bool>>();
    OrderChat::current->CheckDialogFinished([lastStage](bool done) { *lastStage = done; });
    co_await until([lastStage] { return lastStage->has_value(); });
    if (!**lastStage) {
        CleanUi();  // the chat leads back here for the next
        co_return;
    }
    fadeTo(RootCanvas, 0, slideTime);
    co_await OrderChat::current->ProcessFinishTask(true);
    co_await nextFrame();
    GameManager::EnterScene(SceneId::CarsSell);
    closeAfterVisit();
}

void GameRefitUiControl::closeAfterVisit() {
    constexpr float untilAd = 0.7f;
    CleanUi();
    GameData::CurCar = nullptr;
    CurSceneType = repair;
    // No ad follows a visit that changed no part, nor one that was left without a place for it.
    if (PartChangeDic.empty() || m_PageAdPlace.empty()) return;
    // The place is copied and the timer belongs to the game manager, because CleanUi destroys this
    // screen after 0.2 s, well before the 0.7 s are over.
    GameManager::Instance->after(untilAd, [place = m_PageAdPlace] { GameManager::TryShowPageAds(3, place); });
}
