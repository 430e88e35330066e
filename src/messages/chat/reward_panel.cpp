/*
 * Builds a row for each currency of an order's reward and animates the rows in two forms: a card
 * that drops in and destroys itself, and a popup that waits for the player. InitUis comes first,
 * since the entrance, the card's effect and the doubling all find their rows in RewardDic.
 * Collecting, with or without the video, only clears ShouldWait and fades the buttons; the panel
 * stays until ClosePopup fades and destroys it.
 */
#include "messages/chat/reward_panel.h"
#include "core/analytics.h"
#include "core/messages/messages.h"
#include "core/zub_keys.h"
#include "framework/sound/sound_manager.h"
#include "messages/chat/emoji_text.h"

COMPONENT(ComDialogMessageReward);

namespace {
constexpr float stepTime = 0.3f, fadeTime = 0.2f;

void hideForEntrance(Widget& widget) {
    widget.alpha = 0;
    widget.node().scale = vec3(0);
}

void popIn(Widget& widget) {
    fadeTo(&widget, 1, stepTime);
    scaleTo(&widget.node(), 1, stepTime, Ease::backOut);
}
}

bool paysForCar(const MessageItem& order) { return order.Type == PhoneMessageType::FindCar && !order.leavesCar(); }

RefList<ComRewardHandler> createRewardRows(const MessageItem& order, const std::string& rowTemplate, Node* parent,
                                           float factor) {
    RefList<ComRewardHandler> rows;
    for (auto& [currency, amount] : order.RewardDic) {
        rows.push_back(create<ComRewardHandler>(rowTemplate, parent));
        // The fraction is dropped: 25 at a factor of 1.5 gives 37.5 and shows 37.
        rows.back()->InitUi(currency, truncateToInt(amount * double(factor)), true);
    }
    return rows;
}

void ComDialogMessageReward::InitUis(MessagePtr pMessage, bool pIsPopup) {
    SelfMessage = pMessage;
    if (Avatar) Avatar->sprite = pMessage->CurCustomer().GetAvatar();
    if (RewardTitleText)
        EmojiTextManager::Instance()->SetUITextThatHasEmoji(*RewardTitleText, pMessage->CurGroup().ContentTxt);
    const char* rowTemplate = pIsPopup ? "_Popup/ComDialogRewardPopupItem" : "_Popup/ComDialogReward";
    for (auto& row : createRewardRows(*pMessage, rowTemplate, RewardRoot, Messages::RewardFactor))
        RewardDic[row->RewardType] = row;
    if (CarPriceTip) CarPriceTip->show(paysForCar(*pMessage));
    if (TitleTip && BtnCanvas) playEntrance();
}

Routine ComDialogMessageReward::ProcessShowEffect() {
    constexpr float travelTime = 0.6f, readingTime = 1.8f;
    // With positions measured from the centre, a screen 1920 high and a card of 400 give 1160,
    // which puts the card's lower edge at 960, just on the screen's upper edge.
    float aboveScreen = (ui::screen().size.y + ui::sizeOf(&RootCanvas->node()).y) / 2;
    RootCanvas->node().position.y = aboveScreen;
    for (auto& [currency, row] : RewardDic) row->node().scale = vec3(0);
    co_await moveYTo(&RootCanvas->node(), 0, travelTime, Ease::backOut);
    playSound("_Sounds/effect_pop", 0.5f);
    for (auto& [currency, row] : RewardDic) scaleTo(&row->node(), 1, stepTime, Ease::backOut);
    co_await seconds(readingTime);
    co_await moveYTo(&RootCanvas->node(), aboveScreen, travelTime, Ease::backIn);
    node().destroy();
}

Routine ComDialogMessageReward::playEntrance() {
    hideForEntrance(*TitleTip);
    hideForEntrance(*BtnCanvas);
    for (auto& [currency, row] : RewardDic) {
        row->node().find<Widget>()->alpha = 0;
        hideForEntrance(*row->IconImage);
        hideForEntrance(*row->AmountText);
    }
    co_await seconds(stepTime);

    // Centres the row: two rewards stand at -150 and 150, three at -240, 0 and 240, a single one
    // at 0.
    float spacing = RewardDic.size() > 2 ? 240 : 300, x = -spacing * float(RewardDic.size() - 1) / 2;
    for (auto& [currency, row] : RewardDic) {
        fadeTo(row->node().find<Widget>(), 1, stepTime);
        moveXTo(&row->node(), std::exchange(x, x + spacing), stepTime, Ease::quadOut);
    }
    // The slide takes half of this; the rest is a pause before the icons pop in.
    co_await seconds(2 * stepTime);

    playSound("_Sounds/levelupg");
    popIn(*TitleTip);
    for (auto& [currency, row] : RewardDic) {
        popIn(*row->IconImage);
        popIn(*row->AmountText);
    }
    if (RewardEiffct) RewardEiffct->show();
    co_await seconds(stepTime);
    popIn(*BtnCanvas);
}

void ComDialogMessageReward::InitBtns(const std::string& pRvKey) {
    ShouldWait = true;
    WatchRv = false;
    RvBtn->node().show(RewardDic.has(ZubKeys::GoldKey));  // the video doubles nothing else
    RvBtn->offer(pRvKey, "内容_订单领取奖励", this, [this] {
        // A video that ends after the player has collected must not double anything or close a
        // second time.
        if (!ShouldWait) return;
        Analytics::SendEventByDic("Phone_message_end_RV", {{"message_id", SelfMessage->DialogGroup}});
        // Set before ClickCloseBtn clears ShouldWait, so that whoever waits for that flag already
        // finds the outcome here.
        WatchRv = true;
        if (auto* cash = RewardDic.find(ZubKeys::GoldKey)) (*cash)->RefreshValue(2 * (*cash)->RewardValue);
        ClickCloseBtn();
    });
    RootCanvas->alpha = 0;
    fadeTo(RootCanvas, 1, fadeTime);
}

void ComDialogMessageReward::ClickCloseBtn() {
    ShouldWait = false;
    // Input goes off at once, not after the fade, so a second tap cannot collect again.
    BtnCanvas->takesInput = false;
    fadeTo(BtnCanvas, 0, fadeTime);
}

void ComDialogMessageReward::ClosePopup() {
    fadeTo(RootCanvas, 0, fadeTime).then([this] { node().destroy(); });
}
