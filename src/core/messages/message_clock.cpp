/*
 * Decides when customers write: it tops up the loop orders, tries the daily sale and counts down
 * to the discount. Loop orders come from GetRefreshDialog, which walks a saved position through
 * RandomDialogList and passes over what the player cannot use yet; Messages then creates and lists
 * them. runSecond has to run once a second, since two of its counters move by one per call.
 */
#include "core/messages/message_clock.h"
#include "core/cars/car_save_data.h"
#include "core/cars/king_cars.h"
#include "core/clock_ahead.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/popularity.h"
#include "core/selling/sell_yard.h"
#include "core/tables/dialog_tables.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "engine/core/world.h"
#include <algorithm>

namespace {
constexpr int openingOrders = 4;  // at the head of the round; they come only once
constexpr int secondsBetweenSellOrderTries = 720;
constexpr int levelOfDiscounts = 4, leastSecondsToDiscount = 900, mostSecondsToDiscount = 1200;
constexpr int levelOfEnding = 11;

void topUpLoopOrders() {
    DateTime due = Messages::RefreshTime(), now = GameData::NowTime();
    int64_t period = std::max(Messages::MessageRefresDuration(), 1);
    // The local due keeps its old value, which lies ahead of now, so this call ends at the next
    // test.
    if (due - now > period) Messages::restartRefreshClock();  // the device's clock was ahead
    if (!GameData::FtueFinished() || due >= now) return;
    Messages::dropStaleMessages();  // or bids that have lapsed, for which no phone rings, would keep all others out
    // Due 1500 s ago with a period of 600 gives 1500 / 600 + 1 = 3 orders, and the next falls due
    // 300 s from now; with room for two, two are added.
    int64_t count = std::min<int64_t>((now - due) / period + 1, Messages::loopOrderLimit - Messages::loopOrderCount());
    if (count <= 0) return;
    for (int added = 0; added < count; ++added)
        if (auto group = MessageClock::GetRefreshDialog(); !group.empty()) Messages::AddMessage(group);
    Messages::setRefreshTime(due + period * count);
    Messages::TempTimer = 0;
}

void countToSellOrder() {
    // The cap makes a stored value that is too large fire at once. The day is noted only when
    // AddMessage succeeds, so a failed try is repeated 720 seconds later.
    int seconds = std::min<int>(MessageClock::RefreshOrderTime, secondsBetweenSellOrderTries) + 1;
    bool due = seconds >= secondsBetweenSellOrderTries;
    MessageClock::RefreshOrderTime = due ? 0 : seconds;
    if (due && !hasBegunToday(GameData::ComSellOrderTime) && Messages::AddMessage(SingleChat::dailySale))
        GameData::ComSellOrderTime = GameData::Today();
}

void countToDiscount() {
    if (Tasks::CarSaleTask.State != 0 || Popularity::CarPopularityLevel() < levelOfDiscounts) return;
    // A stored 1 becomes 0 and sends; a stored 0 becomes -1 and just draws a new wait of 900 to
    // 1200 seconds.
    int left = std::max<int>(Messages::RefreshPriceOffTime, -1) - 1;
    if (left == 0 && !Messages::isListed(SingleChat::discount)) Messages::AddMessage(SingleChat::discount);
    Messages::RefreshPriceOffTime =
        left > 0 ? left : world().random.whole(leastSecondsToDiscount, mostSecondsToDiscount + 1);
}

/// Orders to refit or to sell wait until the player has learnt that.
bool comesTooEarly(const std::string& id) {
    if (GameData::CurFtueStep > TutorialStep::refit) return false;
    auto group = GameData::DialogGroupDic.find(id);
    return (group && group->Tag == "[改装]") || id == SingleChat::dustyCar || id == SingleChat::firstSale;
}

bool ownsCarToSell() {
    auto canBeSold = [](auto& entry) { return entry.second->CanInSellOrder(); };
    return std::ranges::any_of(GameData::SaveData->AllCarDic, canBeSold);
}

/// The next customer takes his turn, which may have been paid for.
bool findsNoCar(const std::string& id) {
    const PhoneMessageType* kind = MessageItem::kindOf(id);
    return kind && *kind == PhoneMessageType::SellCar && !ownsCarToSell();
}

bool firstSellOrderDue() { return !Messages::firstSellOrderSent.isStored() && ownsCarToSell(); }
}

void MessageClock::runSecond() {
    topUpLoopOrders();
    countToSellOrder();
    countToDiscount();
}

std::string MessageClock::GetRefreshDialog() {
    auto& round = GameData::RandomDialogList;
    int length = int(round.size()), position = std::max<int>(GameData::CurRandomDialogIndex, 0);
    for (int tried = 0; tried < length; ++tried) {
        // With ten groups the position runs from 0 to 9, then from 4 to 9 again; with four or
        // fewer the round ends after its first pass.
        if (position >= length) position = openingOrders;
        if (position >= length) break;
        const std::string& candidate = round[position++];
        bool firstSell = firstSellOrderDue();
        if (!firstSell && (comesTooEarly(candidate) || findsNoCar(candidate))) continue;
        // Stored only with a hit: when nothing suits, the next call starts at the same place.
        GameData::CurRandomDialogIndex = position;
        return firstSell ? SingleChat::firstSale : candidate;
    }
    return "";
}

void MessageClock::CheckUserState() {
    // Runs whatever Abtest_GP_ABCTest holds; the stories below need it to be 0.
    Messages::queueTwins();
    if (GameData::Abtest_GP_ABCTest != 0) return;
    KingCars::checkReunionStory();
    if (SellYard::CurLevel >= levelOfEnding) Messages::addStoryOnce(SingleChat::ending);
}
