/*
 * Plays one line of a chat: it shows what the line's type asks for, waits for an answer if there
 * are keys, and leaves the id of the line to follow in CurSelectLine. InitUi has to come before
 * ShowEffect, which runs the whole course. CurSelectLine starts with the rules' choice, and a quiz
 * result or a chosen answer may change it. SelectFinished is shared by all the keys of a line, so
 * that one of them counts. The rules and the payments themselves lie with LineRules and OrderDeal.
 */
#include "messages/chat/line_item.h"
#include "car/pictures/car_photo.h"
#include "core/analytics.h"
#include "core/messages/single_chats.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/numbers.h"
#include "framework/widgets/ui_layer.h"
#include "messages/chat/answers.h"
#include "messages/chat/emoji_text.h"
#include "messages/chat/picture_viewer.h"
#include "messages/phone.h"
#include "messages/rules/order_deal.h"
#include <set>

COMPONENT(ComDialogLineItem);

namespace {
constexpr float popTime = 0.3f, messageVolume = 0.5f;
const std::set<std::string> takeSaleButtonAway{SingleChat::noDiscount, SingleChat::discountNow,
                                               SingleChat::discountLater};
const std::set<std::string> paintSamples{SingleChat::paintSample, SingleChat::otherPaintSample};
}

// Shows a gain and does not pay it: the callers let OrderDeal pay first and pass on the amount
// that it returned.
void showGain(const std::string& currency, float amount, const Node* from) {
    flyToBar(currency, ui::placeOf(from));
    ZubCurrencyBarControl::showStoredGain(currency, amount, GameData::ComFlyTime);
}

void ComDialogLineItem::InitUi(ComDialogPopup* pPop, const DialogLine& pLine) {
    DialogPopup = pPop;
    SelfLine = pLine;
    const MessageItem& order = *Messages::CurMessage;
    const CustomerData* speaker = pLine.GetRoleData(order.CustomerDic);
    // A line whose role is not among the order's customers is spoken by the current one.
    if (!speaker) speaker = &order.CurCustomer();
    NameText->text = isPlayers() ? "dialog_role_name_me" : speaker->GetName();
    IconImage->sprite = isPlayers() ? "role/" + GameData::PlayerAvatar.get() : speaker->GetAvatar();
}

bool ComDialogLineItem::isPlayers() const { return SelfLine.Role == ZubKeys::Role_Main; }

Routine ComDialogLineItem::ShowEffect() {
    // Set before the content is shown, because a quiz result may clear it there; set afterwards,
    // it would undo that.
    CurSelectLine = LineRules::nextLine(SelfLine);
    co_await showContent();
    co_await waitForAnswer();
}

Routine ComDialogLineItem::showContent() {
    using enum DialogType;
    switch (SelfLine.Type) {
    case ShowCarTexture:
    case ShowCarModel: co_await showCarPhoto(); break;
    case ShowSpeTexture: co_await showPicture(); break;
    case CheckList: co_await showCheckList(); break;
    case RedPack: co_await showRedPack(); break;
    case WrongPop:
    case RightPop: co_await showQuizResult(); break;
    // These types show nothing of their own, but ShowEffect still goes on to their answers.
    case CreateCar:
    case CostCurrency:
    case RandomTxt:
    case ShowSelection:
    case RefitResult:
    case CheckScore: break;
    default: co_await showText();
    }
}

Routine ComDialogLineItem::showText() {
    // This line has no bubble: it takes the blur from a picture sent earlier, if that line is in
    // the chat, and skips everything below.
    if (SelfLine.Id == SingleChat::clearsThePicture) {
        if (auto picture = DialogPopup->LineItemDic.valueOr(SingleChat::blurredPicture))
            fadeTo(picture->BlurImage, 0, 0.6f);
        co_return;
    }
    std::string words = LineRules::bubbleText(SelfLine);
    // A line without words skips the typing and the bubble, yet its effects below still take
    // place.
    if (!words.empty()) {
        co_await ShowInputEffect();
        EmojiTextManager::Instance()->SetUITextThatHasEmoji(*DialogText, words);
        co_await popIn(Bubble);
    }
    LineRules::afterBubble(SelfLine);
    if (LineRules::experienceOf(SelfLine) > 0) co_await showExperience();
    if (takeSaleButtonAway.contains(SelfLine.Id)) GameManager::SaleBtnItemDestory();
    if (SelfLine.Id == SingleChat::discountToken) {
        GameManager::SaleBtnItemCreate(Messages::CurMessage, &DialogPopup->node(), ui::placeOf(&node()));
        co_await seconds(2);
    }
}

Routine ComDialogLineItem::showCarPhoto() {
    CarRt = DialogPopup->photoFor(SelfLine);
    // Without a car to photograph the line shows nothing, and the chat goes on.
    if (!CarRt) co_return;
    co_await ShowInputEffect();
    // The photo is taken after the car is built, so that no half-finished car gets into it. CarRt
    // is kept, since a tap on the picture hands it to the viewer.
    co_await CarRt->CarHandler->built();
    TextureImage->sprite = CarRt->RenderTexture();
    CarRt->AutoRotate = true;
    co_await popIn(PictureFrame);
}

Routine ComDialogLineItem::showPicture() {
    TextureImage->sprite = LineRules::pictureOf(SelfLine);
    float width = paintSamples.contains(SelfLine.Id) ? sampleWidth : pictureWidth;
    // At least 1 each way, so that a picture without a size does not divide by zero.
    vec2 pixels = glm::max(TextureImage->nativeSize(), vec2(1));
    TextureImage->w = BlurImage->w = width;
    // Keeps the proportions: 400 by 300 pixels at a width of 600 become 450 high. The blur gets
    // the same size to cover the picture exactly.
    TextureImage->h = BlurImage->h = width * pixels.y / pixels.x;
    if (SelfLine.Id == SingleChat::blurredPicture) BlurImage->sprite = TextureImage->sprite + "_blur";
    co_await ShowInputEffect();
    co_await popIn(PictureFrame);
}

Routine ComDialogLineItem::showCheckList() {
    CarPtr car = Messages::CurMessage->SelfCar;
    // A car with nothing on its list gets no empty box.
    if (!car || car->AllOpeList.empty()) co_return;
    for (const OpePtr& operation : car->AllOpeList)
        createTemplate("_Popup/ComDialogRepairItem", RewardRoot,
                       {{"sprite", operation->GetIcon(false)},
                        {"text", operation->GetNameKey()},
                        {"kind", operation->IsFinished ? "done" : "blue"}});
    co_await ShowInputEffect();
    co_await popIn(RewardRoot);
    co_await seconds(0.5);
}

Routine ComDialogLineItem::showRedPack() {
    co_await ShowInputEffect();
    // The pack shows the amount without its sign. For -200 it reads 200, then the bar is given
    // -200 and the particles 200.
    RedPackText->text = ZubKeys::GetStringStr(std::abs(LineRules::redPackOf(SelfLine).amount));
    co_await popIn(RedPackFrame);
    co_await seconds(0.1);

    RaisedLayer bars;
    bars.raise();
    // Paid after the pack has popped in, so the money moves when the player can see what for. The
    // sign decides the branch: zero or more is a gain, less is a cost.
    float amount = OrderDeal::payRedPack(SelfLine).amount;
    playSound("_Sounds/money");
    if (amount >= 0) {
        showGain(ZubKeys::GoldKey, amount, RedPackFrame);
    } else {
        ZubCurrencyBarControl::AddCurrency(ZubKeys::GoldKey, amount, false, GameData::ComFlyTime);
        GameManager::ComCostMoneyParticle(ZubDialogManager::uiParent(), -amount, ui::placeOf(RedPackFrame));
    }
    // Gives the money time to fly. It also keeps bars alive, which lasts until the routine ends.
    co_await seconds(1.5);
}

Routine ComDialogLineItem::showQuizResult() {
    bool right = SelfLine.Type == DialogType::RightPop;
    auto popup = ComDialogQuestionPopup::Open(SelfLine);
    popup->SetType(right, right ? "dialog_answer_right" : "dialog_answer_wrong", "dialog_qustion_res_des",
                   "dialog_qustion_res_btn_rv");
    // Closing without the video clears the next line, after a right answer as after a wrong one.
    // The popup raises this event before its base class takes it down, so CurSelectLine is settled
    // when the wait below ends.
    popup->CloseResultAc.add(this, [this](bool goesOn) {
        if (!goesOn) CurSelectLine.clear();
    });
    co_await gone(popup);
}

Routine ComDialogLineItem::showExperience() {
    co_await seconds(1);
    auto number = ComReducingAnim::Create(ZubDialogManager::uiParent(), "ComReducingAnimExp");
    number->PriceTxt->text = formatText("+{0}", LineRules::experienceOf(SelfLine));
    number->startAt(ui::placeOf(Bubble));
    co_await seconds(1);
    // The argument is worked out first, so the experience is paid here, two seconds after the
    // bubble, and then shown with the amount that was paid.
    showGain(ZubKeys::PopKey, float(OrderDeal::payExperience(SelfLine)), Bubble);
}

/// Customers take a moment to type, except for the words with which they begin.
Routine ComDialogLineItem::ShowInputEffect() {
    constexpr float beat = 0.15f;
    // The index is that of this line among its siblings, so the first one appears without typing.
    if (isPlayers() || node().index() == 0) co_return;
    Body->show();
    Typing->show();
    DialogPopup->UpdateDialogSize();
    RefList<Node> dots = Typing->children();
    size_t count = 0;
    // Counts down in whole beats: 1 second drawn gives 7 beats, or 1.05 seconds. The shortest draw
    // takes about 5 beats and the longest 12.
    for (float left = world().random.between(0.75f, 1.75f); left > 0; left -= beat, ++count) {
        DialogPopup->showTyping(count % 4);
        // The beat goes round in fours. A beat with no dot of its own is a rest, and the check
        // keeps the index inside the list.
        if (count % 4 < dots.size()) moveYTo(dots[count % 4], 10, beat, Ease::quadOut).times(2, true);
        co_await seconds(beat);
    }
    Typing->hide();
    DialogPopup->showChatTitle();
}

Routine ComDialogLineItem::popIn(Ref<Node> content) {
    Body->show();
    content->show();
    // The size is updated while the content is already shown, so the chat makes room for it. After
    // that ScaleRoot alone grows from nothing.
    DialogPopup->UpdateDialogSize();
    playSound(isPlayers() ? "_Sounds/message_sending" : "_Sounds/message_received", messageVolume);
    ScaleRoot->scale = vec3(0);
    co_await scaleTo(ScaleRoot, 1, popTime, Ease::backOut);
}

Routine ComDialogLineItem::waitForAnswer() {
    if (offerAnswers()) {
        if (GameData::CurFtueStep == TutorialStep::firstMessage) Analytics::SendEvent("F_Message_01_start");
        if (GameData::CurFtueStep == TutorialStep::secondMessage) Analytics::SendEvent("F_Message_02_start");
        // Either the skip or an answer ends this wait. The keys are then removed together, those
        // not chosen as well.
        co_await until([this] { return SelectFinished; });
        DialogPopup->clearAnswers();
        co_return;
    }
    // A next line that was cleared or is not in the table gives null, and then there is no pause.
    const DialogLine* next = GameData::DialogLineDic.find(CurSelectLine);
    // The player's lines have no typing to space them, so two in a row get a pause here. A
    // customer's line brings its own delay.
    if (isPlayers() && next && next->Role == ZubKeys::Role_Main) co_await seconds(world().random.between(0.8f, 1.1f));
}

bool ComDialogLineItem::offerAnswers() {
    auto isButton = [this](const DialogSelect& choice) { return LineRules::isButton(SelfLine, choice); };
    // False means that nothing is to be tapped and the chat runs on by itself. A skip is not
    // offered alone, since this comes before it.
    if (std::ranges::none_of(SelfLine.SelectList, isButton)) return false;
    if (LineRules::offersSkip(SelfLine)) {
        auto skip = DialogPopup->addAnswer("_Popup/ConDialogSelectItem_Rv")->find<ZubAdsBtnRv>();
        skip->offer("FixOrder_Skip", "内容_RV维修订单跳过", this, [this] {
            // The first tap wins: if an answer has already been chosen, the skip does nothing. It
            // does not set CurSelectLine here, unlike an answer.
            if (!std::exchange(SelectFinished, true)) LineRules::skipRepair();
        });
    }
    for (const DialogSelect& choice : SelfLine.SelectList) {
        if (!isButton(choice)) continue;
        auto key = DialogPopup->addAnswer("_Popup/ConDialogSelectItem")->find<ConDialogSelectItem>();
        key->Init(choice);
        key->SelectResAc.add(this, &ComDialogLineItem::OnSelectEvent);
    }
    return true;
}

void ComDialogLineItem::OnSelectEvent(const std::string& pNextDialog) {
    // A second key tapped before the keys are cleared must not choose again, or the order would be
    // moved on twice.
    if (std::exchange(SelectFinished, true)) return;
    CurSelectLine = pNextDialog;
    LineRules::choose(pNextDialog);
    OrderDeal::goOnAt(pNextDialog);
}

void ComDialogLineItem::ClickChildBtn(std::string pName) {
    // While something else lies over the chat the tap is ignored. The viewer is entered as such an
    // interruption below, so a second tap opens no second one, and answers that wait for the
    // finger stay grey meanwhile.
    if (pName != "ImageBtn" || DialogPopup->interruption) return;
    auto viewer = ZubDialogManager::CreatePopup<ComDialogTexturePopup>("_Popup/ComDialogTexturePopup");
    viewer->CarRt = CarRt;
    viewer->RawImage->sprite = TextureImage->sprite;
    // As long as the blur has not faded out completely, the viewer gets it too, so enlarging the
    // picture does not reveal it early.
    if (BlurImage->alpha > 0) viewer->BlurImage->sprite = BlurImage->sprite;
    DialogPopup->interruption = viewer.get();
}
