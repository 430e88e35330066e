#pragma once
#include "engine/engine.h"
#include "engine/space/tint.h"

/// Now and then sends one of its children along the road, each time in another paint. The yard's own cars go first.
class PassingCars : public Component {
public:
    SETTING(std::vector<vec3>, lanes);  ///< where each begins; it ends as far out on the other side of x = 0
    SETTING(std::vector<Tint>, paints);
    SETTING(float, speed, 10);          ///< metres a second
    SETTING(vec2, pause, vec2(8, 20));  ///< seconds from one car to the next, from and to

    Ref<Node> passing;  ///< null while the road is empty

    /// Whether a car that wants to come into a lane at that place must let the passing one go first.
    bool goesFirstAt(vec3 place) const;

    void onFirstFrame() override { sendCars(); }
    void onFrame() override;

private:
    Routine sendCars();
    bool mustYield() const;

    float heading = 1;  ///< along x
    float goal = 0, pace = 0;
};
