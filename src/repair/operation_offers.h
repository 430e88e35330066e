/// Two offers for a single operation. No tool makes them at present.
#pragma once
#include "core/cars/car_data.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

/// Has one operation done for a video, and tells what that is worth.
class GameOpeRvSkipPopup : public ZubPopupBase {
public:
    CarPtr SelfCar;
    OpePtr SelfOpe;
    Event<bool> OnRvSkipAc;  ///< as it goes: whether the video was watched
    BIND(Text, PriceText);
    BIND(ZubAdsBtnRv, RvBtn);

    void ProcessStart() override;
    void DestroyPopup() override;

private:
    bool RvWatched = false;
};

/// A part is out of stock: the player takes an old one, which lowers the price, or a new one for a video.
class GameOpeNotEnoughPopup : public ZubPopupBase {
public:
    OpePtr TargetOpe;
    Event<bool> BuyResultAc;  ///< as it closes: whether the part is new
    BIND(Text, ContentText, BuyOldBtnText, PriceDownText, BuyNewBtnText);
    BIND(ZubAdsBtnRv, RvBtn);

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClosePopup() override;

private:
    bool BuyNew = false, answered = false;
};
