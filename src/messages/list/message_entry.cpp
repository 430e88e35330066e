/*
 * Fills a row of an order list and keeps its finished mark in step with the order's state. A tap
 * on ViewBtn reaches listeners first, then clears the new mark and, where the list belongs to a
 * phone, opens the chat.
 */
#include "messages/list/message_entry.h"
#include "core/events.h"
#include "messages/chat/emoji_text.h"
#include "messages/chat/reward_panel.h"
#include "messages/phone.h"

COMPONENT(ComDialogMessageItem);

void ComDialogMessageItem::Init(ComDialogPopup* pPopup, MessagePtr pMessage) {
    DialogPopup = pPopup;
    SelfMessage = pMessage;
    node().name = pMessage->DialogGroup;
    Avatar->sprite = pMessage->CurCustomer().GetAvatar();
    NameText->text = pMessage->CurCustomer().GetName();
    EmojiTextManager::Instance()->SetUITextThatHasEmoji(*InfoText, pMessage->CurGroup().ContentTxt);
    RewardRoot->show(!createRewardRows(*pMessage, "_Popup/ComDialogMessageItemReward", RewardRoot).empty());
    StarRow->lit = pMessage->Star;
    StarRow->node().show(pMessage->Star > 0);
    RedPoint->show(pMessage->IsNew);
    UpdateState(pMessage->DialogGroup);
    ZubEvents::MessageStateChangeAc.add(this, &ComDialogMessageItem::UpdateState);
}

// The id goes unused: whichever order changed, the row reads its own state again.
void ComDialogMessageItem::UpdateState(const std::string&) {
    if (FinishUi) FinishUi->show(SelfMessage->State != 0);
}

void ComDialogMessageItem::ClickChildBtn(std::string pName) {
    // optional: no row has the second key now
    if (pName == "ViewBtn" || pName == "TempView") ViewBtnClickAc(this);
    if (pName != "ViewBtn") return;
    RedPoint->hide();
    // Saves only on the first view, when the flag was still set.
    if (std::exchange(SelfMessage->IsNew, false)) GameData::SaveMessages();
    if (DialogPopup) DialogPopup->ProcessStartDialog(SelfMessage);
}
