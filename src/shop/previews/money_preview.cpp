/*
 * Shows one currency pack through an entry in its own template. `Show` leaves the id in a
 * class-wide slot, `ProcessAwake` moves it to the entry, and `ProcessStart` blanks it there and
 * starts the description.
 */
#include "shop/previews/money_preview.h"
#include "core/zub_keys.h"
#include "shop/entries/money_entry.h"
#include "shop/rules/purchasing.h"

COMPONENT(GameStoreMoneyPreviewPopup);

Ref<GameStoreMoneyPreviewPopup> GameStoreMoneyPreviewPopup::Show(const std::string& pStoreId) {
    StoreGldId = pStoreId;
    return ZubDialogManager::CreatePopup<GameStoreMoneyPreviewPopup>("_Popup/GameStoreMoneyPreviewPopup");
}

void GameStoreMoneyPreviewPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    MoneyPreviewItem = node().findBelow<GameStoreMoneyItem>();
    // Taking the id empties the slot, so a later popup cannot pick up an old pack. With an empty
    // slot the entry keeps its template's id.
    if (!StoreGldId->empty()) MoneyPreviewItem->StoreGldId = std::exchange(*StoreGldId, "");
    ZubEvents::ShowRewardEvent.add(this, [this](auto&, auto&) { ClosePopup(); });
}

void GameStoreMoneyPreviewPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    MoneyPreviewItem->StoreGldId = "";
    if (MoneyPreviewItem->StoreGLD) describe();
}

Routine GameStoreMoneyPreviewPopup::describe() {
    using enum GameStoreCommodityType;
    co_await endOfFrame();  // the entry has written its own texts by then
    const GameStoreGLD& pack = *MoneyPreviewItem->StoreGLD;
    // Replaces the entry's own text, which has a plus before the amount.
    MoneyPreviewItem->AmountText->text = ZubKeys::GetStringStr(float(GameStorePurchasing::amountOf(pack)));
    switch (pack.CommodityType) {
    case GoldCommodity:
        MoneyPreviewItem->RewardTitle->text = "txt_store_preview_gold_title";
        // `RewardCount` is in minutes here and the text takes hours: 120 gives 120 * 60 / 3600 =
        // 2.
        DesText->text = formatText(texts::of("txt_store_preview_gold_tips"), pack.RewardCount * minutes / hours);
        break;
    case GemCommodity: DesText->text = "txt_store_preview_gem_tips"; break;
    case RvTicketCommodity: DesText->text = "txt_store_preview_noad_tips"; break;
    case RvFreeCommodity: DesText->text = "txt_store_preview_freead_tips"; break;
    default: break;
    }
}
