/*
 * Fills an entry once its pack is known: texts, picture and sign by the kind of pack, then the
 * cells of its contents. A tap opens a preview and keeps a reference to it, and a later grant is
 * played through that preview, or by `RewardSequence` when there is none.
 */
#include "shop/entries/gift_entry.h"
#include "core/cars/king_cars.h"
#include "rewards/reward_sequence.h"
#include "shop/entries/gift_cells.h"
#include "shop/previews/reward_preview.h"
#include <algorithm>

COMPONENT(GameStoreGiftItem);

using enum GameStoreCommodityType;

bool GameStoreGiftItem::isOfKind(std::initializer_list<GameStoreCommodityType> kinds) const {
    return std::ranges::count(kinds, StoreGLD->CommodityType) > 0;
}

void GameStoreGiftItem::ChildStart() {
    if (IconImage && IconImage->sprite.empty()) IconImage->sprite = iconOf(StoreGLD->Id);
    if (TipText && isOfKind({FreeGiftCommodity, VipCommodity})) TipText->text = StoreGLD->GetCommodityTypeTag();
    // The test serves as an index: 0 for other packs, 1 for king cars. `at` throws if the template
    // lists fewer signs.
    if (SaleImage) SaleImage->is = SaleSprites.at(isOfKind({KingCarGiftCommodity}));
    if (DesText) DesText->text = StoreGLD->GetCommodityTypeDes();
    if (DesText && isOfKind({FreeGiftCommodity}) && StoreGLD->CostValue > 1)  // its key's "0/3" looks like three gifts
        DesText->text = formatText(texts::of("ui_shop_taps_for_gift"), StoreGLD->CostValue);
    if (!isOfKind({RefitGiftCommodity, BoxGiftCommodity, VipCommodity})) InitGiftList();
}

void GameStoreGiftItem::InitGiftList() {
    // The flag is raised as it is read, so the row is filled once; a preview raises it beforehand
    // to fill the row itself.
    if (RewardRoot && !std::exchange(CanInitGiftList, true)) listGift(RewardRoot, *StoreGLD);
}

void GameStoreGiftItem::OnClickBtn() {
    if (!StoreGLD || isOfKind({GuideGiftCommodity, FreeGiftCommodity})) return;
    GameStoreRewardPreview = GameStoreRewardPreviewPopup::Show(StoreGLD->Id);
    KingCars::CloseAC();
}

void GameStoreGiftItem::ChildShowReward(const Lines& pRewardList) {
    if (pRewardList.empty() || isOfKind({GuideGiftCommodity})) return;
    if (GameStoreRewardPreview) GameStoreRewardPreview->ProcessRewardEffect(pRewardList);
    else RewardSequence::Show(pRewardList);
}
