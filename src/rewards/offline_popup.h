#pragma once
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

/// Pays for the time away, which the yard has noted in `Rewards::tSpane`. Leaving it declines the money for good.
class GameOfflinePopup : public ZubPopupBase {
public:
    static constexpr int OfflineRote = 2;  ///< the video's factor
    BIND(Widget, FillAmount);
    BIND(Text, PriceTxt, RVPriceTxt, TimerTxt);
    BIND(ZubAdsBtnRv, BtnRv);
    BIND(Node, ClickBtn);
    int OfflineReward = 0;
    bool IsClick = false;  ///< paid or declined

    void GetReward(int rote);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;
    bool ProcessBackKeyEvent() override;

private:
    void pay(int rote);

    int64_t secondsAway = 0;
    Tween counting;
};
