/*
 * Turns the result of a payment into what the player receives. OnPurchaseResultEvent reports and
 * counts the payment, then GetStoreReward grants either the drawn lines of a gift or an amount of
 * a currency, and raises ShowRewardEvent with the pack and its lines. A gift passes through
 * drawGift, namesWhatExists and grantLine in that order. grantedAmount is shared with the
 * listeners of that event, so it has to be set before the event is raised.
 */
#include "shop/rules/purchasing.h"
#include "core/cars/car_stock.h"
#include "core/cars/king_cars.h"
#include "core/cars/part_data.h"
#include "core/events.h"
#include "core/market/market_levels.h"
#include "core/money.h"
#include "core/rewards/prices.h"
#include "core/shop/shop.h"
#include "core/tables/car_tables.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/popups/dialog_manager.h"
#include "framework/widgets/tip_message.h"
#include "rewards/reward_sequence.h"
#include "shop/rules/purchase_report.h"

COMPONENT(GameStorePurchasing);

using enum GameStoreCommodityType;

namespace {
using Lines = std::vector<RewardData>;

constexpr float cashShareOfBox = 0.1f;  // of the level's free cash, for each draw
constexpr int groupWithFixedCards = 1;
constexpr const char* starterCards[] = {"1008000", "1011000", "1002000"};

bool givesGift(const GameStoreGLD& pack) {
    for (auto kind : {RefitGiftCommodity, CarGiftCommodity, KingCarGiftCommodity, GuideGiftCommodity, FreeGiftCommodity,
                      BoxGiftCommodity})
        if (pack.CommodityType == kind) return true;
    return false;
}

// The draw is random, so it has to be made once per purchase. grantGift grants and returns lines
// of the same draw, which keeps what is shown equal to what was given.
Lines drawGift(const GameStoreGLD& pack) {
    Lines lines = pack.gift()->RandomRewardList(pack.RewardCount);
    bool box = pack.CommodityType == BoxGiftCommodity;
    bool fixedCards = pack.CommodityType == GuideGiftCommodity && GameData::Abtest_GP_ABCTest == groupWithFixedCards;
    size_t cards = 0;
    for (RewardData& line : lines) {
        // Cash in a box ignores the line's drawn amount and depends on the level and the number of
        // draws.
        if (box && line.AssetType == ZubKeys::GoldKey)
            line.AssetAmount = GameStorePurchasing::cashInBox(pack.RewardCount);
        if (line.AssetType != ZubKeys::Card5StarCarKey) continue;
        // Order -1 marks a plain car: namesWhatExists then looks it up among the car
        // configurations, and grantLine does not take it for a king car. The new value is complete
        // before it is assigned, so reading the old line on the right is sound. Fields that are
        // not named fall back to their defaults.
        if (box)
            line = {
                .AssetType = ZubKeys::CarKey, .Order = -1, .AssetId = line.AssetId, .AssetAmount = line.AssetAmount};
        // The first cards of the gift take the fixed ids in order. With two card lines they become
        // 1008000 and 1011000; a fourth card would keep the id that was drawn.
        if (fixedCards && cards < std::size(starterCards)) line.AssetId = starterCards[cards++];
    }
    return lines;
}

bool namesWhatExists(const RewardData& line) {
    const std::string& kind = line.AssetType;
    if (kind == ZubKeys::CarUnlockKey) return GameData::CurCarTypeGldDic.has(line.AssetId);
    if (kind == ZubKeys::RefitKey) return GameData::PartDataAllDic.has(line.AssetId);
    // An Order of 0 or more names a king car, which has to exist as the pair of car and order.
    if (kind == ZubKeys::CarKey && line.Order >= 0) return CarKingGld::find(line.AssetId, line.Order);
    bool ofCar = kind == ZubKeys::CarKey || kind == ZubKeys::Card5StarCarKey;
    // Kinds that name no car, such as cash, pass without a lookup.
    return !ofCar || GameData::AllCarConfigurationDic.has(line.AssetId);
}

/// Returns the plain cars that it made.
Rewards::Cars grantLine(RewardData line, const std::string& pack) {
    if (line.AssetType == ZubKeys::CarUnlockKey) {
        MarketLevels::unlockAsGift(line.AssetId);
    } else if (line.AssetType == ZubKeys::CarKey && line.Order >= 0) {
        GameStorePurchasing::UnlockKingCar(line.AssetId, line.Order);
    } else if (line.AssetType != ZubKeys::DriveOilKey) {
        // Only the copy is changed. The caller's line, which goes on to ShowRewardEvent, keeps its
        // own amount.
        if (line.AssetType == ZubKeys::CarKey) line.AssetAmount = 1;
        return Rewards::grant(line, {.label = "商店购买", .gemPosition = "商店购买_" + pack});
    }
    // Unlocked types and king cars end up here too, for they add no plain car to the caller's
    // list.
    return {};
}

Lines grantGift(const GameStoreGLD& pack) {
    if (!pack.gift()) return {};
    Lines granted;
    Rewards::Cars cars;
    for (const RewardData& line : drawGift(pack)) {
        // One bad line does not cost the player the rest of the gift: it is logged and skipped,
        // and it is missing from the returned lines as well, so it is not shown.
        if (!namesWhatExists(line)) {
            logs::error(formatText("gift {0} of {1}: there is no {2} \"{3}\", so that line is left out", pack.GiftId,
                                   pack.Id, line.AssetType, line.AssetId));
            continue;
        }
        std::ranges::copy(grantLine(line, pack.Id), std::back_inserter(cars));
        granted.push_back(line);
    }
    if (!cars.empty()) RewardSequence::takeIcons(cars);
    return granted;
}

void grantCurrency(const GameStoreGLD& pack, bool firstPayment) {
    int amount = GameStorePurchasing::amountOf(pack);
    // The first payment for a pack of gems doubles it: 60 becomes 120. amountOf leaves this out,
    // so a caller that shows the plain amount gets 60.
    if (pack.CommodityType == GemCommodity && firstPayment) amount = truncateToInt(2.0 * amount);
    // Stored after the doubling, since the shop's effect reads it to show the amount really
    // granted.
    GameStorePurchasing::grantedAmount = amount;
    switch (pack.CommodityType) {
    case GoldCommodity:
    case GemCommodity: return earn(pack.RewardType, amount, "商店内获得");
    case RvTicketCommodity:
    case RvFreeCommodity:
        Money::addUnbooked(pack.RewardType, amount);
        ZubEvents::CurrencyValueChangedAc(ZubKeys::RvTicketKey);
        // These two packs add their tickets without a check of the no-ad button.
        if (pack.Id != ZubKeys::StoreKey_noad_small && pack.Id != ZubKeys::StoreKey_noad_001) Shop::CheckNoAdBtnState();
        return;
    case VipCommodity: return Money::addUnbooked(ZubKeys::VipKey, amount);
    case NoInterstitialCommodity: return Shop::CheckNoAdBtnState();
    default: return;
    }
}
}

void GameStorePurchasing::Initialize() {
    ZubEvents::purchaseResultEvent.add(this, &GameStorePurchasing::OnPurchaseResultEvent);
}

Saved<int> GameStorePurchasing::timesPaid(const std::string& pack) { return Saved<int>("Store_PaidCount_" + pack); }

// For GoldCommodity the RewardCount is a number of minutes that cashForMinutes turns into cash;
// for other types it is the amount itself.
int GameStorePurchasing::amountOf(const GameStoreGLD& pack) {
    return pack.CommodityType == GoldCommodity ? cashForMinutes(pack.RewardCount) : pack.RewardCount;
}

int GameStorePurchasing::cashInBox(int draws) {
    const CarPopularityLevelGLD* level = GameData::LevelGld();
    // With GiveCash at 20000 and 3 draws this is 20000 * 0.1 * 3 = 6000. Without a row for the
    // level it is 0.
    return level ? truncateToInt(float(level->GiveCash) * cashShareOfBox * float(draws)) : 0;
}

bool GameStorePurchasing::canGrant(const GameStoreGLD& pack) { return !givesGift(pack) || pack.gift(); }

void GameStorePurchasing::OnPurchaseResultEvent(bool pIsRealPurchase, const StoreConfigData& pStoreConfigData,
                                                bool pComplated) {
    const GameStoreGLD* pack = GameData::AllGameStoreGLDDic.find(pStoreConfigData.StoreId);
    if (!pack) return;
    if (pIsRealPurchase) {
        // The count is read before it goes up, so isFirst is true while it still stands at 0.
        if (pComplated) reportRealPurchase(*pack, GamePayAmount < 1);
        GamePayAmount += 1;
    }
    if (!pComplated) return;
    // The count of this pack is raised first and then compared, so 1 means its first completed
    // payment. It is kept for each pack, unlike GamePayAmount, which spans them.
    GetStoreReward(pack->Id, (timesPaid(pack->Id) += 1) == 1);
    thank();
}

/// Last of all, for it would cover the titles of the gift's popups.
Routine GameStorePurchasing::thank() {
    co_await gone(world().root().findBelow<RewardSequence>());
    ZubTipMessage::Show("ui_shop_paid");
}

void GameStorePurchasing::GetStoreReward(const std::string& pStoreId, bool firstPayment) {
    const GameStoreGLD* pack = GameData::AllGameStoreGLDDic.find(pStoreId);
    if (!pack) return;
    Lines lines;
    // A starting value for gifts; grantCurrency replaces it with the amount it works out.
    grantedAmount = pack->RewardCount;
    if (givesGift(*pack)) lines = grantGift(*pack);
    else grantCurrency(*pack, firstPayment);
    // For a currency the lines are empty, which is how a listener tells it from a gift that has
    // popups of its own.
    ZubEvents::ShowRewardEvent(pack->Id, lines);
    // A gift's money reaches the bars with its popups. A purchase that is delivered at launch has none.
    if (!lines.empty() && !ZubDialogManager::hasPopup()) ZubEvents::CurrencyForceInitAc();
}

void GameStorePurchasing::UnlockKingCar(const std::string& pCarId, int pTrumpId) {
    // State 1 means the king car is already obtained, so a repeated grant adds no second car.
    if (KingCars::GetCarKingState(pCarId, pTrumpId) == 1) return;
    CarStock::keep(CarStock::makeReward(pCarId, pTrumpId));
    KingCars::checkReunionStory();
    if (auto king = CarKingGld::find(pCarId, pTrumpId)) KingCars::UpdateUIItemAc(*king);
}
