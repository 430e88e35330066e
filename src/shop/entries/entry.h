#pragma once
#include "framework/ads/video_button.h"
#include "services/store/iap_button.h"
#include "shop/rules/quota.h"

/// Base of every entry of the shop and of its previews: joins one pack to its price key (`<Shop.Keys>`) and its quota.
class GameStoreChildItem : public Component {
public:
    using Lines = std::vector<RewardData>;

    SETTING(std::string, StoreGldId);        ///< a preview blanks it: its entry ignores grants
    SETTING(float, m_TimeDuration, -1);      ///< hours of a quota by the hour; 0 or less: one
    const GameStoreGLD* StoreGLD = nullptr;  ///< without it the entry does nothing

    BIND(ZubAdsBtnRv, RvBtn);
    BIND(ZubCommButtonView, GemBtn);
    BIND(ZubIapButtonView, BuyBtn);
    BIND(Text, RvText, GemPriceText, NextDayBtnTxt);
    BIND(Node, NextDayBtn);  ///< the plate that stands in the key's place when nothing is left
    BIND_OPTIONAL(ZubIapButtonView, DiscountBtn);
    BIND_OPTIONAL(Text, DiscountText, DiscountPerText, CountDownText, RewardTitle);
    BIND_OPTIONAL(Node, DiscountWas, DiscountTag);  ///< hold the two texts of a discount
    BIND_OPTIONAL(Image, IconImage);

    /// The picture of a pack: that of its id, but for some packs of tickets.
    static std::string iconOf(const std::string& pack);

    void BuyBtnClick();
    ACTIONS(BuyBtnClick);

    void onCreate() override;
    void onFirstFrame() override;
    void onFrame() override;

protected:
    virtual void ChildStart() {}
    virtual void ChildShowReward(const Lines& /*pRewardList*/) {}
    virtual void UpdateUi();  ///< renews the quota, and shows the key or the plate

private:
    PackQuota quota() const { return PackQuota(*StoreGLD, m_TimeDuration); }
    bool canBeTaken() const;
    void InitBtn();
    void labelPrice();
    void labelDiscount();
    void OnRvResultEvent(bool pSuccess);
    void ShowReward(const std::string& pStoreId, const Lines& pRewardList);
    void OnRefreshItem();

    Ref<ZubCommButtonView> CurrentBtn;
    float RefreshTimer = 0;
};
