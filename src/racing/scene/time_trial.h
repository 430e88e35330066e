#pragma once
#include "engine/engine.h"
#include "racing/drive/statistics.h"

namespace Rundo {
/// On the player's car in a time trial. The computer drives it up to the line, and from the second lap on a ghost
/// drives the best lap so far.
class TimeTrial : public Component {
public:
    void onFirstFrame() override;
    void onPhysicsStep() override;

private:
    void beginLap();
    void CreateGhostVehicle();

    int lap = 0;  ///< 0 until the line
    std::vector<flat::Pose> thisLap, bestLap;
    Ref<Node> activeGhostCar;
};
}
