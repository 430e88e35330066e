// The phone's list of orders, its refresh and its wallpapers.
#include "core/analytics.h"
#include "core/messages/message_clock.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/data/clock_text.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/widgets/open_at.h"
#include "framework/widgets/tip_message.h"
#include "messages/list/skin_cell.h"
#include "messages/phone.h"
#include <ranges>

namespace {
constexpr int usualStoryCount = 2;
const DateTime SkinStartDate = DateTime::of(2022, 4, 30, 0);
const Saved<bool> skinKeyWasUsed{"DialogChangeSkinTip"};

// InitSkinItems unlocks skin 0, so a count of 1 means there is nothing to choose. The key stays
// hidden until a second one is unlocked and the start date has passed.
bool hasSkinsToChooseFrom() {
    int unlocked = 0;
    for (int skin = 0; skin < GameData::DialogSkinCount; ++skin) unlocked += GameData::GetDialogSkinUnlockState(skin);
    return unlocked > 1 && GameData::NowTime() > SkinStartDate;
}
}

void ComDialogPopup::InitMessageItems() {
    // Done before the loop, so that no entries are made for messages that are about to go.
    dropStaleMessages();
    for (const MessagePtr& message : GameData::MessageItemList) AddMessageItem(message);
    // Subscribed after the loop, which has already made the entries for the messages at hand; from
    // here on the events keep the list up to date.
    messageAddedAc.add(this, &ComDialogPopup::AddMessageItem);
    messageRemovedAc.add(this, &ComDialogPopup::RmMessageItem);
    GemRefreshBtn->text = formatText("-{0}", GemCost);
    RvRefreshBtn->offer("激励视频_刷新订单", "内容_订单刷新", this, [this] { AddRefreshMessage(); });
    UpdateMessageLayout();
    showRefreshClock();

    // Friends tell on from message to message, so the one who has just rung is read from his first. The few orders are
    // always in sight.
    auto unread = MessageItemList | std::views::filter([](auto& entry) {
                      return entry->SelfMessage->IsNew && !isLoopOrder(*entry->SelfMessage);
                  });
    if (unread.empty()) return;
    auto& newest = *std::ranges::prev(unread.end());
    // If the unread stories come from customers 5, 8 and 5, the newest is from 5, and the list
    // opens at that customer's first unread one.
    auto first = std::ranges::find(unread, newest->SelfMessage->CustomerId,
                                   [](auto& entry) { return entry->SelfMessage->CustomerId; });
    openListAt((*first)->node(), newest->node());
}

void ComDialogPopup::AddMessageItem(MessagePtr message) {
    bool recurs = isLoopOrder(*message);
    Ref<Scroll> column = recurs ? OrderList : StoryList;
    auto entry = create<ComDialogMessageItem>("_Popup/ComDialogMessageItem", &column->node());
    // Takes the place of the refresh row and pushes it down, so the row stays below the orders. A
    // story is simply added at the end of its column.
    if (recurs) entry->node().setIndex(RefreshRow->index());
    entry->Init(this, message);
    MessageItemList.push_back(entry);
    UpdateMessageLayout();
}

// The entry is found by the message it shows. Its node is destroyed along with the reference, else
// it would stay on the screen.
void ComDialogPopup::RmMessageItem(MessagePtr message) {
    std::erase_if(MessageItemList, [&](const Ref<ComDialogMessageItem>& entry) {
        if (entry->SelfMessage != message) return false;
        entry->node().destroy();
        return true;
    });
    UpdateMessageLayout();
}

// Counts the messages in GameData, not the entries on the screen, so the numbers are already
// complete while InitMessageItems is still adding entries.
void ComDialogPopup::UpdateMessageLayout() {
    constexpr float entryHeight = 190;  // with the gap below it
    int orders = loopOrderCount(), stories = int(GameData::MessageItemList.size()) - orders;
    // One story reads "1/2", three read "3/3": the second number never falls below the first.
    StoryCount->text = formatText("{0}/{1}", stories, std::max(stories, usualStoryCount));  // a level may open several
    OrderCount->text = formatText("{0}/{1}", orders, loopOrderLimit);
    StoryEmpty->show(stories == 0);
    OrderEmpty->show(orders == 0);
    // Offered only while there is room for another order and the first lesson is over.
    RefreshRow->show(orders < loopOrderLimit && GameData::CurFtueStep > TutorialStep::firstMessage);
    showWaysOut();
    // At least one entry high, which leaves room when there are no stories. Three stories ask for
    // 570 plus the upper padding, cut off at mostStoryHeight.
    StoryList->h = std::min(float(std::max(stories, 1)) * entryHeight + StoryList->pad.top, mostStoryHeight);
}

void ComDialogPopup::showRefreshClock() {
    RefreshClock->node().parent()->show(GameData::FtueFinished());
    // Once the time has passed the difference is negative, and the clock stays at zero.
    RefreshClock->text = minuteClock(std::max<int64_t>(RefreshTime() - GameData::NowTime(), 0));
}

// Fills the list up to loopOrderLimit. With a full list just the clock starts anew.
void ComDialogPopup::AddRefreshMessage() {
    restartRefreshClock();
    // The gap is counted once, before the first order is added. Counting again in the condition
    // while also counting down would stop halfway.
    for (int missing = loopOrderLimit - loopOrderCount(); missing > 0; --missing)
        AddMessage(MessageClock::GetRefreshDialog());
}

void ComDialogPopup::refreshForGems() {
    constexpr const char* purpose = "手机消息刷新";
    const float cost = float(GemCost);
    // Checked before anything is spent or added: with too few gems the player gets a tip, and the
    // orders and the clock stay as they are.
    if (ZubKeys::GetCurrency(ZubKeys::GemKey) < cost)
        return ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(ZubKeys::GemKey), ZubKeys::GemKey);
    spend(ZubKeys::GemKey, cost, purpose, &GemRefreshBtn->node());
    Analytics::SendEventByDic("Coin_consume", {{"position", purpose}, {"number", std::to_string(GemCost)}});
    AddRefreshMessage();
}

void ComDialogPopup::InitSkinItems() {
    if (!GameData::GetDialogSkinUnlockState(0)) GameData::SetDialogSkinUnlockState(0, 1);
    ComDialogSkinItem::RefreshStateAc.add(this, &ComDialogPopup::OnRefreshSkinEvent);
    // The event tells of later changes only, so the saved wallpaper is put up here by hand.
    OnRefreshSkinEvent();
    UpdateChangeSkinBtn();
}

/// The first wallpaper is the plain ground of the phone itself.
void ComDialogPopup::OnRefreshSkinEvent() {
    int skin = GameData::DialogSkin;
    // A saved number outside the range is treated like skin 0, so no picture is looked up for a
    // skin that doesn't exist.
    Wallpaper->sprite = skin > 0 && skin < GameData::DialogSkinCount ? ComDialogSkinItem::Wallpaper(skin) : "";
}

void ComDialogPopup::UpdateChangeSkinBtn() {
    // Depends on whether a chat is open, so it has to be worked out again when that changes.
    SkinBtn->show(!chatIsOpen() && hasSkinsToChooseFrom());
    SkinDot->show(GameData::HaveNewDialogSkin > 0);
    SkinHand->show(!skinKeyWasUsed);
}

void ComDialogPopup::pickSkin() {
    ComDialogSkinItem::openPicker();
    GameData::HaveNewDialogSkin = 0;
    skinKeyWasUsed = true;
    CheckMessageCount();
    // Comes last because it reads both values changed above: the dot and the pointing hand go away
    // together.
    UpdateChangeSkinBtn();
}
