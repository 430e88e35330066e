#pragma once
#include "framework/paths/path_data.h"
#include "selling/journey.h"
#include <deque>

class GameCarHandler;

/// Drives the car on its node through the yard, one leg after the other. Corners are rounded and the wheels roll.
class GameCarMoveAc : public Component {
public:
    /// A stretch that is driven without a change of gear. The car brakes at its end, unless that lies on the road.
    struct Leg {
        std::vector<vec3> points;
        bool reverses = false;
        bool comesFromAfar = false, leavesForGood = false;  ///< it begins, or ends, at the edge of the world
    };
    enum State { idle, starting, driving };

    bool DestroySelf = false;  ///< the car goes when its last leg is driven
    int CurCarState = idle;
    GamePathData CurPathData;
    float speed = 0.15f;  ///< metres a frame, on top of two metres a second
    vec3 EndPos{0};

    /// The way over the yard's navigation mesh; a straight line where that knows none.
    static std::vector<vec3> CreatePath(vec3 tStartPos, vec3 tEndPos);
    void drive(Leg leg);  ///< after those that are still to be driven
    Wait parked();

    void onFrame() override { ProcessCarRun(); }

private:
    void ProcessCarRun();
    void foresee(const Leg& leg);
    void beginLeg();
    void endLeg();
    void SetCarPos();
    void turnWheels(float forwards, float turned);  ///< metres and degrees of this frame
    float frameStep() const;                        ///< metres at full speed

    std::deque<Leg> legs;
    Journey journey;  ///< through all legs
    Ref<GameCarHandler> car;
    float rolled = 0;  ///< metres, less those in reverse
    float yaw = 0;     ///< degrees, of the car
    float steer = 0;   ///< degrees, of its front wheels
};
