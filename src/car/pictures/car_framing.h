#pragma once
#include "car/car_handler.h"

/// Beside a camera that circles a car at the origin: keeps its lens so wide that the whole car is in sight from every
/// side, on a screen of any shape.
class CarFraming : public Component {
public:
    SETTING(float, leastReach, 2.3f);  ///< metres to either side that are always seen
    SETTING(float, leastFov, 50);

    void frame(const GameCarHandler& car, float seconds = 0);
    void onLateFrame() override;

private:
    float reach = 0;  ///< of the car's farthest corner
};
