#pragma once
#include "car/car_card.h"
#include "car/pictures/car_framing.h"
#include "core/garage/showroom.h"
#include "engine/space/orbit.h"
#include "framework/ads/video_button.h"
#include "framework/popups/back_key.h"
#include "framework/widgets/operation_control.h"
#include "garage/showroom/seat.h"

/// The showroom: one stand at a time with its car, a panel with what can be done there, and the income of all stands.
class GameCarsPortManager : public Component, public Showroom, public IBackEventLister {
public:
    static inline Ref<GameCarsPortManager> Instance;
    static inline Event<int> SelectSeatPortAc;  ///< goes to that stand
    static inline Event<> CurHandTipAc;         ///< a hand points at the way out

    // The stand and the view (showroom_scene.cpp)

    BIND(Node, CarPortTran, KingStage, Visitors);
    BIND(Orbit, CamYaw);
    BIND(Camera, m_Camera);
    BIND(CarFraming, Framing);
    BIND(GameOperationControl, OpePanel);
    SETTING(vec3, FirstPos);       ///< from where the camera's rig comes in
    SETTING(float, tAnimTime, 2);  ///< and how long that takes
    Ref<Node> CarItem;             ///< the car on the stand
    bool m_InMoveCamAnim = false;  ///< the stand is at rest, after the way in or a change of stands

    static CarRefitPort& stand() { return AllCarRefitPortDic().at(SelectIndex); }
    void SelectNextCar(int v);
    void SelectSeatCar(int v) { SelectNextCar(v - SelectIndex); }
    void CreateCar(CarPtr carData);  ///< puts it on the stand in view
    void OnBtnClickEvent(std::string obj);
    ACTIONS(OnBtnClickEvent);

    bool ProcessBackKeyEvent() override;
    void onCreate() override;
    void onFirstFrame() override;

    // The panel and the income (showroom_panel.cpp)

    BIND(Node, SelectYesBtn, RefitBtn, UnLockBtn, SoldOuBtn, BackBtn);
    BIND(GameCarMsgItem, CarSpaceFullMsg);
    BIND(Node, CarEmtySeat, ForSale, EarningBG, AllEarningBG, moneyParticle);
    BIND_LIST(Node, CarEmtyState);  ///< empty, locked
    BIND(Text, CarPaceSeatTxt, CarlockPriceTxt, CarLockTitleTxt, EarningsTxt, AddMoneyText, AllEarningsTxt);
    BIND(Image, LockIcon);
    BIND(Widget, EProgress, AddMoneyTextAnim);
    BIND(ZubAdsBtnRv, BtnRv, BtnRvDoubleEarning);
    BIND(Strip, IndexScrollRect);
    RefList<RefitPortSeatItem> RefitPortSeatItems;

    void InitUI();
    void GetEarning(int Rato);
    void SetEarningState(bool State);
    void onFrame() override;

private:
    Routine comeIn();
    Routine browse();
    Routine restock();
    Routine sendCarAway(float side);
    Routine fillStand();
    Routine StartCarCreate(CarPtr carData);
    void resetView();
    void takeCarOff();
    void goToRefit();

    void setUpPanel();
    void showSeats();
    void hideStandKeys();
    void showCarPanel(const CarPtr& car);
    void showVacantPanel();
    void showIncome();
    void playEarning();
    void unlockStand();
    void CurViewTips();
    void HideHandTip();

    bool MoveLeft = false;  ///< the last change went to an earlier stand
    int changesOfStand = 0;
    bool restocking = false, restockAgain = false;
    Ref<Node> HandTip;
    float Timer = 0.5f;  ///< until the sum of the income is looked at again
};
