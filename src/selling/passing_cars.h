#pragma once
#include "engine/engine.h"
#include "engine/space/tint.h"

/// Now and then sends one of its children along the road, each time in another paint.
class PassingCars : public Component {
public:
    SETTING(std::vector<vec3>, lanes);  ///< where each begins; it ends as far out on the other side of x = 0
    SETTING(std::vector<Tint>, paints);
    SETTING(float, speed, 10);          ///< metres a second
    SETTING(vec2, pause, vec2(8, 20));  ///< seconds from one car to the next, from and to

    Ref<Node> passing;  ///< null while the road is empty

    void onFirstFrame() override { sendCars(); }

private:
    Routine sendCars();
};
