/*
 * Runs the clock of an offer and waits for the grant of its own pack. That grant locks the popup
 * and ends the offer before the derived class plays its effect, which has to unlock and close it.
 */
#include "shop/offers/offer_popup.h"
#include "core/events.h"
#include "core/shop/shop.h"
#include "engine/data/clock_text.h"

void TimedOfferPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    StoreGLD = GameData::AllGameStoreGLDDic.find(StoreGldId);
    if (StoreGLD) ZubEvents::ShowRewardEvent.add(this, &TimedOfferPopup::OnShowRewardEvent);
}

void TimedOfferPopup::onFrame() {
    // The count starts at 1, so the first frame already writes the clock.
    if ((m_TimeCount += world().clocks.frame) <= 1) return;
    m_TimeCount = 0;
    int64_t left = offerEnd().get() - GameData::NowTime();
    if (left < hours) left = 0;  // the last hour does not count
    TimerText->text = hourClock(left);
}

void TimedOfferPopup::OnShowRewardEvent(const std::string& pStoreId, const Lines& pRewardList) {
    if (pStoreId != StoreGldId) return;
    handleBackEvent = scaleParent->takesInput = false;
    TimerText->node().parent()->hide();
    Shop::endOffer(offerEnd());
    ProcessRewardEffect(pRewardList);
}
