#pragma once
#include "core/selling/quick_sales.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"
#include "framework/widgets/operation_control.h"

/// Three dealers bid for a car in the workshop. It pays once, and the car goes in that frame; closed before that, the
/// car stays. It never closes itself: its owner sets car and model, and answers the event with `DestroyByOther`.
class GameSellCarPopup : public ZubPopupBase {
public:
    CarPtr SelfCar;
    Ref<Node> CarItem;  ///< its first child turns; it goes with the popup
    Event<bool> BuyCarFinshedEvent;

    BIND(GameOperationControl, OpePanel);
    BIND(Node, UserInfo, CarMsgInfo, tPriceParent, NextBtn, NetLine, CarPopularityLine, CarGemLine);
    BIND(Image, IconImage);
    BIND(Text, TitleTxt, CarName, DesTxt, SellPriceTxt, CarPriceTxt1, CarPriceTxt2, CarPopularityTxt, CarGemTxt);
    BIND(Text, CountDownTxt);
    BIND(ZubAdsBtnRv, BtnRvDouble, BtnRvBest);
    SETTING(std::vector<std::string>, IconSprites);  ///< for offers without a dealer, by place
    SETTING(vec2, vectorY, vec2(10, -10));           ///< degrees a second after a swipe to the left, to the right
    std::vector<::UserInfo> userInfos;
    int Index = 0;  ///< of the offer on screen, or accepted

    void DestroyByOther() { ZubPopupBase::ClosePopup(); }

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;
    void onFrame() override;
    void onDestroy() override;

private:
    const ::UserInfo& NowUser() const { return userInfos.at(Index); }
    int netPrice() const { return NowUser().money - QuickSales::UsedCost(*SelfCar); }
    void ShowPurchaser();
    void showTitle();
    void takeBestOffer();
    void ShowKnockDownPrice();
    Routine SellPanel();
    Routine GiveUpRV();
    void SellCar(int multiple);
    void turnCar(float degrees);

    Ref<Node> SellCarCamera;
    float moveY = 10;  ///< degrees a second while no finger holds the car
    bool accepted = false, finished = false;
};
