// A chat from its first line to its outcome: a job, another try, or a refusal.
#include "car/pictures/car_photo.h"
#include "core/analytics.h"
#include "core/messages/single_chats.h"
#include "core/tables/order_tables.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/game/game_manager.h"
#include "framework/widgets/effects.h"
#include "framework/widgets/tip_message.h"
#include "messages/chat/answers.h"
#include "messages/chat/line_item.h"
#include "messages/chat/reward_panel.h"
#include "messages/phone.h"
#include "messages/rules/order_deal.h"

namespace {
constexpr float timeToReadYes = 1.5f, timeToReadNo = 2;

// Reads CurMessage, so it must run after beginChat has set the order and before LeaveDialog or
// endOrder drops it.
void report(const char* event) {
    Analytics::SendEventByDic(event, {{"message_id", Messages::CurMessage->DialogGroup}});
}

// The line on which the chat ended decides. A last line of another type sends StartDialog to
// refuse().
bool accepts(const DialogLine& line) {
    return line.Type == DialogType::EndReceive || line.Type == DialogType::RightPop ||
           line.Type == DialogType::RightAnswer;
}

// The order's type picks the room. A car found earlier goes straight to the workshop; without one
// the market opens for the model the order asks for, with colour 0 if the order has no entry in
// orderCars.
RoomVisit jobOf(const MessageItem& order) {
    const CarPtr& car = order.SelfCar;
    const OrderCar* wanted = GameData::orderCars.find(order.DialogGroup);
    switch (order.Type) {
    case PhoneMessageType::FindCar:
        if (CarPtr found = order.foundCar()) return RoomVisit::repair(found);  // the game ended in the workshop
        return RoomVisit::marketForOrder(order.GetCurGLD().CarTypeID, wanted ? wanted->look.colour : 0);
    case PhoneMessageType::CarRace: return RoomVisit::orderedRace(car);
    case PhoneMessageType::Refit: return RoomVisit::refit(car, AfterRefit::customer);
    default: return RoomVisit::repair(car);
    }
}
}

// A start during an open chat is dropped, because StartDialog would clear the lines and answers of
// the chat that is still running.
void ComDialogPopup::ProcessStartDialog(MessagePtr order) {
    if (!chatIsOpen()) StartDialog(order);
}

// Each round opens the chat afresh and walks its lines until no next one is found. m_LastLine then
// holds the line it ended on, and both the repeat and the outcome are read from it.
Routine ComDialogPopup::StartDialog(MessagePtr order) {
    do {
        co_await openChat(order);
        co_await WaitForDialogLines(order->CurGroup().StartDialog);
        // Set before offerRetry, whose popup may overwrite it with the player's answer. It also
        // replaces the value of the round before; otherwise one retry would make the loop repeat
        // for good.
        triesAgain = m_LastLine.Id == SingleChat::anotherTake;
        if (m_LastLine.Type == DialogType::WrongAnswer) co_await offerRetry();
        // Comes before the next round opens the chat, since the variants and the coin of that
        // round are taken from the order's number.
        if (triesAgain) LineRules::tossAnew();
    } while (triesAgain);

    setState(State::committed);
    // Asked first: skipRepair has already finished the job, so the order goes to the hand-over
    // whatever the type of its last line.
    if (SkipByRv) ProcessFinishTask(false);
    else if (accepts(m_LastLine)) ProcessGoMessage();
    else refuse();
}

Routine ComDialogPopup::openChat(MessagePtr order) {
    constexpr float stripTime = 0.5f;
    clearChat();
    // Sets CurMessage, which report, showChatTitle and the photos read, so nothing that needs the
    // order may move above it.
    LineRules::beginChat(order);
    if (order->Type == PhoneMessageType::Refit) Analytics::SendEventByDic("CarRefit_show", {{"Position", "对话"}});
    report("Phone_message_check");
    ListPanel->hide();
    ChatPanel->show();
    setState(State::free);
    showChatTitle();

    createRewardRows(*order, "_Popup/ComDialogRewardTop", RewardHolder);
    CarPriceTip->show(paysForCar(*order));
    if (GameData::CurFtueStep == TutorialStep::firstMessage) Analytics::SendEvent("F_Message_01_reward_show");
    // A slide left over from an earlier opening would go on moving the strip away from the start
    // position set next. The strip begins its own height off its place and slides to 0 once the
    // card has been shown.
    cancelTweens(&RewardStrip->node());
    RewardStrip->node().position.y = RewardStrip->h.units;
    auto card = create<ComDialogMessageReward>("_Popup/ComDialogMessageReward", ChatPanel);
    CurMessageReward = &card->node();
    card->InitUis(order, false);
    // Not awaited: the photos are made while the card plays its effect and the first lines run.
    preparePhotos();
    co_await card->ProcessShowEffect();
    co_await moveYTo(&RewardStrip->node(), 0, stripTime, Ease::quadOut);
}

/// A photo takes some thirty frames to get ready, and the first line has no time for typing: they are made ahead.
Routine ComDialogPopup::preparePhotos() {
    constexpr float untilCardRests = 1;
    co_await seconds(untilCardRests);
    for (const DialogLine* line : LineRules::photosAhead(CurMessage->CurGroup().StartDialog)) {
        // The photo lands in the photos map under its line's id, where a later photoFor for that
        // line finds it instead of making a second one.
        Ref<ComCarCreateRT> photo = photoFor(*line);
        if (!photo) continue;
        photo->AutoRotate = false;  // until it is sent
        // Waiting here builds one car after another instead of all of them in the same frames.
        co_await photo->CarHandler->built();
    }
}

// One photo for each line id, made at the first call that finds a car. Without a car the result is
// null, and a later call tries again.
Ref<ComCarCreateRT> ComDialogPopup::photoFor(const DialogLine& line) {
    // The lookup leaves an empty entry for a line without a car, which is why destroyPhotos tests
    // each photo before it uses it.
    Ref<ComCarCreateRT>& photo = photos[line.Id];
    if (CarPtr car = LineRules::carOf(line); car && !photo)
        photo = ComCarCreateRT::Create(car, CurMessage->BgIndex, line.Type == DialogType::ShowCarTexture);
    return photo;
}

void ComDialogPopup::destroyPhotos() {
    // The map is emptied before the first node goes, so photoFor cannot hand out a photo that is
    // being destroyed.
    for (auto& [line, photo] : std::exchange(photos, {}))
        if (photo) photo->node().destroy();
}

// Shows one line at a time. The item plays its effect to the end and then names the next line in
// CurSelectLine; a name that is not in DialogLineDic ends the walk.
Routine ComDialogPopup::WaitForDialogLines(std::string pStartLine) {
    // If the start line doesn't exist, m_LastLine stays empty instead of keeping the line of an
    // earlier walk. WaitRewardUiProgress relies on this.
    m_LastLine = {};
    for (const DialogLine* line = GameData::DialogLineDic.find(pStartLine); line;) {
        m_LastLine = *line;
        bool isPlayers = line->Role == ZubKeys::Role_Main;
        auto item = create<ComDialogLineItem>(
            isPlayers ? "_Popup/ComDialogLineItemMain" : "_Popup/ComDialogLineItemCustomer", &LineRoot->node());
        item->InitUi(this, *line);
        LineItemDic[line->Id] = item;
        co_await item->ShowEffect();
        // An interruption holds the chat between two lines: the current one is finished, and the
        // next is looked up only when the interruption is over.
        co_await until([this] { return !interruption; });
        line = GameData::DialogLineDic.find(item->CurSelectLine);
    }
}

// The answer arrives through CloseResultAc, while this routine waits for the popup to go.
// StartDialog reads triesAgain after that.
Routine ComDialogPopup::offerRetry() {
    report("Phone_message_fail");
    auto popup = ComDialogQuestionPopup::Open(m_LastLine);
    popup->SetType(false, "dialog_answer_wrong", "dialog_answer_wrong_des", "dialog_answer_wrong_btn_again");
    popup->CloseResultAc.add(this, [this](bool again) { triesAgain = again; });
    co_await gone(popup);
}

Routine ComDialogPopup::refuse() {
    if (CurMessage->Type != PhoneMessageType::Question) report("Phone_message_reject");
    // Holds until the routine ends, so the player can't touch anything while he reads the refusal.
    InputLock noTouches;
    co_await seconds(timeToReadNo);
    OrderDeal::refuse();
    ZubTipMessage::Show("dialog_refuse_end");
    // Must stay last: it stops the popup's routines and sets CurMessage to null.
    LeaveDialog();
}

// Three ways on after a yes: a price cut is started at once, an order without a job is settled
// within the chat, and one with a job leads to its room. CheckDialogFinished also comes here when
// a further job follows.
Routine ComDialogPopup::ProcessGoMessage() {
    if (CurMessage->Type == PhoneMessageType::PriceOff) {
        startDiscount();
    } else if (!CurMessage->hasJob()) {
        FinishMessageBuyCar(timeToReadYes);
    } else {
        InputLock noTouches;
        co_await seconds(timeToReadYes);
        if (CurMessage->isJobDone()) ProcessFinishTask(false);  // the game ended before it was handed over
        else goToJob();
    }
}

void ComDialogPopup::goToJob() {
    // Saved before the scene changes, so the accepted order is on record if the game ends in the
    // other room.
    GameData::SaveMessages();
    if (CurMessage->Type == PhoneMessageType::Refit)
        Analytics::SendEventByDic("CarRefit_enter_click", {{"Position", "对话"}});
    GameManager::EnterScene(jobOf(*CurMessage));
    after(animTime, [this] { HidePopForTask(); });  // behind the loading screen
}

void ComDialogPopup::startDiscount() {
    OrderDeal::startDiscount();
    // With another last line the discount is merely started and the player returns to the list;
    // discountNow takes him to the market at once.
    if (m_LastLine.Id != SingleChat::discountNow) return LeaveDialog();
    // Built before endOrder, which drops the order that CarType is read from. The chat itself may
    // have set that model, through afterBubble.
    auto market = RoomVisit::market(CurMessage->CarType, Deposit::none);
    endOrder();
    GameManager::EnterScene(market);
}

void ComDialogPopup::LeaveDialog() {
    // Goes before clearChat: the line items are found among the children of LineRoot, and
    // clearChat destroys those.
    stopChat();
    clearChat();
    CurMessage = nullptr;  // else the next repair of the player's own would count as this order's
    ChatPanel->hide();
    ListPanel->show();
    setState(State::free);
    showTitle("ui_chat_title");
}

void ComDialogPopup::stopChat() {
    stopRoutines();
    for (auto& line : LineRoot->node().findAll<ComDialogLineItem>()) line->stopRoutines();
    GameManager::SaleBtnItemDestory();
    // The currency display is set up again only if close() reports true.
    if (OrderDeal::close()) ZubEvents::CurrencyForceInitAc();
}

// Run both at the opening and on leaving, so a new round starts without lines, answers, photos or
// reward rows of the one before. It leaves CurMessage alone.
void ComDialogPopup::clearChat() {
    destroyPhotos();
    LineItemDic.clear();
    LineRoot->node().destroyChildren();
    LineRoot->scrollTo(0);
    RewardHolder->destroyChildren();
    clearAnswers();
    if (CurMessageReward) CurMessageReward->destroy();
}

// A share of 1 is the end of the scroll, which keeps the newest line in sight.
void ComDialogPopup::UpdateDialogSize() { LineRoot->scrollToShare(1, true); }

void ComDialogPopup::showTitle(const std::string& words) {
    NameText->text = words;
    NameText->letters = -1;
}

void ComDialogPopup::showTyping(size_t dots) { showDots(NameText.get(), texts::of("txt_tip_input"), dots); }

// A group with more than one customer gets the common title; a single customer gives his own name.
void ComDialogPopup::showChatTitle() {
    bool isCrowd = CurMessage->CurGroup().CustomerArray.size() > 1;
    showTitle(isCrowd ? "dialog_title_big_group" : CurMessage->CurCustomer().GetName());
}

Ref<Node> ComDialogPopup::addAnswer(const std::string& path) {
    SelectRoot->show();
    UpdateDialogSize();
    return createTemplate(path, SelectRoot);
}

void ComDialogPopup::clearAnswers() {
    SelectRoot->destroyChildren();
    SelectRoot->hide();
}
