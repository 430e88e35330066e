#pragma once
#include "car/car_card.h"
#include "core/market/seats.h"
#include "framework/ads/video_button.h"
#include "framework/popups/back_key.h"
#include "framework/widgets/operation_control.h"
#include "market/map/stamina_bar.h"
#include "market/seats/seat_stage.h"
#include "market/seats/seat_widgets.h"

/// The older form of the market: a long row of seats, one of them chosen. Its car can be bought, or swapped for
/// stamina. The books change at once; while the cars then move, the keys do nothing.
class GameSelectCarManager : public Component, public IBackEventLister, public MarketSeats {
public:
    static inline ClassWide<int> SelectIndex;
    static inline ClassWide<bool> IsBuyCar;  ///< leaving leads to the workshop
    static inline Event<int> CameraToCarSapceAc;
    static inline Event<const std::string&, int> DebugChangeCarSpaceAc;  ///< a cheat: car type, seat

    BIND(SeatStage, Stage);
    BIND(StaminaBar, Stamina);
    BIND(GameOperationControl, OpePanel);
    BIND(Strip, CarSpaceUITran);
    BIND(GameCarMsgItem, CarSpaceFullMsg);
    BIND(Node, CarSpaceEmptyMsg, CarSpaceUnlockMsg);
    BIND(Node, BackBtn, leftBtn, rightBtn, LockBtn, BuyBtn, VitChangeBtn, VitRefrushBtn);
    BIND(ZubAdsBtnRv, BtnRv_Change, BtnRv_Refrush);
    BIND(Text, LockTxt, PopularityText, PriceText, LockPriceText, CarSpaceSeattxt);
    BIND_LIST(Text, GameRefrushCountTXt);
    SETTING(float, m_SwipeLimit, 100);
    bool guided = false;  ///< a lesson buys, even when the barn is full

    bool tCanSwitch() const { return changes == 0 && !IsClick; }
    void SelectCarSpace(int Index);
    void SelectNextCar(int pDir);
    void CutCarSpace();                                 ///< on to the nearest other seat that holds a car
    void UpdateCar(int seat) { UpdateCarSpace(seat); }  ///< its car drives out and in again
    void OnBtnClickEvent(const std::string& name);
    bool ProcessBackKeyEvent() override;

    void onCreate() override;
    void onFirstFrame() override;
    void onFrame() override;

private:
    Routine setUp();
    void listen();
    void UpdateUIState();
    void showCar(const CarPtr& car);
    void BtnState(int index);
    void OnPressEvent(bool pDown, const Pointer& pointer);

    void UpdateCarMarket();
    void RefreshCar(int seat, bool Reward);
    void swapCar() { RefreshCar(SelectIndex, countSwap(SelectIndex)); }
    void ChangeCarSpace(const std::string& Type, int Index);
    Routine UpdateCarSpace(int seat);
    bool spendStamina();
    Routine LockCarSpace();
    void BuyCar();
    Routine MoveCarCamera(CarPtr car);
    void ExitScene();

    RefList<GameCarSpaceListItem> GameCarSpaceLists;
    int changes = 0;       ///< running changes of a seat in sight, and the set-up
    bool IsClick = false;  ///< on the way out
    Tween panelTimer;
};
