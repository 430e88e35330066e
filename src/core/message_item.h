#pragma once
#include "core/cars/car_data.h"
#include "core/tables/dialog_tables.h"

enum class PhoneMessageType {
    Repair = 10,
    Refit = 20,
    BuyCar = 30,   ///< the customer offers a car
    FindCar = 40,  ///< the customer wants one found on the market
    SellCar = 50,  ///< the customer buys one of the player's
    Question = 60,
    PriceOff = 65,
    CarRace = 70,
    Story = 1000
};
ENUM_NAMES(PhoneMessageType, Repair, Refit, BuyCar, FindCar, SellCar, Question, PriceOff, CarRace, Story);

/// A customer's order, as the message file keeps it.
struct MessageItem {
    /// The number of the next order. Every order in the file carries it, and reading one stores it again.
    static const Saved<int> CurMessageIndex;

    int Index = 0;
    int Star = 0;
    bool IsNew = true;  ///< its chat has not been opened
    PhoneMessageType Type{};
    std::string DialogGroup;
    std::string CustomerId;                            ///< who is shown in the list
    OrderedMap<std::string, std::string> CustomerDic;  ///< who plays each role that is cast anew
    std::string CarType;
    std::string CarBuyNum;  ///< of the player's car that is sold, or that he has bought for the customer
    CarPtr SelfCar;
    int BgIndex = 1;  ///< the setting of the car's photo, 1 to 9
    std::vector<CarPtr> TempCars;
    OrderedMap<std::string, int> RewardDic;
    int State = 0;     ///< 0 open; 1 once its job is done, even if it is still to be handed over
    std::string Tale;  ///< tag of the tale that the player has begun to read; it holds the customer's wish
    std::vector<std::string> WatchedLines;  ///< to which a video has led: it is not asked for again

    /// What a chat of the dialog sheets asks for; none for a group that they lack.
    static const PhoneMessageType* kindOf(const std::string& dialogGroup);

    std::string Id() const { return "Message_" + std::to_string(Index); }
    const ::DialogGroup& CurGroup() const;
    const CustomerData& CurCustomer() const;
    const CurGLD& GetCurGLD() const;
    bool hasJob() const;      ///< the yes leads to another room; else the deal is closed in the chat
    bool isJobDone() const;   ///< only its pay is left
    bool leavesCar() const;   ///< to the player, although a customer ordered the work
    CarPtr foundCar() const;  ///< which the player has bought for the customer, and done nothing else with; or null
    /// The player has paid for parts on the customer's car.
    bool holdsPaidParts() const { return Type == PhoneMessageType::Refit && SelfCar && SelfCar->hasPaidParts(); }
    bool holdsWork() const;  ///< of any kind: whoever drops the order takes it from the player

    /// A list of orders as its file holds it. Reading stores the file's counter, and drops what cannot be played.
    static std::string listText(const std::vector<std::shared_ptr<MessageItem>>& list);
    static bool readList(const std::string& text, std::vector<std::shared_ptr<MessageItem>>& list,
                         const std::string& file);

    template<class Visit> void members(Visit&& visit) {
        visit("CurMessageIndex", counterInFile);
        VISIT_MEMBERS(visit, Index, Star, IsNew, Type, DialogGroup, CustomerId, CustomerDic, CarType, CarBuyNum,
                      SelfCar, BgIndex, TempCars, RewardDic, State, Tale, WatchedLines);
    }
    NULL_WHEN_EMPTY(DialogGroup, CustomerId, CarType, CarBuyNum);
    void afterReading();

private:
    static inline int counterInFile = 0;  // stands in for the stored counter, so that a whole file costs one write
};
