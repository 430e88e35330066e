#pragma once
#include "car/car_handler.h"
#include "engine/space/space.h"
#include "engine/ui/ui.h"

/// Films one car for a popup of the tuning race, and goes with that popup.
class RaceStand : public Component {
public:
    BIND(Studio, Film);
    BIND(Orbit, CamYaw);
    BIND(Node, CarRoot);
    Ref<GameCarHandler> CarHandler;

    static Ref<RaceStand> create(Node* popup, Image* screen);
    void show(const CarPtr& car);  ///< in place of the last; the image is hidden until it is built

private:
    Ref<Image> screen;
};
