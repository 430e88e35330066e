/*
 * Chooses which car pack to offer after a repair or a new king car, and judges whether a pack is
 * still worth offering. An Add method puts the chosen pack in a static field, where it waits until
 * the matching take method hands it out and clears the field. Packs for market levels must also be
 * timely, both when chosen and when taken, and leave saved marks so that the same car or chapter
 * does not cause a second offer. King car packs have neither condition.
 */
#include "core/shop/shop.h"
#include "core/cars/king_cars.h"
#include "core/cars/special_cars.h"
#include "core/market/market_levels.h"
#include "core/popularity.h"
#include "core/selling/sell_yard.h"
#include "core/tables/market_tables.h"
#include "core/tables/shop_tables.h"
#include "core/zub_keys.h"
#include <algorithm>

namespace {
constexpr int firstChapterWithGifts = 2;
constexpr int levelsAhead = 3;  // that a player can look forward to
const std::vector<std::string> carGifts{"giftpack_002_01", "giftpack_002_02"};
const std::vector<std::string> kingCarGifts{"giftpack_003_01", "giftpack_003_02", "giftpack_003_03"};

/// The cause is a car type or the number of a chapter.
Saved<bool> wasOffered(const std::string& cause) { return Saved<bool>("CanCarGiftPop_" + cause); }

const GameGiftGLD* giftOf(const std::string& pack) {
    const GameStoreGLD* row = GameData::AllGameStoreGLDDic.find(pack);
    return row ? row->gift() : nullptr;
}

bool hasKingCar(const RewardData& line) { return KingCars::GetCarKingState(line.AssetId, line.Order) == 1; }

// A car type that is missing from the market table counts as not unlocked.
bool hasLevel(const RewardData& line) {
    const CurGLD* level = GameData::CurCarTypeGldDic.find(line.AssetId);
    return level && MarketLevels::IsUnLock(level->LockOrder);
}

// SinglePurchaseFinished answers false for one-time packs, so they have to be ruled out separately
// here.
bool isAvailable(const std::string& pack) { return !Shop::isOneTimePack(pack) && !Shop::SinglePurchaseFinished(pack); }

bool holdsCar(const std::string& pack, const std::string& carType) {
    const GameGiftGLD* gift = giftOf(pack);
    return gift && std::ranges::count(gift->GiftList, carType, &GiftData::AssetId) > 0;
}

/// A pack of cars may be offered now: the player could have met one of them, or will soon, and none has just been
/// announced to him.
bool isTimely(const std::string& pack) {
    const GameGiftGLD* gift = giftOf(pack);
    if (!gift) return false;
    const int reached = Popularity::CarPopularityLevel();
    bool isNear = false;
    for (const GiftData& line : gift->GiftList) {
        const CurGLD* level = GameData::CurCarTypeGldDic.find(line.AssetId);
        if (!level || hasLevel(line)) continue;
        // With 5 reached, a locked car of group 5 rejects the whole pack, whatever its other cars
        // are. Locked cars of groups 6 to 8 make it timely, while one of group 9 adds nothing. If
        // all its cars are unlocked, the pack is not timely either.
        if (level->CurGroupID == reached) return false;
        isNear |= level->CurGroupID <= reached + levelsAhead;
    }
    return isNear;
}

/// The pack with this car, else any that can still be bought. Without one, `chosen` stays as it is.
void choosePack(const std::vector<std::string>& packs, const std::string& carType, std::string& chosen) {
    // Both searches take the first match, so the order of the pack lists decides between equals.
    auto found = std::ranges::find_if(packs, [&](auto& pack) { return holdsCar(pack, carType) && isAvailable(pack); });
    if (found == packs.end()) found = std::ranges::find_if(packs, isAvailable);
    if (found != packs.end()) chosen = *found;
}
}

bool Shop::isOneTimePack(const std::string& pack) {
    const StoreConfigData* product = GameData::StoreDataDic.find(pack);
    // A pack that the catalogue does not list counts as repeatable, also while StoreDataDic is
    // still empty.
    return product && product->isOneTime();
}

bool Shop::isOwned(const RewardData& line) {
    if (line.AssetType == ZubKeys::CarUnlockKey) return hasLevel(line);
    // A king car line with a negative Order names no particular variant to look up, so it is never
    // reported as owned.
    return line.AssetType == ZubKeys::CarKey && line.Order >= 0 && hasKingCar(line);
}

bool Shop::SinglePurchaseFinished(const std::string& StoreGldId) {
    const GameGiftGLD* gift = giftOf(StoreGldId);
    // An empty list has to leave here, because the count below would be 0 >= -1 and call the pack
    // finished.
    if (!gift || gift->GiftList.empty() || isOneTimePack(StoreGldId)) return false;
    const GameStoreGLD& pack = GameData::AllGameStoreGLDDic.at(StoreGldId);
    bool ofKingCars = pack.CommodityType == GameStoreCommodityType::KingCarGiftCommodity;
    bool ofLevels = pack.CommodityType == GameStoreCommodityType::CarGiftCommodity;
    if (pack.QuotaType != GameStoreQuotaType::PermanentQuota || !(ofKingCars || ofLevels)) return false;
    // A pack of three lines is finished once two of them are owned.
    return std::ranges::count_if(gift->GiftList, ofKingCars ? hasKingCar : hasLevel) >= std::ssize(gift->GiftList) - 1;
}

bool Shop::CanBuyGuideGift() {
    GuideGiftTimer.get();  // the first look starts its time
    return false;
}

void Shop::AddCarGiftPop(const std::string& tCarType) {
    const CurGLD* level = GameData::CurCarTypeGldDic.find(tCarType);
    if (!level || tCarType == SpecialCar::third) return;
    // A car unlocked by gems is judged by its own mark, and other cars by the mark and contents of
    // their chapter.
    bool mayOffer = level->LockType == CurGLD::ByGems ? !wasOffered(tCarType) : CanCarGiftPop(level->CurGroupID);
    if (!mayOffer) return;
    // Both values are kept for takeCarGift, which marks the car and its chapter as offered.
    ShowCarGiftCarType = tCarType;
    ShowCarGiftCurId = level->CurGroupID;
    std::vector<std::string> timely;
    // Filtering comes first so that the fallback in choosePack is also limited to timely packs.
    std::ranges::copy_if(carGifts, std::back_inserter(timely), isTimely);
    choosePack(timely, tCarType, ShowCarGiftId);
}

bool Shop::CanCarGiftPop(int pCurId) {
    const auto* levels = GameData::AllCurGLDDic.find(pCurId);
    if (!levels || pCurId < firstChapterWithGifts || wasOffered(std::to_string(pCurId))) return false;
    // A chapter without a single car unlocked by gems causes no offer.
    return std::ranges::any_of(*levels, [](const CurGLD& level) { return level.LockType == CurGLD::ByGems; });
}

/// The repair may have brought a new level, and with it the news of a car in the pack.
std::string Shop::takeCarGift() {
    // A pack that is not timely stays in ShowCarGiftId and can still be taken by a later call.
    if (ShowCarGiftId.empty() || !isTimely(ShowCarGiftId)) return "";
    wasOffered(ShowCarGiftCarType) = true;
    wasOffered(std::to_string(ShowCarGiftCurId)) = true;
    return std::exchange(ShowCarGiftId, "");
}

void Shop::AddKingCarAc(const std::string& tCarType) { choosePack(kingCarGifts, tCarType, ShowKingCarGiftId); }

std::string Shop::takeKingCarGift() {
    bool inLesson = SellYard::carKingFtueState == 1;
    // During the lesson the pack is not cleared, so it is handed out by the first call after it.
    return inLesson ? "" : std::exchange(ShowKingCarGiftId, "");
}
