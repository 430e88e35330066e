/*
 * Keeps the list of orders, the queue of stories and the clock of the loop orders. A story goes
 * through AddMessageInQue or, with a delay, through the single slot of AddDelayMessage;
 * deliverWaitingMessages moves what is due to AddMessage, which lists, saves and announces it.
 * Orders leave through removeMessages, which saves before it announces. Both queueing and removal
 * raise m_AddNewMessage, and without that flag deliverWaitingMessages does not look at the queue.
 */
#include "core/messages/messages.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/clock_ahead.h"
#include "core/events.h"
#include "core/messages/single_chats.h"
#include "core/tables/order_tables.h"
#include "engine/device/services.h"
#include <algorithm>
#include <functional>

namespace {
constexpr const char* refreshTimeKey = "MessageRefreshTime";
constexpr int refreshSeconds = 600, refreshSecondsInTutorial = 300;
constexpr Vibration newOrderBuzz{.seconds = 0.5f, .intensity = 0.6f, .sharpness = 0.6f};

/// Takes the orders off the list, saves it and tells the screens. False when there was none.
template<class IsMeant> bool removeMessages(IsMeant isMeant) {
    // Collected first and announced last, so that listeners find the list already saved without
    // these orders, while the pointers keep them alive.
    std::vector<MessagePtr> removed;
    std::erase_if(GameData::MessageItemList, [&](const MessagePtr& message) {
        if (!isMeant(*message)) return false;
        removed.push_back(message);
        return true;
    });
    if (removed.empty()) return false;
    GameData::SaveMessages();
    Messages::m_AddNewMessage = true;  // its like may wait for it to go
    for (const MessagePtr& message : removed) Messages::messageRemovedAc(message);
    Messages::CheckMessageCount();
    return true;
}

/// Of all stories, in seconds.
int longestDelay() {
    int longest = 0;
    for (const StoryCue& story : GameData::storyCues) longest = std::max(longest, story.seconds);
    return longest;
}

bool isStale(const MessageItem& message) {
    if (message.Type == PhoneMessageType::SellCar) {
        // A sale goes stale once the player's car is gone or can no longer be sold.
        CarPtr car = CarStock::find(message.CarBuyNum);
        if (!car || !car->CanInSellOrder()) return true;
    }
    // Only a race may be about the concept car.
    return message.Type != PhoneMessageType::CarRace &&
           (message.CarType == SpecialCar::conceptCar ||
            (message.SelfCar && message.SelfCar->Type == SpecialCar::conceptCar));
}
}

MessagePtr Messages::AddMessage(const std::string& pGroup) {
    MessagePtr message = GetMessage(pGroup);
    if (!message) return nullptr;
    // The first sale also counts as today's, which keeps countToSellOrder from sending the daily
    // one on top.
    if (pGroup == SingleChat::firstSale && !firstSellOrderSent) {
        firstSellOrderSent = true;
        GameData::ComSellOrderTime = GameData::Today();
    }
    message->CurGroup().AppearedCount() += 1;
    // Raised before SaveMessages, because listText writes this number into the file with every
    // order.
    MessageItem::CurMessageIndex += 1;
    GameData::MessageItemList.push_back(message);
    GameData::SaveMessages();

    if (!phone) {
        HaveNewMessage = true;
        if (GameData::EnableShake) deviceServices().vibrate(newOrderBuzz);
    }
    messageAddedAc(message);
    CheckMessageCount();
    AddNewMessage = true;
    return message;
}

void Messages::RmMessage(const std::string& pGroup) {
    removeMessages([&](const MessageItem& listed) { return listed.DialogGroup == pGroup; });
}

bool Messages::deleteMessage(MessagePtr message) {
    // Taken before the removal. Leaving a full list starts a whole new period; otherwise the
    // orders that fell due meanwhile would move in at once.
    bool wasFull = loopOrderCount() >= loopOrderLimit;
    // Compared by address, so a twin of the same group stays; null matches nothing.
    if (!removeMessages([&](const MessageItem& listed) { return &listed == message.get(); })) return false;
    // The clock stood still while the list was full. A friend's story takes no place in it.
    if (wasFull && loopOrderCount() < loopOrderLimit) restartRefreshClock();
    return true;
}

void Messages::CleanMessages() {
    removeMessages([](const MessageItem&) { return true; });
    restartRefreshClock();
    HaveNewMessage = false;
    // removeMessages returns early on an empty list, so the count is checked here as well.
    CheckMessageCount();
}

void Messages::dropStaleMessages() { removeMessages(isStale); }

bool Messages::hasSomethingToRead() {
    // An empty list also gives false, since all_of holds for no elements.
    return !std::ranges::all_of(GameData::MessageItemList, [](auto& listed) { return isStale(*listed); });
}

bool Messages::rings() {
    auto calls = [](const MessagePtr& listed) { return listed->IsNew && !isStale(*listed); };
    return HaveNewMessage && std::ranges::any_of(GameData::MessageItemList, calls);
}

bool Messages::isListed(const std::string& group) {
    return std::ranges::any_of(GameData::MessageItemList, [&](auto& listed) { return listed->DialogGroup == group; });
}

void Messages::saveWork() {
    GameData::SaveCarRecord();
    if (!CurMessage) return;
    if (isListed(CurMessage->DialogGroup)) GameData::SaveMessages();
    else ZubEvents::MessageStateChangeAc(CurMessage->DialogGroup);  // an event stores its orders itself
}

void Messages::noteJobDone() {
    // CurMessage must be set here; saveWork alone allows null.
    if (isListed(CurMessage->DialogGroup)) CurMessage->State = 1;  // an event takes that for paid
    saveWork();
}

bool Messages::isLoopOrder(const MessageItem& message) {
    return !message.CurGroup().IsStory && message.DialogGroup != SingleChat::dailySale &&
           message.DialogGroup != SingleChat::discount;
}

int Messages::loopOrderCount() {
    return int(std::ranges::count_if(GameData::MessageItemList, [](auto& listed) { return isLoopOrder(*listed); }));
}

// Until a time is stored it lies a day back: once the tutorial is finished, 86400 / 600 + 1 = 145
// orders fall due at once, as far as loopOrderLimit leaves room.
DateTime Messages::RefreshTime() { return Saved<DateTime>(refreshTimeKey, GameData::NowTime() - days); }

void Messages::setRefreshTime(DateTime time) {
    Saved<DateTime>(refreshTimeKey).set(time);
    TempTimer = 0;
}

void Messages::restartRefreshClock() { setRefreshTime(GameData::NowTime() + MessageRefresDuration()); }

int Messages::MessageRefresDuration() { return GameData::FtueFinished() ? refreshSeconds : refreshSecondsInTutorial; }

std::vector<std::string> Messages::queuedMessages() {
    std::vector<std::string> groups;
    // A stored {} means an empty queue; it is a JSON object, while groups needs an array.
    if (std::string stored = NeedAddMessages; stored != "{}") fromJson(stored, groups, "the saved key NeedAddMessages");
    return groups;
}

void Messages::AddMessageInQue(const std::string& pMessage) {
    std::vector<std::string> groups = queuedMessages();
    // A group waits once at most; queueing it again changes nothing.
    if (std::ranges::count(groups, pMessage)) return;
    groups.push_back(pMessage);
    NeedAddMessages = toJson(groups);
    m_AddNewMessage = true;
}

void Messages::bringStories(Cue cue, const std::string& of) {
    for (const StoryCue& story : GameData::storyCues) {
        if (story.cue != cue || story.of != of) continue;
        if (story.seconds > 0) AddDelayMessage(story.group, story.seconds);
        else AddMessageInQue(story.group);
    }
}

void Messages::addStoryOnce(const std::string& group) {
    Saved<int> told("Story_" + group);
    if (told > 0 || std::ranges::count(queuedMessages(), group)) return;  // one that waits would swallow it
    AddMessageInQue(group);
    // Marked after queueing: a stop between the two leaves the story queued, not lost.
    told = 1;
}

void Messages::queueTwins() {
    std::vector<MessagePtr> twins;
    for (const MessagePtr& message : GameData::MessageItemList) {
        // With twins numbered 3 and 7 and no work on either, 7 goes back to the queue; if only 7
        // holds work, 3 goes; if both do, both stay.
        auto comesFirst = [&](const MessagePtr& other) {
            return other != message && other->DialogGroup == message->DialogGroup &&
                   (other->holdsWork() || other->Index < message->Index);
        };
        if (message->CurGroup().IsStory && !message->holdsWork() &&
            std::ranges::any_of(GameData::MessageItemList, comesFirst))
            twins.push_back(message);
    }
    for (const MessagePtr& twin : twins) AddMessageInQue(twin->DialogGroup);
    removeMessages([&](const MessageItem& listed) { return std::ranges::count(twins, &listed, &MessagePtr::get) > 0; });
}

void Messages::AddDelayMessage(const std::string& pMessage, int pTimeSecond) {
    // There is one slot. With A waiting, B takes it and A is queued at once, ahead of its time;
    // the same group again just restarts its wait.
    std::string pending = DelayMessageId;
    if (!pending.empty() && pending != pMessage) AddMessageInQue(pending);
    DelayMessageId = pMessage;
    DelayMessageTime = GameData::NowTime() + pTimeSecond;
}

void Messages::deliverWaitingMessages() {
    if (std::exchange(m_AddNewMessage, false)) {
        // A story that comes twice, as the ending does, waits until the first has gone.
        std::vector<std::string> due = queuedMessages();
        // With A, B and C queued and B listed, A and C move to the front and are sent in that
        // order; B stays queued.
        auto listed = std::ranges::stable_partition(due, std::not_fn(isListed));
        std::vector<std::string> waiting(listed.begin(), listed.end());
        due.erase(listed.begin(), listed.end());
        if (!due.empty()) {
            Analytics::SendEvent("Phone_message_send");
            // Stored before the orders are added: listeners of messageAddedAc may queue more,
            // which a later write would erase.
            NeedAddMessages = toJson(waiting);
            for (const std::string& group : due) AddMessage(group);
        }
    }
    if (std::string delayed = DelayMessageId; !delayed.empty()) {
        limitWait(DelayMessageTime, longestDelay());
        if (DelayMessageTime.get() >= GameData::NowTime()) return;
        AddMessage(delayed);
        // Cleared even if AddMessage gave null, so a story that cannot be made is not tried again
        // on each call.
        DelayMessageId = "";
        Analytics::SendEvent("Phone_message_send");
    }
}
