#pragma once
#include "core/reward_data.h"

/// A kind of parts box.
struct GameLotteryType {
    int Id = 0;
    std::string type;     ///< "Gem" costs gems; "Gold" is opened by a video
    int Num = 0;          ///< the price
    int RewardCount = 0;  ///< parts in it
};

/// How often a box gives a part of one group.
struct GameLotteryWeight {
    int Id = 0;      ///< of the box
    int TypeId = 0;  ///< the part group
    int Weight = 0;
};

enum class GameStoreCommodityType {
    GoldCommodity,
    GemCommodity,
    RvTicketCommodity,
    RvFreeCommodity,
    RefitGiftCommodity,
    CarGiftCommodity,
    KingCarGiftCommodity,
    GuideGiftCommodity,
    FreeGiftCommodity,
    BoxGiftCommodity,
    VipCommodity,
    NoInterstitialCommodity,
    RaceCommodity
};
enum class GameStoreConsumeType { USDConsume, GemConsume, RvConsume };
enum class GameStoreQuotaType { NoneQuota, PermanentQuota, DayQuota, HourQuota };

struct GameGiftGLD;

/// A pack of the shop.
struct GameStoreGLD {
    std::string Id;
    GameStoreCommodityType CommodityType{};
    GameStoreConsumeType ConsumeType{};
    float CostValue = 0;  ///< dollars, gems or videos
    std::string RewardType;
    int RewardCount = 0;  ///< an amount; of Gold, minutes of offline income; of gifts and boxes, draws
    int GiftId = 0;       ///< 0 without a gift
    GameStoreQuotaType QuotaType{};
    int DiscountType = 0;  ///< its label: 0 none, 1 percent off, 2 percent of value
    int DiscountPer = 0;
    std::string DefaultName;

    const GameGiftGLD* gift() const;  ///< null when it has none
    std::string GetName() const;
    std::string GetCommodityTypeTag() const;  ///< empty for the kinds that have none
    std::string GetCommodityTypeDes() const;  ///< the same
};

/// A line of a gift, which may have to be drawn.
struct GiftData : RewardData {
    bool RandomOne = false;  ///< at most one of such lines is given
    int RandomRate = 0;      ///< percent
};

/// What a pack holds.
struct GameGiftGLD {
    int Id = 0;
    std::vector<GiftData> GiftList;

    std::vector<RewardData> RandomRewardList(int pRate) const;  ///< so many draws, with equal lines added up
};

/// A product as the store service describes it.
struct StoreConfigData {
    std::string StoreId;
    int ConsumableType = 0;  ///< 0 used up, 1 bought once, 2 a subscription
    std::vector<std::string> UnlockStoreIds, RelateStoreIds;

    bool isOneTime() const { return ConsumableType == 1; }
};
