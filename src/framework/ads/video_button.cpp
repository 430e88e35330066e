/*
 * Gives a reward for a click and keeps the button's look in step with the hub. The click itself
 * pays through OnRewardAc, taking the optional price if the player can afford it. Results that the
 * ads manager reports for the same placement reach OnRewardAc too, by way of OnRvResultEvent.
 * Readiness and currency events switch the nodes and the ticket badge.
 */
#include "framework/ads/video_button.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/money.h"
#include "core/zub_keys.h"
#include "framework/ads/ads_manager.h"
#include "framework/widgets/tip_message.h"

COMPONENT(ZubAdsBtnRv);

void ZubAdsBtnRv::setPlacement(const std::string& key, const std::string& place, const std::string& type) {
    RvKey = AnalysisKey = key;
    RvPlace = place;
    RvType = type;
}

void ZubAdsBtnRv::ProcessAwake() {
    ZubCommButtonView::ProcessAwake();
    // Called directly as well, because the manager raises its refresh event only when readiness
    // changes.
    showReadiness();
    ZubEvents::rewardVideoResultEvent.add(this, &ZubAdsBtnRv::OnRvResultEvent);
    ZubEvents::refreshRvStatusEvent.add(this, &ZubAdsBtnRv::showReadiness);
    ZubEvents::CurrencyValueChangedAc.add(this, &ZubAdsBtnRv::updateBadge);
    // RvPlace is read when the delay ends, so a placement set just after waking is the one
    // reported.
    after(0.1f, [this] { Analytics::SendEventDicByAf("af_ad_show", {{"af_ad_name", RvPlace}}); });
    updateBadge(ZubKeys::RvTicketKey);
}

// An empty key means that there is no price, which counts as not payable and so makes the click
// free.
bool ZubAdsBtnRv::canPayPrice() const {
    return !CheckCurrencyKey.empty() && ZubKeys::GetCurrency(CheckCurrencyKey) >= float(CheckCurrencyNum);
}

void ZubAdsBtnRv::OnBtnClickEvent() {
    Analytics::CurRvAdPlace = AnalysisKey;
    EventValues position{{"Position", AnalysisKey}};
    Analytics::SendEventByDic("RV_BtnClicked", position);
    GameData::CurRvPlace = RvPlace;
    GameData::CurRvType = RvType;

    // Remembered before the money goes: with one ticket and a price of 1, asking again afterwards
    // would say no and report the click as free.
    bool paid = canPayPrice();
    if (paid) Money::addUnbooked(CheckCurrencyKey, -CheckCurrencyNum);
    ZubEvents::CurrencyValueChangedAc(paid ? CheckCurrencyKey : ZubKeys::RvTicketKey);
    OnRewardAc(true);
    Analytics::SendEventByDic(paid ? "RV_UseTicket" : "RV_Free", position);
}

void ZubAdsBtnRv::OnRvResultEvent(const AdsItemData& pData, bool isReward) {
    // Each button hears the results of all placements; buttons that share a key all react.
    if (pData.rvItemId != RvKey) return;
    OnRewardAc(isReward);
    if (!isReward) {
        if (ShowFailedTip) ZubTipMessage::Show("txt_rv_tip_play_failed");
        return;
    }
    int watched = GameData::WatchedRvCount += 1;
    Analytics::SendExtraEvent(Analytics::Key_AchieveLevel);
    // Sent at the 3rd, 6th, 9th rewarded video and so on.
    if (watched % 3 == 0) Analytics::SendExtraEvent(Analytics::Key_CompleteRegis);
    GameData::WatchedRvNum += 1;
    ZubEvents::refreshStoreItemEvent();
}

void ZubAdsBtnRv::showReadiness() {
    bool ready = ZubAdsManager::Instance && ZubAdsManager::Instance->IsRvReady();
    if (EnableUi) EnableUi->show(ready);
    if (DisableUi) DisableUi->show(!ready);
}

void ZubAdsBtnRv::updateBadge(const std::string& pCurrency) {
    if (pCurrency != ZubKeys::RvTicketKey) return;
    bool free = !canPayPrice();
    // Searched for only while nothing is bound; of several video icons the last one found is kept.
    if (!RvIcon)
        for (auto& icon : node().findAll<Icon>())
            if (icon->is == "video") RvIcon = icon;
    if (free && !RvTicketGo) {
        // It takes the icon's place in the key's row; a key without the icon wears it on its corner.
        RvTicketGo = RvIcon ? createTemplate("_Popup/RvTicketItem", RvIcon->node().parent())
                            : createTemplate("_Popup/RvTicketItem", &node(), {{"pin", "top left"}, {"in", "-14 -16"}});
        // Taking over the icon's index keeps the ticket at the same place among its siblings. From
        // here on one of the two is shown and the other hidden.
        if (RvIcon && RvTicketGo) RvTicketGo->setIndex(RvIcon->node().index());
    }
    if (RvTicketGo) RvTicketGo->show(free);
    if (RvIcon) RvIcon->node().show(!free);
}
