#pragma once
#include "core/cars/car_data.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

/// Tells what a car that was bought unseen has turned out to be. A wreck is scrapped or refunded here, exactly once,
/// however the popup is left. Where the game goes next is up to the opener.
class GameGotoRepairPopup : public ZubPopupBase {
public:
    static inline Event<bool> GoToRepairAc;  ///< false: it was a wreck

    // Each of these lists has one for a sound car and one for a wreck.
    BIND_LIST(Node, State);
    BIND_LIST(Node, BtnStates);
    BIND_LIST(Node, MsgDesTxts);
    BIND(Node, RoleIdle, MsgBG, RepairListParent, BackBtn, IfInspected);
    BIND(Image, carIconImage);
    BIND(Stars, CarStarState);
    BIND(Text, CarNameTxt, carKmYearTxt, roleMsgTxt, CarPrice, CarFinalPrice, BrokenCarDes, PriceTxt, RVPriceTxt);
    BIND(Text, FullPrice, FullIfInspected);  ///< struck out: the two prices before a discount
    BIND(ZubAdsBtnRv, BtnRv);

    CarPtr SelfCar;
    int CarSellPrice = 0;    ///< what was paid, with the deposit
    bool advised = false;    ///< in a lesson: nobody blames the player for buying it unseen
    bool keysShown = false;  ///< all has popped in

    /// It belongs to the scene.
    static Ref<GameGotoRepairPopup> Create(CarPtr car, int price, bool advised);

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;
    bool ProcessBackKeyEvent() override;

private:
    void InitUi();
    void takeOpenWreck();
    void showSoundCar();
    void showWreck();
    bool settle(float amount, Text* from, const std::string& event, const std::string& reason);
    void scrap();
    Routine refund();
    Routine askToLeave();
    void finish();

    double CurCardNum = 0;  ///< insurance cards before the refund key was pressed
    bool settled = false;
};
