/*
 * Lists the festival's chats, plays the chosen one on the phone and lets the player leave for the
 * sled once all are finished. Two lists share the work: MessageItemList keeps the file's order for
 * saving, while DialogItemList is sorted again and again for display. A message's change of state
 * reaches UpdateState through an event, which refreshes the cards and the button and saves if the
 * chat is one of these. ProcessDialog marks the time from the start of a chat until the yard is
 * back.
 */
#include "core/activities/winter.h"
#include "core/cars/special_cars.h"
#include "core/garage/barn.h"
#include "core/scene_id.h"
#include "core/tables/market_tables.h"
#include "core/zub_keys.h"
#include "events/event_popup.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/widgets/tip_message.h"
#include "market/levels/departure.h"
#include "market/rules/purchase.h"
#include "messages/phone.h"
#include <algorithm>

namespace {
/// The snow festival: four chats, and after them the way to the sled's market.
/// While a chat runs it lives on unseen, also through the workshop's scene, for it is the one who stores the finish.
class GameOlympicWinterGamePopup : public ZubPopupBase, public WinterEvent {
public:
    BIND(Node, MessageRoot);
    BIND(Text, BuyText, PriceText);
    BIND(Widget, GoBtn);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        MessageItemList = readMessages();
        BuyText->text = ZubKeys::GetStringStr(float(SelfCur().CurPrice));
        PriceText->with = ZubKeys::GetStringStr(Purchase::deposit(SelfCur()));
        for (const MessagePtr& message : MessageItemList) {
            auto entry = create<ComDialogMessageItem>("GameOlympicWinterGameMessage", MessageRoot);
            entry->Init(nullptr, message);
            entry->ViewBtnClickAc.add(this, &GameOlympicWinterGamePopup::OnDialogItemViewClick);
            DialogItemList.push_back(entry);
        }
        UpdateState("");
        ZubEvents::MessageStateChangeAc.add(this, &GameOlympicWinterGamePopup::UpdateState);
    }

    void ClickChildBtn(std::string pName) override {
        if (pName == "GoBtn") ProcessGoBuyCar();
    }

    // While a chat runs the back key is refused here, so it cannot close the popup that waits for
    // the chat's end.
    bool ProcessBackKeyEvent() override { return !ProcessDialog && ZubPopupBase::ProcessBackKeyEvent(); }

private:
    static const CurGLD& SelfCur() { return GameData::CurCarTypeGldDic.at(SpecialCar::sled); }
    static bool isFinished(const MessagePtr& message) { return message->State != 0; }

    void UpdateState(const std::string& pDialogGroup) {
        // False sorts before true, so open chats come first. The sort starts from the last order,
        // not the file's: if 1 and later 3 are finished, the list goes from 2, 3, 4, 1 to 2, 4, 3,
        // 1.
        std::ranges::stable_sort(DialogItemList, {}, [](auto& entry) { return isFinished(entry->SelfMessage); });
        for (size_t place = 0; place < DialogItemList.size(); ++place) {
            ComDialogMessageItem& entry = *DialogItemList[place];
            entry.node().setIndex(place);
            if (!isFinished(entry.SelfMessage)) continue;
            auto card = entry.node().find<Widget>();
            card->look = "card.done";
            card->takesInput = false;
            entry.ViewBtn->hide();
        }
        GoBtn->look = std::ranges::all_of(MessageItemList, isFinished) ? "key.yellow" : "key.grey";
        if (isOwnChat(pDialogGroup)) writeMessages(MessageItemList);
    }

    void OnDialogItemViewClick(ComDialogMessageItem* entry) {
        if (!ProcessDialog && !isFinished(entry->SelfMessage)) StartDialog(entry->SelfMessage);
    }

    Routine StartDialog(MessagePtr message) {
        BusyPopup busy(this);
        ProcessDialog = true;
        auto phone = ZubDialogManager::CreatePopup<ComDialogPopup>("_Popup/ComDialogPopup");
        HidePopForTask();
        co_await nextFrame();
        phone->ProcessStartDialog(message);
        // Ends when the phone is gone, or when its chat is closed and it accepts the back key
        // again. The phone is tested first because it may vanish during the wait.
        co_await until([phone] { return !phone || (!phone->chatIsOpen() && phone->handleBackEvent); });
        if (phone) phone->ClosePopup();  // who leaves the chat wants this list, not the phone's
        co_await gone(phone);
        // A chat's job can lead through another scene, so the list returns only when the yard is
        // entered and its loading is over.
        co_await until([] { return GameManager::inScene(SceneId::CarsSell) && !GameManager::InLoading; });
        ProcessDialog = false;
        ShowPopForTask();
        // Keeps the popup busy until it has finished opening, as `busy` lives to the end of the
        // routine.
        co_await seconds(animTime);
    }

    void HidePopForTask() {
        bgCanvas->takesInput = false;
        HidePopAnim();
        // The flag is read when the animation is over, not now: if the chat has ended by then, the
        // popup is already back and must stay visible.
        after(animTime, [this] { scaleParent->node().show(!ProcessDialog); });
    }

    void ShowPopForTask() {
        bgCanvas->takesInput = true;
        scaleParent->node().show();
        ShowPopAnim();
    }

    void ProcessGoBuyCar() {
        // Grey is only a look and the button still takes taps, so the condition is tested again
        // here. The first obstacle found is the one that is told.
        if (!std::ranges::all_of(MessageItemList, isFinished)) ZubTipMessage::Show("ui_snow_locked");
        else if (Barn::IsBarnFull()) ZubTipMessage::Show("popup_buycar_tip_barn_full");
        else if (canAfford(ZubKeys::GoldKey, SelfCur().CurPrice)) depart();
    }

    Routine depart() {
        {
            // The inner block ends the busy state and the input lock before the departure and the
            // closing that follow it.
            BusyPopup busy(this);
            InputLock noTouches;
            Departure::pay(SelfCur(), &GoBtn->node(), &node());
            co_await seconds(Departure::time);
        }
        Departure::go(SelfCur());
        ClosePopup();
    }

    std::vector<MessagePtr> MessageItemList;  ///< in the order of the file
    RefList<ComDialogMessageItem> DialogItemList;
    bool ProcessDialog = false;  ///< a chat, or its job, is being played
};
COMPONENT(GameOlympicWinterGamePopup);
}
