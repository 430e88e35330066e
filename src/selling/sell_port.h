#pragma once
#include "core/selling/sell_port.h"
#include "selling/bubbles.h"
#include "selling/car_move.h"

/// Pays for a car that a port has handed over: its price and a bonus in Gold, and its experience.
void payForSoldCar(const CarData& car, int bonus, vec2 iconsFrom);

/// A sell port in the scene: its car, its marker and its bubbles. What is true of it stands in `port()`.
class GameCarPortBdTag : public Component {
public:
    SETTING(int, IndexId);
    BIND(Node, CarPortTran);  ///< a parked car has its pose
    BIND(Node, Aisle);        ///< the spot of the lane beside it
    BIND(Node, BubbleSpot);

    Ref<ComCarSellPortStateUI> SelfUIState;
    Ref<ComCarSellPortTipUI> SelfUITip;  ///< only while it is shown
    Ref<GameCarMoveAc> moveAc;           ///< of the car that stands here, or is on its way in

    CarSellPort& port() const;
    void UpdateModel();
    void ProcessSelect();
    void CarLeave();
    void SellTip();
    void dropTip();

    void onFirstFrame() override;

private:
    void showMarker(int state);
    void showBubble();
    bool isClear() const;  ///< the car that was sold has left
    Routine growWhenClear(Ref<Node> marker);
    Routine WaitCarInit(CarPtr carData);
    Routine driveIn(CarPtr carData, DateTime timerAtStart);
    Routine driveOut(Ref<GameCarMoveAc> driver);
    bool facesAisle() const;
    vec3 turningSpot() const;
    void collect();
    void offerUnlock();

    CarPtr shownCar;
    Ref<Node> carModel;
    Ref<GameCarMoveAc> leaving;  ///< with the car that was sold
    Ref<Node> RewardItem, CarPortAnim, PortLockModel;
    bool arriving = false;
    bool paidOut = false;  ///< the money is on its way to the bar, and the port not yet drawn as free
};
