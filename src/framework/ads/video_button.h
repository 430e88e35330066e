#pragma once
#include "core/events.h"
#include "framework/buttons/button.h"

/// The button behind every offer of a reward for a video (`<VideoKey>`). It pays inside the click: with the optional
/// price when the player has that, else for nothing.
///     RvBtn->offer("激励视频_天使投资", "内容_天使投资", this, [this] { payOut(); });
class ZubAdsBtnRv : public ZubCommButtonView {
public:
    // optional: the default names no key that exists
    SETTING(std::string, RvKey, "DebugRvBtn");  ///< the placement; results of others are ignored
    SETTING(std::string, AnalysisKey);
    SETTING(std::string, RvPlace);
    SETTING(std::string, RvType);
    SETTING(std::string, CheckCurrencyKey);  ///< currency of the optional price
    SETTING(int, CheckCurrencyNum, 1);
    SETTING(bool, ShowFailedTip, true);
    BIND_OPTIONAL(Node, EnableUi, DisableUi);  ///< shown while a video is loaded; while none is
    BIND_OPTIONAL(Widget, RvIcon);
    BIND_OPTIONAL(Node, RvTicketGo);  ///< the ticket that stands in the icon's place
    Event<bool> OnRewardAc;
    Event<bool> OnRvClickAc;  ///< a video starts; the click itself starts none

    /// Names the placement and sets the one taker of its reward.
    void setPlacement(const std::string& key, const std::string& place, const std::string& type = "内容");
    template<class Owner, class Call>
    void offer(const std::string& key, const std::string& place, Owner* owner, Call payOut) {
        setPlacement(key, place);
        OnRewardAc.set(owner, [payOut](bool rewarded) {
            if (rewarded) payOut();
        });
    }

    void ProcessAwake() override;
    void OnBtnClickEvent() override;
    void OnRvResultEvent(const AdsItemData& pData, bool isReward);

private:
    bool canPayPrice() const;
    void showReadiness();
    void updateBadge(const std::string& pCurrency);
};
