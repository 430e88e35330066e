/*
 * Sends the analytics events that follow a completed payment with real money. reportRealPurchase
 * looks up the local price, passes it on as revenue, and adds two events on a first payment.
 * reportKind then picks one event by the pack's commodity type, and two general events with the
 * pack's id close the sequence. The pack is only read, so granting its contents is left to the
 * caller.
 */
#include "shop/rules/purchase_report.h"
#include "core/analytics.h"
#include "core/shop/shop.h"
#include "services/store/store_controller.h"

namespace {
void reportKind(const GameStoreGLD& pack) {
    using enum GameStoreCommodityType;
    using std::to_string;
    auto send = Analytics::SendEventByDic;
    switch (pack.CommodityType) {
    case GoldCommodity: return send("Store_Cash_Purchased", {{"Cashpack_id", pack.Id}});
    case GemCommodity: return send("Store_Coinpack_Purchased", {{"Coinpack_id", pack.Id}});
    case RvTicketCommodity:
    case RvFreeCommodity: return send("Store_Adspack_Purchased", {{"Adspack_id", pack.Id}});
    case CarGiftCommodity:
        return send("Store_Usedcarpack_Popup_purchased",
                    {{"Usedcarpack_show_time", to_string(GameData::ShowCarGiftNum)}, {"Usedcarpack_id", pack.Id}});
    case KingCarGiftCommodity:
        return send("Store_Plomekpack_Popup_purchased",
                    {{"Plomekpack_show_time", to_string(GameData::ShowKingCarGiftNum)}, {"Plomekpack_id", pack.Id}});
    // This event carries the player's level in place of a pack id.
    case GuideGiftCommodity:
        return send("Store_Starterpack_Purchased", {{"Starterpack_show_time", to_string(GameData::ShowGuideGiftNum)},
                                                    {"player_level", to_string(GameData::CurLevel)}});
    case VipCommodity:
        return send("Store_VIP_purchase", {{"position", GameData::ShowVipLastPopup.get()},
                                           {"race_level", to_string(GameData::GetLevelId())}});
    case NoInterstitialCommodity: return send("Store_RemoveInterstitial_Purchased", {{"Cashpack_id", pack.Id}});
    // Commodity types without a case, such as RefitGiftCommodity or BoxGiftCommodity, have no
    // event of their own. The general events in reportRealPurchase still cover them.
    default: return;
    }
}
}

void reportRealPurchase(const GameStoreGLD& pack, bool isFirst) {
    // The price stays a double for the revenue and is narrowed to float just for the purchase
    // event.
    double price = ZubStoreController::GetPriceInLocalCurrency(pack.Id);
    Analytics::SendPurchaseEvent(float(price), pack.Id, ZubStoreController::GetISOCurrencySymbol(pack.Id));
    Shop::revenueAc(price);
    if (isFirst) {
        Analytics::SendExtraEvent(Analytics::Key_AddToCard, pack.Id);
        Analytics::SendEventByDic("Store_Firstpay",
                                  {{"player_level", std::to_string(GameData::CurLevel)}, {"store_pack_id", pack.Id}});
    }
    reportKind(pack);
    // IAP_price is the table's CostValue, not the local price used above, so the two figures can
    // differ.
    Analytics::SendEventByDic("Store_IAP_pay_success",
                              {{"store_pack_id", pack.Id}, {"IAP_price", formatText("{0}", pack.CostValue)}});
    Analytics::SendEventDicByAf("af_purchase_" + pack.Id);
}
