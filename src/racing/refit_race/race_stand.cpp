/*
 * Films a car for a popup's image and hides that image while a new car is being built.
 */
#include "racing/refit_race/race_stand.h"

COMPONENT(RaceStand);

Ref<RaceStand> RaceStand::create(Node* popup, Image* screen) {
    auto stand = ::create<RaceStand>("_Popup/GameRaceEnterCam", popup);
    stand->screen = screen;
    screen->sprite = stand->Film->sprite();
    screen->node().hide();
    return stand;
}

void RaceStand::show(const CarPtr& car) {
    screen->node().hide();
    // The last car goes first, so the stand holds one at a time.
    CarRoot->destroyChildren();
    CarHandler = GameCarHandler::Create(CarRoot);
    CarHandler->InitCar(car, true, 512);
    CarHandler->InitFinishedAc.add(this, [this] { screen->node().show(); });
}
