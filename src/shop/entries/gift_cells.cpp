/*
 * Builds the cells that show the lines of a pack's gift. Each cell is created under a row, gets
 * the origin of its line as a number in `SelfGld`, and is then filled from the line. `listGift`
 * chooses the kind of cell by the pack's origin; popups that sort the lines themselves call
 * `addLineCell` and `addCarCell` directly.
 */
#include "shop/entries/gift_cells.h"
#include "core/market/market_levels.h"
#include "core/shop/shop.h"
#include "core/tables/market_tables.h"
#include "core/zub_keys.h"

namespace {
PackOrigin originOf(const GameStoreGLD& pack) {
    using enum GameStoreCommodityType;
    switch (pack.CommodityType) {
    case RefitGiftCommodity: return PackOrigin::refitPack;
    case CarGiftCommodity: return PackOrigin::carPack;
    case KingCarGiftCommodity: return PackOrigin::kingPack;
    case GuideGiftCommodity: return PackOrigin::starterPack;
    case FreeGiftCommodity: return PackOrigin::freePack;
    default: return PackOrigin::none;
    }
}

template<class Cell> Ref<Cell> filled(Ref<Cell> cell, const RewardData& line, PackOrigin origin) {
    cell->SelfGld = MixRewardGld{.Type = int(origin)};
    cell->Init(line);
    return cell;
}
}

Ref<GameMixRewardHandler> addLineCell(Node* row, const RewardData& line, PackOrigin origin) {
    return filled(create<GameMixRewardHandler>("_Popup/GameMixRewardHandler", row), line, origin);
}

void addCarCell(Node* row, const RewardData& line, PackOrigin origin) {
    auto cell = filled(create<StorePreviewRewardHandler>("_Popup/StorePreviewRewardHandler", row), line, origin);
    // A cell gets one mark at most. An owned car is marked as owned even when its level is not
    // reached, and only a line that unlocks a car can show the level it waits for.
    if (Shop::isOwned(line)) createTemplate("_Shop/Owned", &cell->node());
    else if (line.AssetType == ZubKeys::CarUnlockKey && !MarketLevels::isReached(line.AssetId))
        createTemplate("_Shop/FromLevel", &cell->node(),
                       {{"level", std::to_string(GameData::CurCarTypeGldDic.at(line.AssetId).CurGroupID)}});
}

void listGift(Node* row, const GameStoreGLD& pack) {
    if (!pack.gift()) return;
    PackOrigin origin = originOf(pack);
    for (const GiftData& line : pack.gift()->GiftList) {
        if (origin == PackOrigin::carPack || origin == PackOrigin::kingPack) {
            addCarCell(row, line, origin);
            continue;
        }
        auto cell = addLineCell(row, line, origin);
        // The plus joins a cell to the one before it, so the first child of the row has none.
        cell->PlusUi->show(cell->node().index() > 0);
        if (origin != PackOrigin::freePack) continue;
        if (line.AssetType == ZubKeys::GoldKey) cell->IconImage->sprite = "icon_gift_money";
        if (line.AssetType == ZubKeys::GemKey) cell->IconImage->sprite = "iocn_gold_big";
    }
}
