#include "messages/chat/answers.h"
#include "core/analytics.h"
#include "core/messages/messages.h"
#include "core/zub_keys.h"
#include "engine/ui/second_tap.h"
#include "framework/currency/payment.h"
#include "messages/chat/emoji_text.h"
#include "messages/phone.h"
#include "messages/rules/line_rules.h"

COMPONENT(ConDialogSelectItem);
COMPONENT(ComBtnHandler);
COMPONENT(ComDialogQuestionPopup);

namespace {
constexpr const char* placeOfAnswers = "内容_订单选项";
constexpr float keyScaleTime = 0.2f;

/// Shows the plain key or the one for a video, with these words, and returns it.
Ref<Widget> showForm(bool forVideo, Node& plain, Node& video, const std::string& words) {
    plain.show(!forVideo);
    video.show(forVideo);
    Node& key = forVideo ? video : plain;
    EmojiTextManager::Instance()->SetUITextThatHasEmoji(*key.findBelow<Text>(), words);
    return key.find<Widget>();
}

/// A refusal and a wrong answer cost the order. Beside one that takes a video, a plain one gives up the better pay. And
/// where no job follows, all are final: they buy or sell a car at once, or are the right ones of a quiz, which nobody
/// shall tell apart.
bool isFinal(const DialogSelect& answer) {
    auto costsOrder = [](const DialogSelect& each) {
        DialogType type = GameData::DialogLineDic.at(each.Content).Type;
        return type == DialogType::EndRefuse || type == DialogType::WrongAnswer;
    };
    auto paysBetter = [](const DialogSelect& each) { return each.Type == ZubKeys::DialogSelect_Rv; };
    const auto& answers = GameData::DialogLineDic.at(answer.DialogId).SelectList;
    return costsOrder(answer) || std::ranges::any_of(answers, paysBetter) ||
           (!Messages::CurMessage->hasJob() && std::ranges::any_of(answers, costsOrder));
}

void reportVideo(const std::string& id) { Analytics::SendEventByDic("Phone_message_inner_RV", {{"message_id", id}}); }
}

void ConDialogSelectItem::Init(const DialogSelect& pSelect) {
    SelfSelect = pSelect;
    bool forVideo = LineRules::takesVideo(pSelect);
    Ref<Widget> shown = showForm(forVideo, OkBtn->node(), RvBtn->node(), LineRules::buttonText(pSelect));
    key = shown->node().find<ZubCommButtonView>();
    DialogType outcome = GameData::DialogLineDic.at(pSelect.Content).Type;
    if (outcome == DialogType::EndRefuse) {
        OkBtn->look = refusalLook;
    } else if (outcome == DialogType::EndReceive && Messages::CurMessage->Type == PhoneMessageType::Repair) {
        OkBtn->look = jobLook;
    }
    waitsForFinger = isFinal(pSelect);
    if (waitsForFinger) key->node().findOrAdd<LosesSecondTap>();  // a video's key has it anyway
    key->setUsable(!waitsForFinger);
    onFrame();
    if (!forVideo) return;
    RvBtn->offer("对话选择_" + pSelect.DialogId, placeOfAnswers, this, [this] {
        if (!canPay()) return;
        reportVideo(SelfSelect.Id());
        LineRules::noteVideo(SelfSelect.Content);
        SelectResAc(SelfSelect.Content);
    });
}

bool ConDialogSelectItem::isWaiting() const { return key->locked; }

/// Answers come up where the last one stood, and a finger may still be tapping on there.
void ConDialogSelectItem::onFrame() {
    if (!waitsForFinger || key->held()) return;
    const ComDialogPopup& phone = *ComDialogPopup::Instance;
    key->setUsable(!phone.interruption && !(key->locked && phone.isTappedOn()));
    if (OkBtn->look == refusalLook) OkBtn->node().findBelow<Text>()->colour = key->locked ? "" : refusalColour;
}

/// A tap beside the offer of cash closes it, and a refusal may lie below.
bool ConDialogSelectItem::canPay() const {
    double price = LineRules::cashNeededFor(SelfSelect.Content);
    if (Money::covers(ZubKeys::GoldKey, price)) return true;
    auto offer = offerShortfall(ZubKeys::GetCurrency(ZubKeys::GoldKey), price);
    ComDialogPopup::Instance->interruption = offer->find<ZubPopupBase>();
    return false;
}

void ConDialogSelectItem::ClickChildBtn(std::string pName) {
    if (pName == "OkBtn" && canPay()) SelectResAc(SelfSelect.Content);
}

void ComBtnHandler::onCreate() {
    node().scale = vec3(0);
    scaleTo(&node(), 1, keyScaleTime, Ease::quadOut);
}

void ComBtnHandler::SetBtnType(bool pIsRv, int pBgIndex, const std::string& pBtnTxt) {
    RvBtn->offer("激励视频_选项", placeOfAnswers, this, [this] { SelectResAc(watchedVideo); });
    showForm(pIsRv, OkBtn->node(), RvBtn->node(), pBtnTxt)->look = BgSprites.at(size_t(pBgIndex));
}

void ComBtnHandler::ClickChildBtn(std::string pName) {
    if (pName == "OkBtn") SelectResAc(tapped);
}

Tween ComBtnHandler::HideUi() {
    node().find<Widget>()->takesInput = false;
    return scaleTo(&node(), 0, keyScaleTime, Ease::quadIn);
}

Ref<ComDialogQuestionPopup> ComDialogQuestionPopup::Open(const DialogLine& line) {
    auto popup = ZubDialogManager::CreatePopup<ComDialogQuestionPopup>("_Popup/ComDialogQuestionPopup");
    popup->SelfLine = line.Id;
    return popup;
}

void ComDialogQuestionPopup::SetType(bool pIsRight, const std::string& pResTxt, const std::string& pDesTxt,
                                     const std::string& pBtnTxt) {
    IsRight = pIsRight;
    RightMark->show(IsRight);
    WrongMark->show(!IsRight);
    TitleText->text = pResTxt;
    DesText->text = pDesTxt;
    RvBtn->node().findBelow<Text>()->text = pBtnTxt;
}

void ComDialogQuestionPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    std::string verdict = IsRight ? "正确" : "错误";
    RvBtn->offer(RvBtn->RvKey, "内容_订单问答结果_" + verdict, this, [this] {
        reportVideo(SelfLine);
        WatchRv = true;
        ClosePopup();
    });
    RvBtn->AnalysisKey = "激励视频_问答选项_" + verdict;
}

void ComDialogQuestionPopup::DestroyPopup() {
    CloseResultAc(WatchRv);
    ZubPopupBase::DestroyPopup();
}
