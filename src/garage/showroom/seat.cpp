/*
 * Shows one stand of the showroom as a seat in the strip, and reports a press on it through
 * SelectSeatPortAc.
 */
#include "garage/showroom/seat.h"
#include "car/pictures/car_icon.h"
#include "garage/showroom/showroom_scene.h"

COMPONENT(RefitPortSeatItem);

Ref<RefitPortSeatItem> RefitPortSeatItem::Create(int Index, Node* pParent) {
    auto seat = create<RefitPortSeatItem>("_Popup/RefitPortSeatItem", pParent);
    seat->InitUI(Index);
    return seat;
}

// Serves for the first fill and for every refresh, so it must set each part both ways.
void RefitPortSeatItem::InitUI(int Index) {
    SelfIndex = Index;
    const CarRefitPort& stand = Showroom::AllCarRefitPortDic().at(Index);
    CarPtr car = stand.Car();
    bool locked = stand.State == CarRefitPort::locked;
    CarIndex->with = std::to_string(Index + 1);
    LockSpace->show(locked);
    NoneCar->show(!locked && !car);
    CarIcon->node().show(car != nullptr);
    // The panel refreshes all seats together, so the picture is made anew only when the car has
    // changed.
    if (car && car != carShown) showCarIcon(CarIcon, *car);
    carShown = car;
    SpaceBg->look = BgSprite.at(car != nullptr);
    SelectState();
}

void RefitPortSeatItem::SelectState() {
    constexpr float chosenScale = 1.3f;
    bool chosen = SelfIndex == Showroom::SelectIndex;
    SelectTip->show(chosen);
    SpaceBg->node().scale = vec3(chosen ? chosenScale : 1);
    // The seat's own width follows the scale, so the neighbours make room: a background 100 wide
    // takes 130 when chosen.
    node().find<Widget>()->w = SpaceBg->w.units * SpaceBg->node().scale.x;
}

void RefitPortSeatItem::SelectSeat() { GameCarsPortManager::SelectSeatPortAc(SelfIndex); }
