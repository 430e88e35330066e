/*
 * Settles what changes hands when the running order is completed, refused or paid out. `Complete`
 * sets `completed`, and from then on `goOnAt` notes as owed the reward plus whatever the lines
 * ahead will bring. A later payment first moves that debt on to the next line and then books its
 * money, so that nothing is both paid and owed. Before completion the debt works the other way
 * round and holds what would undo the red packs paid so far. `payReward` clears the debt and pays
 * the reward, while `close` settles what is left.
 */
#include "messages/rules/order_deal.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/events.h"
#include "core/garage/barn.h"
#include "core/messages/single_chats.h"
#include "core/money.h"
#include "core/tables/order_tables.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"
#include <cmath>

namespace {
constexpr const char* paidInChat = "订单对话过程获得";

void moveTutorialOn(const std::string& group) {
    // The step is set only while it is below `secondCard`, so an order of this group cannot put a
    // more advanced player back.
    if (group == SingleChat::firstCustomer && GameData::CurFtueStep < TutorialStep::secondCard)
        GameData::CurFtueStep = TutorialStep::secondStory;
    if (group != SingleChat::secondCustomer || GameData::FtueFinished()) return;
    GameData::CurFtueStep = TutorialStep::freePurchase;
    Analytics::SendExtraEvent(Analytics::Key_Ftue);
    Analytics::SendEventDicByAf("af_complete_newbie", {}, false);
}

// The pay is 1.2 times the list price, so 1200 for a car listed at 1000. The red pack for a sale
// only shows this sum, because it is booked here. The sale is counted only if the car could be
// taken out of the stock.
void sellCar(const MessageItem& order) {
    Money::add(ZubKeys::GoldKey, LineRules::salePrice(), paidInChat);
    if (CarStock::remove(CarStock::find(order.CarBuyNum))) GameData::AddSellCarNum(order.CarType);
}

CarPtr gainCar(const MessageItem& order) {
    CarPtr car = order.SelfCar;
    car->GetChanel = CarStock::forOrder;
    car->InRepair = !car->IsClear();  // the yard clears away unrepaired cars: a launch must lead to the workshop
    CarStock::keep(car);
    return car;
}

/// Like all cars that come by an order, one that the player was sent to buy takes no place in his barn.
void makeRoomFor(const CarPtr& boughtCar) {
    if (!boughtCar) return;
    boughtCar->GetChanel = CarStock::forOrder;
    GameData::SaveCarRecord();
    Barn::BarnRedPoint();
}

// `RewardFactor` multiplies every currency, `cashFactor` only the cash. With factors of 1 and 2, a
// reward of 500 cash and 20 popularity becomes 1000 and 20.
OrderDebt::Amounts rewardWith(int cashFactor) {
    OrderDebt::Amounts reward;
    for (auto& [currency, amount] : Messages::CurMessage->RewardDic)
        reward[currency] = double(Messages::RewardFactor) * amount * (currency == ZubKeys::GoldKey ? cashFactor : 1);
    return reward;
}

std::string lineAfter(const DialogLine& line) { return line.SelectList.empty() ? "" : line.SelectList[0].Content; }
}

CarPtr OrderDeal::Complete() {
    MessagePtr order = Messages::CurMessage;
    const std::string& group = order->DialogGroup;
    Analytics::SendEventByDic("Phone_message_success", {{"message_id", group}});
    Messages::deleteMessage(order);
    completed = true;
    // Notes the reward and the pay of the closing lines as owed before anything else happens, so
    // they are not lost if the game ends during those lines.
    goOnAt(order->CurGroup().EndDiaglog);

    if (order->Type == PhoneMessageType::SellCar) sellCar(*order);
    if (order->Type == PhoneMessageType::FindCar && order->leavesCar()) makeRoomFor(CarStock::find(order->CarBuyNum));
    // A bought car always becomes the player's, a refitted one only if the order leaves it to him.
    // The car of a `FindCar` order is in the stock already and was only marked above.
    bool bringsCar =
        order->Type == PhoneMessageType::BuyCar || (order->Type == PhoneMessageType::Refit && order->leavesCar());
    CarPtr gained = bringsCar ? gainCar(*order) : nullptr;

    ZubEvents::MessageFinishAc(order);
    GameData::MixOrderFinishNum += 1;
    Tasks::UpdateDailyTaskAc(GameTaskType::OderMsgCount);
    Tasks::UpdateAchievementAc(GameAchievementType::OderMsgCount);
    order->State = 1;
    ZubEvents::MessageStateChangeAc(group);
    Messages::bringStories(Cue::order, group);
    moveTutorialOn(group);
    return gained;
}

void OrderDeal::refuse() {
    MessagePtr order = Messages::CurMessage;
    Messages::bringStories(Cue::refusal, order->DialogGroup);
    if (!order->holdsWork()) Messages::deleteMessage(order);
}

void OrderDeal::startDiscount() {
    Messages::RefreshPriceOffTime = -1;
    // The task is made from the order, so this must come before the order is deleted.
    Tasks::SetSaletTask(*Messages::CurMessage);
    Messages::deleteMessage(Messages::CurMessage);
}

RedPack OrderDeal::payRedPack(const DialogLine& line) {
    RedPack pack = LineRules::redPackOf(line);
    // The amount is negative, since the player pays, but the car remembers a positive price.
    if (pack.isCarPrice) Messages::CurMessage->SelfCar->GetPrice = truncateToInt(std::abs(pack.amount));
    if (!pack.isBooked) return pack;
    if (completed) {
        // The debt is worked out anew from the line after this one, so this pack drops out of it
        // before its money is booked.
        goOnAt(lineAfter(line));
    } else {
        // The deal may still fall through, and the chat be played again: then this is undone.
        OrderDebt::Amounts owed = OrderDebt::owed();
        // Undoing gives back no more than the player had: with 300 in cash and a price of 500,
        // only 300 is noted. The cash must therefore be read before `Money::add` changes it. A
        // pack that brings 200 lowers the debt by 200 instead.
        owed[ZubKeys::GoldKey] -= std::max<double>(pack.amount, -ZubKeys::GetCurrency(ZubKeys::GoldKey));
        OrderDebt::Note(owed);
    }
    Money::add(ZubKeys::GoldKey, pack.amount, paidInChat);
    return pack;
}

int OrderDeal::payExperience(const DialogLine& line) {
    int experience = LineRules::experienceOf(line);
    goOnAt(lineAfter(line));
    Money::book(ZubKeys::PopKey, experience);
    return experience;
}

void OrderDeal::goOnAt(const std::string& line) {
    if (!completed) return;
    // A higher cash factor counts only in `payReward`, so until then the plain reward is owed.
    OrderDebt::Amounts owed = rewardWith(1);
    for (auto& [currency, amount] : LineRules::payAhead(line)) owed[currency] += amount;
    OrderDebt::Note(owed);
}

OrderDebt::Amounts OrderDeal::payReward(int cashFactor) {
    // Taking the flag back makes a second call return an empty reward and pay nothing.
    if (!std::exchange(completed, false)) return {};
    OrderDebt::Note({});
    OrderDebt::Amounts reward = rewardWith(cashFactor);
    for (auto& [currency, amount] : reward) {
        if (currency == ZubKeys::GoldKey) Money::add(ZubKeys::GoldKey, amount, "订单完成收益");
        else Money::book(currency, amount);
    }
    return reward;
}

bool OrderDeal::close() {
    completed = false;
    return OrderDebt::settle();
}
