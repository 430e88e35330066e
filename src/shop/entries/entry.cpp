/*
 * Runs one entry of the shop, which is paid for with gems, videos or money according to its pack's
 * ConsumeType. InitBtn picks the matching button, and UpdateUi shows it, or a substitute with the
 * reason, depending on canBeTaken. Gems and videos call GetStoreReward from here, while money goes
 * through the buy button and the store. ShowRewardEvent for this pack is what counts against the
 * quota, after which the entry is redrawn.
 */
#include "shop/entries/entry.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "engine/data/clock_text.h"
#include "engine/ui/second_tap.h"
#include "framework/currency/payment.h"
#include "framework/widgets/tip_message.h"
#include "services/store/store_controller.h"
#include "shop/rules/purchasing.h"

using enum GameStoreConsumeType;
using enum GameStoreQuotaType;

namespace {
constexpr int percentOff = 1;  // a `DiscountType`

/// None when the label leaves no price: everything off.
std::optional<double> undiscountedPrice(const GameStoreGLD& pack, int cents) {
    // Here the label states worth in percent of the price. One division by 100 is for the percent
    // and one for the cents: 499 cents at 300 percent give 14.97.
    if (pack.DiscountType != percentOff) return double(cents) * pack.DiscountPer / 10000;
    // The division below would otherwise be by zero or by a negative number.
    if (pack.DiscountPer >= 100) return {};
    // Cents over 100, divided by the share still paid, comes down to this: 499 cents at 50 percent
    // off give 499 / 50 = 9.98.
    return double(cents) / (100 - pack.DiscountPer);
}
}

// Four packs use a picture with another name, and the numbers do not follow the sizes: middle
// takes 003 and big takes 002. Other packs use their own id.
std::string GameStoreChildItem::iconOf(const std::string& pack) {
    static const OrderedMap<std::string, std::string> borrowed{{"noad_small", "noad_001"},
                                                               {"noad_middle", "noad_003"},
                                                               {"noad_big", "noad_002"},
                                                               {"noad_unlimited", "noad_004"}};
    return borrowed.has(pack) ? borrowed.at(pack) : pack;
}

void GameStoreChildItem::onCreate() {
    StoreGLD = GameData::AllGameStoreGLDDic.find(StoreGldId);
    // An entry whose id has no pack is switched off and subscribes to nothing, so the handlers
    // below may use StoreGLD unchecked.
    enabled = StoreGLD;
    if (!StoreGLD) return;
    ZubEvents::ShowRewardEvent.add(this, &GameStoreChildItem::ShowReward);
    ZubEvents::refreshStoreItemEvent.add(this, &GameStoreChildItem::OnRefreshItem);
    BuyBtn->StoreId = StoreGldId;
    if (DiscountBtn) DiscountBtn->StoreId = StoreGldId;
}

void GameStoreChildItem::onFirstFrame() {
    if (!StoreGLD) return;
    InitBtn();
    if (RewardTitle) RewardTitle->text = StoreGLD->GetName();
    ChildStart();
    UpdateUi();
}

void GameStoreChildItem::onFrame() {
    if (!CountDownText || (RefreshTimer += world().clocks.frame) < 1) return;
    // Takes off one second and does not reset to 0, so the excess of a frame is kept: 1.02 becomes
    // 0.02 and the countdown does not drift.
    RefreshTimer -= 1;
    UpdateUi();
}

void GameStoreChildItem::InitBtn() {
    if (StoreGLD->ConsumeType == GemConsume) {
        CurrentBtn = GemBtn;
    } else if (StoreGLD->ConsumeType == RvConsume) {
        CurrentBtn = RvBtn;
        RvBtn->setPlacement("Store_Rv_Btn_" + StoreGLD->Id, "商店_" + StoreGLD->GetName(),
                            ZubKeys::GetCurrencyName(StoreGLD->RewardType));
        RvBtn->OnRewardAc.add(this, &GameStoreChildItem::OnRvResultEvent);
    } else {
        // The discount button is optional in the layout; without it a discounted pack is sold
        // through the plain one.
        auto key = StoreGLD->DiscountType > 0 && DiscountBtn ? DiscountBtn : BuyBtn;
        key->InitButonStatus();
        CurrentBtn = key;
    }
}

bool GameStoreChildItem::canBeTaken() const {
    return GameStorePurchasing::canGrant(*StoreGLD) && quota().hasSomeLeft();
}

void GameStoreChildItem::UpdateUi() {
    if (!CurrentBtn) return;
    // Brings the quota up to date before canBeTaken asks it, so an entry whose waiting time is
    // over comes back on this very redraw.
    quota().UpdateData();
    bool available = canBeTaken();
    CurrentBtn->node().show(available);
    NextDayBtn->show(!available);
    labelPrice();
    if (available) return;

    // A pack that cannot be granted is kept apart from one that is used up. It gets the plain
    // "unavailable" text and no countdown, as waiting would not help.
    bool broken = !GameStorePurchasing::canGrant(*StoreGLD);
    bool counts = !broken && CountDownText && StoreGLD->QuotaType == HourQuota;
    NextDayBtnTxt->node().show(!counts);
    NextDayBtnTxt->text = StoreGLD->QuotaType == PermanentQuota && !broken ? "txt_store_btn_permanent"
                          : StoreGLD->QuotaType == DayQuota && !broken     ? "txt_store_btn_nextday"
                                                                           : "ui_shop_unavailable";
    if (!CountDownText) return;
    CountDownText->node().parent()->show(counts);
    // The difference can fall below zero shortly before the quota is renewed, so it stops at 0.
    if (counts) CountDownText->text = minuteClock(std::max<int64_t>(quota().LastTime().get() - GameData::NowTime(), 0));
}

void GameStoreChildItem::labelPrice() {
    float price = StoreGLD->CostValue;
    GemPriceText->text = formatText("{0}", price);
    // Progress appears when one reward takes several videos: with a price of 3 and two watched,
    // the word is followed by 2/3.
    RvText->text =
        price > 1 ? formatText("{0} {1}/{2}", texts::of("txt_store_btn_rv"), quota().GetWatchRvCount().get(), price)
                  : "txt_store_btn_rv";
    if (DiscountBtn && CurrentBtn.get() == DiscountBtn.get()) labelDiscount();
}

void GameStoreChildItem::labelDiscount() {
    // The store is asked just for an entry that can be taken. While it is not ready there is no
    // product, and both the tag and the old price stay hidden; OnRefreshItem brings them back. At
    // 100 percent off the tag shows without an old price.
    auto product = canBeTaken() ? ZubStoreController::GetProduct(StoreGLD->Id) : std::nullopt;
    auto usual = product ? undiscountedPrice(*StoreGLD, product->cents) : std::nullopt;
    DiscountTag->show(product.has_value());
    DiscountWas->show(usual.has_value());
    const char* word = StoreGLD->DiscountType == percentOff ? "txt_buy_guide_gift_off" : "txt_buy_guide_gift_value";
    DiscountPerText->text = formatText("{0}<size=36>%\n{1}</size>", StoreGLD->DiscountPer, texts::of(word));
    if (usual) DiscountText->text = formatText("{0}{1:N2}", product->currency, *usual);
}

void GameStoreChildItem::BuyBtnClick() {
    // Asked again at the tap, because the button shows the state of the last redraw.
    if (!StoreGLD || !canBeTaken()) return;
    float price = StoreGLD->CostValue;
    if (ZubKeys::GetCurrency(ZubKeys::GemKey) < price)
        return ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(ZubKeys::GemKey), ZubKeys::GemKey);
    // The gems go before the reward is granted, and after the balance check, so a player who is
    // short is told so and loses nothing.
    spend(ZubKeys::GemKey, price, "商店内消费");
    if (auto costly = CurrentBtn->node().find<LosesSecondTap>()) costly->startAnew(&CurrentBtn->node());
    GameStorePurchasing::GetStoreReward(StoreGLD->Id);
    Analytics::SendEventByDic("Coin_consume",
                              {{"position", "商店内买_" + StoreGLD->Id}, {"number", formatText("{0}", price)}});
}

void GameStoreChildItem::OnRvResultEvent(bool pSuccess) {
    if (!pSuccess) return;
    // A video that does not complete the price is counted without a reward; the label is then
    // redrawn to show the progress.
    if (quota().countVideo()) GameStorePurchasing::GetStoreReward(StoreGLD->Id);
    labelPrice();
}

void GameStoreChildItem::ShowReward(const std::string& pStoreId, const Lines& pRewardList) {
    // The event carries the pack's id, and entries of other packs must not count it.
    if (pStoreId != StoreGldId) return;
    // Counted before the redraw, so that taking the last one hides the button at once.
    quota().countTaking();
    UpdateUi();
    ChildShowReward(pRewardList);
}

void GameStoreChildItem::OnRefreshItem() {
    if (StoreGLD->ConsumeType == RvConsume) ZubEvents::CurrencyValueChangedAc(ZubKeys::RvTicketKey);
    labelPrice();
}
