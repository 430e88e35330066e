/*
 * Reads, checks and writes the file of customers' orders, and tells how far an order has come.
 * initMessageRecord opens the file once and passes its text through readMessages to readList,
 * which sets each order's kind by its chat, drops what cannot be played and stores the counter.
 * SaveMessages goes the other way through listText. Both directions pass the saved CurMessageIndex
 * through counterInFile, which has to be set before orders are read or written.
 */
#include "core/message_item.h"
#include "core/cars/car_stock.h"
#include "core/game_data.h"
#include "core/store/record_file.h"
#include "core/tables/order_tables.h"
#include "engine/core/log.h"
#include "engine/data/afresh.h"
#include "engine/data/text.h"

const Saved<int> MessageItem::CurMessageIndex{"ComMessageIndex"};

// These lookups throw for an unknown key. Orders from the file have passed cannotBePlayed, which
// ensures the group and the customer.
const DialogGroup& MessageItem::CurGroup() const { return GameData::DialogGroupDic.at(DialogGroup); }
const CustomerData& MessageItem::CurCustomer() const { return GameData::CustomerDataDic.at(CustomerId); }
const CurGLD& MessageItem::GetCurGLD() const { return GameData::CurCarTypeGldDic.at(CarType); }

bool MessageItem::hasJob() const {
    using enum PhoneMessageType;
    return Type == Repair || Type == Refit || Type == FindCar || Type == CarRace;
}

/// A car that the player was sent to buy for himself is his, and whatever he has done with it since.
bool MessageItem::isJobDone() const {
    return State != 0 || (Type == PhoneMessageType::FindCar && leavesCar() && !CarBuyNum.empty());
}

bool MessageItem::leavesCar() const {
    const OrderCar* car = GameData::orderCars.find(DialogGroup);
    return car && car->staysWithPlayer;
}

bool MessageItem::holdsWork() const {
    // One finished repair is enough, even while State is still 0.
    bool isBegun = Type == PhoneMessageType::Repair && SelfCar &&
                   std::ranges::any_of(SelfCar->AllOpeList, [](const OpePtr& repair) { return repair->IsFinished; });
    return isJobDone() || isBegun || holdsPaidParts();
}

CarPtr MessageItem::foundCar() const {
    // The kind is checked first because CarBuyNum can also name a car of the player's that is
    // being sold.
    CarPtr car = Type == PhoneMessageType::FindCar ? CarStock::find(CarBuyNum) : nullptr;
    return car && !car->IsShow && !car->isKingCar() && !car->hasPaidParts() ? car : nullptr;
}

std::vector<MessagePtr> GameData::MessageItemList = afresh(MessageItemList);
static bool messageFileIsOpen = afresh(messageFileIsOpen);

static const OrderedMap<std::string, PhoneMessageType> kindOfTag{
    {"[整备]", PhoneMessageType::Repair},   {"[改装]", PhoneMessageType::Refit},
    {"[买车]", PhoneMessageType::BuyCar},   {"[找车]", PhoneMessageType::FindCar},
    {"[卖车]", PhoneMessageType::SellCar},  {"[问答]", PhoneMessageType::Question},
    {"[行情]", PhoneMessageType::PriceOff}, {"[比赛]", PhoneMessageType::CarRace}};

// Null for an unknown group and for a tag outside kindOfTag; readList then leaves the Type that
// the file gave.
const PhoneMessageType* MessageItem::kindOf(const std::string& dialogGroup) {
    const ::DialogGroup* group = GameData::DialogGroupDic.find(dialogGroup);
    return group ? kindOfTag.find(group->Tag) : nullptr;
}

/// Only quizzes and stories may be about no car, and only two more kinds name a model without bringing a car.
static bool hasItsCar(const MessageItem& message) {
    using enum PhoneMessageType;
    constexpr PhoneMessageType bringsCar[] = {Repair, Refit, BuyCar, SellCar, CarRace};
    if (message.Type == FindCar || message.Type == PriceOff) return !message.CarType.empty();
    return message.SelfCar || !std::ranges::count(bringsCar, message.Type);
}

/// An order from other sheets than this build's, or without its car, could be neither shown nor played.
static bool cannotBePlayed(const MessagePtr& message, const std::string& file) {
    if (!message) return true;
    // An empty type passes here; hasItsCar decides whether the order may lack one.
    auto isKnownCar = [](const std::string& type) {
        return type.empty() || GameData::AllCarConfigurationDic.has(type);
    };
    if (GameData::DialogGroupDic.has(message->DialogGroup) && GameData::CustomerDataDic.has(message->CustomerId) &&
        isKnownCar(message->CarType) && (!message->SelfCar || isKnownCar(message->SelfCar->Type)) &&
        hasItsCar(*message))
        return false;
    logs::warning(
        formatText("{0}: the chat, customer or car of {1} is unknown or missing ({2}, {3}, {4}); it is dropped", file,
                   message->Id(), message->DialogGroup, message->CustomerId, message->CarType));
    return true;
}

void MessageItem::afterReading() {
    std::erase(TempCars, nullptr);
    // Filled from the car, since GetCurGLD looks up by CarType alone.
    if (SelfCar && CarType.empty()) CarType = SelfCar->Type;
}

bool MessageItem::readList(const std::string& text, std::vector<MessagePtr>& list, const std::string& file) {
    // Seeded with the stored number: an empty list carries no counter, and a leftover value would
    // otherwise be stored in its place.
    counterInFile = CurMessageIndex;
    if (!fromJson(text, list, file)) return false;
    if (CurMessageIndex != counterInFile) CurMessageIndex = counterInFile;
    for (const MessagePtr& message : list)  // its chat decides what it asks for, not a damaged number
        if (auto kind = message ? kindOf(message->DialogGroup) : nullptr) message->Type = *kind;
    // Runs after the kinds are set, because hasItsCar judges by Type: a repair chat without a
    // SelfCar is dropped, whatever number the file held.
    std::erase_if(list, [&](const MessagePtr& message) { return cannotBePlayed(message, file); });
    return true;
}

std::string MessageItem::listText(const std::vector<MessagePtr>& list) {
    // Each order writes counterInFile, so a number raised since the last read has to be copied
    // here first.
    counterInFile = CurMessageIndex;
    return toJson(list);
}

void GameData::initMessageRecord() {
    // A second call would read the file over orders changed in memory.
    if (!messageFileIsOpen) openRecordFile(MessageRecFile, "[]", readMessages);
    messageFileIsOpen = true;
}

bool GameData::readMessages(const std::string& pContent) {
    return MessageItem::readList(pContent, MessageItemList, MessageRecFile);
}

void GameData::SaveMessages() { saveRecordFile(MessageRecFile, MessageItem::listText(MessageItemList)); }
