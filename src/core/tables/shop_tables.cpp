/*
 * Loads the shop's sheets into the shared tables and answers a few lookups on them.
 * InitGameLotteryGLD fills the parts boxes and their weights, InitGameStoreGLD the packs and the
 * gifts. A pack holds just the number of its gift, and GameStoreGLD::gift() joins the two when it
 * is called, so both tables have to be loaded before that. The texts that a pack's methods return
 * come from the localization, not from the sheets.
 */
#include "core/tables/shop_tables.h"
#include "config/localization.h"
#include "core/tables/loading.h"

TABLE(AllGameLotteryTypeList);
TABLE(AllGameLotteryWeughtDic);
TABLE(AllGameStoreGLDDic);
TABLE(AllGameGiftGLDDic);
TABLE(StoreDataDic);

using enum GameStoreCommodityType;

// clang-format off
namespace {
auto readBoxes() {
    using Row = GameLotteryType;
    return Sheet("配件包").read<Row>({"id"}, {
        {"id", &Row::Id, strict},
        {"配件包花费类型", &Row::type, SheetWords<const char*>{ZubKeys::GemKey, {{"现金", ZubKeys::GoldKey}}}},
        {"配件包花费", &Row::Num},
        {"奖励数量", &Row::RewardCount},
    }).list();
}

auto readBoxWeights() {
    using Row = GameLotteryWeight;
    // Several rows share a box id, so grouping by it gives each box the list of part groups it can
    // draw from, with their weights.
    return Sheet("配件包道具组").read<Row>({"道具组id"}, {
        {"道具组id", &Row::Id, strict},
        {"配件类型", &Row::TypeId},
        {"权重", &Row::Weight},
    }).groupedBy(&Row::Id);
}

auto readPacks() {
    using Row = GameStoreGLD;
    using enum GameStoreConsumeType;
    using enum GameStoreQuotaType;
    // Mind the currency words: 金币 stands for gems here and in the payments below, while 钱 is Gold.
    // Two of the words lead to KingCarGiftCommodity, so those packs share one tag and one
    // description.
    const SheetWords<GameStoreCommodityType> kinds{GoldCommodity, {
        {"钱", GoldCommodity},
        {"金币", GemCommodity},
        {"免广告券", RvTicketCommodity},
        {"永久免广告", RvFreeCommodity},
        {"改装件特惠包", RefitGiftCommodity},
        {"车辆特惠包", CarGiftCommodity},
        {"王牌车特惠包", KingCarGiftCommodity},
        {"Plomek特惠包", KingCarGiftCommodity},
        {"新手组合包", GuideGiftCommodity},
        {"免费礼包", FreeGiftCommodity},
        {"宝箱", BoxGiftCommodity},
        {"VIP权限", VipCommodity},
        {"去广告包", NoInterstitialCommodity},
        {"比赛畅享包", RaceCommodity},
    }};
    // USDConsume has no word of its own: it is the fallback for a cell that says neither 金币 nor
    // 广告.
    const SheetWords<GameStoreConsumeType> payments{USDConsume, {{"金币", GemConsume}, {"广告", RvConsume}}};
    const SheetWords<GameStoreQuotaType> quotas{NoneQuota,
        {{"永久限购", PermanentQuota}, {"本日限购", DayQuota}, {"每小时一次", HourQuota}}};
    return Sheet("StoreGLD").read<Row>({"商品id"}, {
        {"商品id", &Row::Id},
        {"商品名", &Row::DefaultName},
        {"商品类型", &Row::CommodityType, kinds},
        {"消费类型", &Row::ConsumeType, payments},
        {"消费数值", &Row::CostValue},
        {"折扣类型", &Row::DiscountType, SheetWords<int>{0, {{"折扣", 1}, {"倍数", 2}}}},
        {"折扣数值(百分比)", &Row::DiscountPer},
        {"奖励类型", &Row::RewardType, currencyWord},
        {"奖励数值", &Row::RewardCount},
        {"礼包id", &Row::GiftId},
        {"限购类型", &Row::QuotaType, quotas},
    }).byUnique(&Row::Id);
}

auto readGifts() {
    struct Row : GiftData {
        int gift;
    };
    // Variant 1 alone reads 礼包表_B. InitActivityGld splits the same setting differently, at 0
    // against the rest.
    auto lines = Sheet(GameData::Abtest_GP_ABCTest == 1 ? "礼包表_B" : "礼包表").read<Row>({"礼包id"}, {
        {"礼包id", &Row::gift, strict},
        {"奖励类型", &Row::AssetType, currencyWord},
        {"奖励数值", &Row::AssetAmount, strict},
        {"多随一", &Row::RandomOne, isYesWord},
        {"随机权重", &Row::RandomRate, strict},
        {"配件id", [](Row& line, const SheetCell& cell) { readRewardPartOrCar(line, cell, ""); }},
    });
    OrderedMap<int, GameGiftGLD> gifts;
    // Building GiftData from Row slices off the gift number, which lives on as the map's key and
    // as the gift's Id.
    for (auto& [id, group] : lines.groupedBy(&Row::gift)) gifts[id] = {id, {group.begin(), group.end()}};
    return gifts;
}
// clang-format on

struct KindTexts {
    const char *tag, *description;
};

// The member pointer picks the tag or the description, so one map serves both getters. The map is
// built once but holds keys, and the text itself is looked up at each call. A kind without an
// entry gives an empty string.
std::string textOf(GameStoreCommodityType kind, const char* KindTexts::* which) {
    static const OrderedMap<GameStoreCommodityType, KindTexts> keys{
        {RefitGiftCommodity, {"txt_store_tag_refit", "txt_store_des_refit_gift"}},
        {CarGiftCommodity, {"txt_store_tag_car", "txt_store_des_car_gift"}},
        {KingCarGiftCommodity, {"txt_store_tag_kingcar", "txt_store_des_kingcar_gift"}},
        {FreeGiftCommodity, {"txt_store_tag_free_gift", "txt_store_des_free_gift"}},
        {VipCommodity, {"txt_store_tag_vip", "txt_store_des_vip"}},
    };
    return keys.has(kind) ? GameLocalization::Get(keys.at(kind).*which) : "";
}
}

void GameTables::InitGameLotteryGLD() {
    AllGameLotteryTypeList = readBoxes();
    AllGameLotteryWeughtDic = readBoxWeights();
}

void GameTables::InitGameStoreGLD() {
    AllGameStoreGLDDic = readPacks();
    AllGameGiftGLDDic = readGifts();
}

const StoreConfigData* GameTables::GetStoreConfigData(const std::string& pStoreId) {
    return StoreDataDic.find(pStoreId);
}

// A GiftId of 0 or less means no gift. The pointer leads into the shared table, so don't keep it
// across InitGameStoreGLD, which assigns that table anew.
const GameGiftGLD* GameStoreGLD::gift() const {
    return GiftId > 0 ? GameData::AllGameGiftGLDDic.find(GiftId) : nullptr;
}
std::string GameStoreGLD::GetName() const { return GameLocalization::Get("txt_store_commodity_name_" + Id); }
std::string GameStoreGLD::GetCommodityTypeTag() const { return textOf(CommodityType, &KindTexts::tag); }
std::string GameStoreGLD::GetCommodityTypeDes() const { return textOf(CommodityType, &KindTexts::description); }
