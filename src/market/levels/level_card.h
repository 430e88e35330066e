#pragma once
#include "core/tables/market_tables.h"
#include "framework/ads/video_button.h"

/// The card of one level of the market: its car, its price and its lock. In the last chapters it shows a king car.
class GameCurViewItem : public Component {
public:
    BIND(Widget, Picture);  ///< grey while the level is out of reach
    BIND(Image, BgImage, CarImage, LevelImage);
    BIND(Text, NameTxt, BuyTxt);
    BIND(Node, IsNewState, LevelAnim);

    BIND(Node, CurMsg, CardBadge);
    BIND(Text, PriceTxt, EarnPriceTxt, SaleText, CarNumText, LockedTxt, UnlockPriceText);
    BIND_LIST(Node, BtnState);  ///< go, locked, open for coins
    BIND(ZubAdsBtnRv, BtnRv);

    BIND(Node, FutureCar, FutureBtnParent, WacthBtn, LockBtn, UnLockBtn);
    BIND(Text, LockTxt, FutureCarTip);

    CurGLD SelfCur;
    bool canUnLock = false;  ///< the player's level has reached its chapter
    bool showsKing() const;  ///< and so sells no cars

    static Ref<GameCurViewItem> Create(Node* tParent, const CurGLD& curGLDs);
    void SetIcon(bool shown);  ///< takes its large pictures, or lets go of them

    void GotoCur();
    void LockBtnClick();
    void WatchCar();
    ACTIONS(GotoCur, LockBtnClick, WatchCar);

private:
    void InitUI();
    void showPrices();
    void SetBtnState();
    void InitUISate();
    const CarKingGld& king() const;
    bool isOpen() const;

    void unlockWithGems();
    void unlockByVideo();
    void shine();
    Routine ShowGuidePopup();
    void depart();

    bool GuideGiftShowing = false;
};
