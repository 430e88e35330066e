/*
 * Offers a player who is short a way to get more. On waking, a popup copies the note left in
 * `TopUp`; on starting, it fills its texts and, unless it merely leads to the shop, calls `offer`
 * to wire the video button. A finished video and a payment in gems both end in `deliver`, which
 * lets the subclass hand over the amount and then closes. Meanwhile `closeOnGain` closes the popup
 * if the currency rises by another route.
 */
#include "rewards/top_up_popups.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/rewards/prices.h"
#include "core/shop/shop.h"
#include "core/top_up.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/widgets/tip_message.h"
#include "rewards/refill_bars.h"

COMPONENT(GameCurrencyNotEnoughPopup);
COMPONENT(GameDriveOilNotEnoughPopup);
COMPONENT(GameCurrencyDeficitPopup);

namespace {
// The button's limit, the description and the countdown all ask here, so a player outside this
// group meets no limit and loses no count.
bool cashVideosAreCounted() { return GameData::Abtest_GP_ABCTest == 0; }

/// The shop, opened above, may bring what is short. It may also take some of it, and then the offer still stands.
void closeOnGain(ZubPopupBase& popup, const std::string& currency) {
    // `held` follows the last known balance, not the one at opening. From 100, a fall to 70 leaves
    // the popup open, and a later rise to 80 closes it although 80 is below 100.
    auto held = ZubKeys::GetCurrency(currency);
    ZubEvents::CurrencyValueChangedAc.add(&popup, [&popup, currency, held](const std::string& changed) mutable {
        if (changed != currency) return;
        const auto now = ZubKeys::GetCurrency(currency);
        if (now > std::exchange(held, now)) popup.ClosePopup();
    });
}
}

// The currency must be set before `closeOnGain`, which compares changes with its own copy of the
// key.
void TopUpPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    CurrencyKey = *TopUp::currency;
    closeOnGain(*this, CurrencyKey);
    CurrencyValue = *TopUp::amount;
}

// Call it once `CurrencyValue` is set, as the video may deliver from then on. Copying `labels`
// copies just pointers, which is enough because the callers pass string literals.
void TopUpPopup::offer(const Labels& labels, int gemCost) {
    names = labels;
    GemCost = gemCost;
    GemText->text = formatText("-{0}", GemCost);
    RvBtn->offer(names.videoKey, names.videoPlace, this, [this] {
        // A video may end after gems have already paid for the amount; it is then neither counted
        // nor rewarded.
        if (delivered) return;
        countVideo();
        deliver(names.forVideo);
    });
    RvBtn->OnClickAc.set(this, [this] {
        Analytics::SendEventByDic(names.videoTapped, {{"Level_id", std::to_string(Popularity::CarPopularityLevel())}});
    });
    Analytics::SendEvent(names.shown);
}

// A count below zero is shown as zero: -1 of 5 reads "0|5". At zero the video button is unusable,
// while the gem button is not touched.
void TopUpPopup::showVideosLeft(int left, int aDay) {
    ADCountText->node().show();
    ADCountText->with = formatText("{0}|{1}", std::max(left, 0), aDay);
    RvBtn->setUsable(left > 0);
}

void TopUpPopup::ClickChildBtn(std::string pName) {
    if (pName == "GetBtn" && !delivered) buyWithGems();
}

// Holding exactly the cost is enough: with a cost of 20, a balance of 20 buys and 19 brings the
// tip and leaves everything unchanged.
void TopUpPopup::buyWithGems() {
    if (ZubKeys::GetCurrency(ZubKeys::GemKey) < float(GemCost))
        return ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(ZubKeys::GemKey), ZubKeys::GemKey);
    spend(ZubKeys::GemKey, GemCost, names.gemsSpent);
    Analytics::SendEventByDic("Coin_consume", {{"position", names.gemsSpent}, {"number", std::to_string(GemCost)}});
    deliver(names.forGems);
}

// The flag goes up before anything is paid, so whatever the payment sets off finds the offer
// already used. The start of the flight is read while the popup is still open.
void TopUpPopup::deliver(const char* reason) {
    delivered = true;
    handOver(ui::placeOf(&NumText->node()), reason);
    ClosePopup();
}

void GameCurrencyNotEnoughPopup::ProcessAwake() {
    TopUpPopup::ProcessAwake();
    // No videos left outranks the other texts, so the missing sum is not mentioned then.
    if (cashVideosAreCounted() && GameData::NowGetMoneyCount <= 0) {
        DesText->text = "ui_topup_no_videos";
        return;
    }
    // With nothing noted as missing, the text stays as it was. Otherwise 500 missing against an
    // offer of 300 picks the "part" text, and 300 against 300 picks the plain one.
    if (*TopUp::missing == 0) return;
    DesText->text = *TopUp::missing > CurrencyValue ? "ui_topup_cash_part" : "popup_cash_less_des";
    DesText->with = ZubKeys::GetStringStr(float(*TopUp::missing));
}

void GameCurrencyNotEnoughPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    NumText->text = "+" + ZubKeys::GetStringStr(float(CurrencyValue));
    if (cashVideosAreCounted()) showVideosLeft(GameData::NowGetMoneyCount, GameData::AllGetMoneyCount);
    offer({.shown = "Get_Money_popup_show",
           .videoTapped = "Get_Money_tap_RV",
           .videoKey = "激励视频_天使投资",
           .videoPlace = "内容_天使投资",
           .forVideo = "天使投资",
           .gemsSpent = "天使投资消耗金币",
           .forGems = "天使投资"},
          gemsForCash(CurrencyValue));
}

void GameCurrencyNotEnoughPopup::countVideo() {
    if (cashVideosAreCounted()) GameData::NowGetMoneyCount -= 1;
}

void GameCurrencyNotEnoughPopup::handOver(vec2 from, const char* reason) {
    payWithIcons(CurrencyKey, CurrencyValue, reason, from);
}

void GameDriveOilNotEnoughPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    NumText->text = "+  " + ZubKeys::GetStringStr(float(CurrencyValue));
    showVideosLeft(GameData::NowGetDriveOilCount, GameData::AllGetDriveOilCount);
    offer({.shown = "Get_DriveOil_popup_show",
           .videoTapped = "Race_Get_Energy_Recharge",
           .videoKey = "激励视频_免费加油",
           .videoPlace = "内容_免费加油",
           .forVideo = "RV恢复",
           .gemsSpent = "赛车免费加油",
           .forGems = "赛车免费加油"},
          leastGemsForTopUp);
}

void GameDriveOilNotEnoughPopup::countVideo() { GameData::NowGetDriveOilCount -= 1; }

// The icon needs a bar to fly to, but the amount is added without one as well.
void GameDriveOilNotEnoughPopup::handOver(vec2 from, const char* reason) {
    if (auto bar = ZubPowerBarControl::GetBar(CurrencyKey))
        ComFlyIconTool::FlyIcon(CurrencyKey, from, ui::placeOf(bar->IconTrans));
    ZubPowerBarControl::Add(CurrencyKey, CurrencyValue);
    Money::report(CurrencyKey, CurrencyValue, reason);
}

void GameCurrencyDeficitPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    Currency = *TopUp::currency;
    closeOnGain(*this, Currency);
}

void GameCurrencyDeficitPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    Analytics::SendEvent("Not_Enough_Coins_Popup_Show");
    // Any currency other than `GoldKey` gets the gem texts and icon.
    bool cash = Currency == ZubKeys::GoldKey;
    PopupTitle->text = cash ? "txt_store_deficit_gold_title" : "txt_store_deficit_gem_title";
    DesText->text = cash ? "txt_store_deficit_gold_content" : "txt_store_deficit_gem_content";
    IconImage->sprite = ZubKeys::GetCurrencyIcon(cash ? ZubKeys::GoldKey : ZubKeys::GemKey, "XL");
}

void GameCurrencyDeficitPopup::ClickChildBtn(std::string pName) {
    if (pName != "GoStoreBtn") return;
    // Closing comes first, so that the popup does not wait beneath the shop.
    ClosePopup();
    openShop(Shop::coinsTab);
}
