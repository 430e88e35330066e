#pragma once
#include "core/tables/shop_tables.h"
#include "framework/popups/popup.h"

/// Base of the popups that offer one pack until a stored date.
class TimedOfferPopup : public ZubPopupBase {
public:
    using Lines = std::vector<RewardData>;

    SETTING(std::string, StoreGldId);
    BIND(Text, TimerText);

    void ProcessStart() override;
    void onFrame() override;

protected:
    virtual const Saved<DateTime>& offerEnd() const = 0;
    /// The pack is granted and the offer is over; the popup takes neither touches nor the back key.
    virtual Routine ProcessRewardEffect(Lines pRewardList) = 0;

    const GameStoreGLD* StoreGLD = nullptr;  ///< may be missing

private:
    void OnShowRewardEvent(const std::string& pStoreId, const Lines& pRewardList);

    float m_TimeCount = 1;
};
