#pragma once
#include "engine/engine.h"
#include "engine/space/space.h"
#include "racing/drive/line_driver.h"

/// On a computer car of the test race. It feels the others with seven rays, overtakes them, and fires nitro where the
/// track has a trigger for it.
class RaceAiPlayer : public Component, public LineDriver {
public:
    static constexpr int ignoreCollisionLayer = 1;

    bool EnableRace = false;
    float sensorHeight = 0;
    Ref<Node> overtakeTarget;

    void drive(Racer& racer, const Race& race);  ///< both must outlive it
    void Sensors();
    void onCollision(Node* otherCar);

    void onFirstFrame() override;
    void onPhysicsStep() override;

private:
    Routine keepSensing();
    /// Nothing when the ray is free; else the computer car that it meets, or null for anything else.
    std::optional<Ref<Node>> feel(float aside, float degrees, float length) const;
    float bearingOf(const Node* other) const;  ///< degrees to the right of the nose
    Routine Overtake(Ref<Node> other);
    Routine Nitro(float time);

    Racer* RaceTracker = nullptr;
    const Race* race = nullptr;
    float lastDistance = 0;
    bool boosts = false;
};
