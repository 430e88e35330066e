#pragma once
#include "core/game_data.h"
#include "core/store/save_wide.h"
#include "core/tables/progress_tables.h"
#include "engine/core/class_wide.h"
#include "engine/data/enum_names.h"
#include <map>

ENUM_NAMES(CarTERMSTyp, CarLevel, Car, Color, Property, Score, Refit);

/// One thing that a buyer asks for. The value is a class, a car type, RRGGBBAA, a wear, a score or a part group.
struct OrderTerm {
    CarTERMSTyp kind;
    std::string value;
};

/// One of the five standing wishes of buyers. All but its number lies in the key store.
struct CarOrder {
    enum : int { consumed = -1, open = 0 };
    static constexpr int CarBidMaxCount = 3;

    int ID = 0;

    Saved<int> State() const { return Saved<int>(key("SellCarBuyerStateKey_")); }
    Saved<int> OrderStarLevel() const { return Saved<int>(key("SellCarBuyerOrderStarLevelKey")); }  ///< 0: never filled
    Saved<int> CarType() const { return Saved<int>(key("SellCarBuyerCarTypeKey_"), int(CarTERMSTyp::Car)); }
    Saved<std::string> CarTypeID() const { return Saved<std::string>(key("SellCarBuyerCarTypeIDKey_")); }
    Saved<int> TakeMoney() const { return Saved<int>(key("CarOrderBuyerTakeMoneyKey_")); }
    Saved<int> userId() const { return Saved<int>(key("CarOrderBuyerIdKey_"), 1); }
    Saved<std::string> carOrderTERMSTypes() const { return Saved<std::string>(key("carOrderTERMSTypeIndexList")); }
    Saved<int> CarBidCount() const;  ///< bids left, 0 to 3

    bool isOpen() const { return State() != consumed; }
    std::vector<OrderTerm> carOrderTERMSTypeIndexList() const;  ///< the main term first
    CarOrderTERMSStarLevel starRow() const;                     ///< all 0 for stars that the sheet lacks

private:
    std::string key(const char* stem) const { return stem + std::to_string(ID); }
};

/// The keys of the time when there was one buyer only. Old saves may hold them.
struct SellCarBuyer {
    Saved<int> TakeMoney{"SellCarBuyerTakeMoneyKey"};
    Saved<std::string> CarTypeId{"SellCarBuyerCarTypeIDKey", "-1"};
    Saved<int> userId{"SellCarBuyerIdKey", 1};
    Saved<bool> BuyerExist{"SellCarBuyerExistKey"};
};

/// The buyers' orders: how they are drawn, used up, and come back one every five minutes.
struct BuyerOrders {
    static constexpr int CarBuyerMaxCount = 5, CarBuyerRefrushTimer = 5;  ///< slots; minutes

    static inline const Saved<DateTime> OrderTimer{"OrderTimer_RefreshTimerKey", GameData::yesterday};  ///< next refill
    static const Saved<int> CarBuyerCount;  ///< counted down by deals and refusals; it limits nothing
    static inline const Saved<DateTime> CarBuyerTimer{"CarBuyer_RefreshTimerKey", GameData::yesterday};

    static const std::map<int, CarOrder>& CarOrderLis();  ///< the first call fills the slots that never were
    static std::vector<CarOrder> openOrders();
    static CarOrder RefrushCarOrder(int index);
    static void consume(CarOrder order);
    static std::vector<CarOrder> refill();  ///< the orders that have come just now
    static void bringBuyersSooner();
    static void countBuyerGone();

    static std::vector<CarDealer> dealersWithFaces();

private:
    static inline SaveWide<std::map<int, CarOrder>> m_CarOrderList;
};
