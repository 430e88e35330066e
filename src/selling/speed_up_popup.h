#pragma once
#include "core/selling/sell_port.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

class Studio;

/// The sale on the port last tapped. Coins or a video shorten it; one that is nearly over ends at once, with a bonus.
class GameCarSellTipsPopup : public ZubPopupBase {
public:
    static inline Ref<GameCarSellTipsPopup> Instance;

    SETTING(float, UseGem, 20);
    SETTING(float, RvSubdMinutes, 30);
    SETTING(std::string, GrayColor);  ///< of the cells that the price leaves empty
    BIND(ZubAdsBtnRv, BtnRv);
    BIND(Node, GemSellBtn);
    BIND(Image, CarIconImage, CarLevelImage);
    BIND(Text, CarNametxt, ExpTxt, RVAddPriceTxt, Timer, NoteTxt);
    BIND(Text, GemPricetxt, CarSelltxt, RVPricetxt);
    BIND_LIST(Text, NumberTexts);

    CarPtr SelfCar;
    int Index = 0;
    int CarSellPrice = 0, CarSellRvAddPrice = 0;

    void OnSellClick();
    void OnRvResult(bool obj);
    void SellCarImmediate();
    ACTIONS(OnSellClick);

    void ProcessAwake() override;
    void ProcessStart() override;
    void onFrame() override;
    void onDestroy() override;

private:
    CarSellPort& port() const;
    bool saleRuns() const;
    bool endsSale(bool byVideo) const;
    void speedUp(bool byVideo);
    void showCar();
    Routine filmCar();
    void showPriceDigits();
    void showTimeLeft();
    void InitAdCount();

    Ref<Studio> forecourt;
};
