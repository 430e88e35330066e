/*
 * Shows a currency pack by its amount, or by a picture when it is endless, and opens its preview
 * on a tap. The amount is written once at the start, the first payment's bonus at each `UpdateUi`.
 */
#include "shop/entries/money_entry.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "shop/previews/money_preview.h"
#include "shop/rules/purchasing.h"

COMPONENT(GameStoreMoneyItem);

void GameStoreMoneyItem::ChildStart() {
    // An icon that is not found leaves the template's picture in place.
    if (std::string icon = iconOf(StoreGLD->Id); IconImage && sprites::find(icon)) IconImage->sprite = icon;
    AmountText->text = "+" + ZubKeys::GetStringStr(float(GameStorePurchasing::amountOf(*StoreGLD)));
    bool endless = StoreGLD->CommodityType == GameStoreCommodityType::RvFreeCommodity;
    AmountText->node().show(!endless);
    if (AmountImage) AmountImage->show(endless && GameData::Abtest_GP_ABCTest != 1);
}

void GameStoreMoneyItem::UpdateUi() {
    GameStoreChildItem::UpdateUi();
    if (!ExtraText) return;
    bool ofCoins = StoreGLD->CommodityType == GameStoreCommodityType::GemCommodity;
    // One payment for this pack is enough to hide the tag.
    ExtraText->node().parent()->show(ofCoins && GameStorePurchasing::timesPaid(StoreGLD->Id) == 0);
    ExtraText->text = "+" + ZubKeys::GetStringStr(float(StoreGLD->RewardCount));
}

void GameStoreMoneyItem::OnClickBtn() {
    if (StoreGLD) GameStoreMoneyPreviewPopup::Show(StoreGLD->Id);
}
