#pragma once
#include "racing/drive/car_setup.h"
#include "racing/drive/course.h"

/// What the sheets say about a car, parts included. Speeds are km/h of the controller.
struct CarFigures {
    float topSpeed = 150, shownTopSpeed = 150, nitroAddedSpeed = 28;
    float AccTime = 5;    ///< seconds from 0 to 100
    float nitroTime = 2;  ///< seconds that a full tank lasts
    float handling = 60;
    float engineTorque = 900;
    int gearCount = 6;
    struct {
        float topSpeed = 0, nitroAddedSpeed = 0, handling = 0;
    } fromParts;  ///< of the figures above
};

/// All of a car that can be seen and heard: what a replay keeps of each step.
struct CarMotion {
    glm::vec2 position{0}, velocity{0};  ///< m, m/s
    float yaw = 0, turning = 0;          ///< rad, rad/s
    float roll = 0;                      ///< degrees from 0 to 360; driving never tips a car
    float distance = 0, offset = 0;      ///< along the line, laps included; metres to the right of it
    float wallHit = 0, carHit = 0;       ///< m/s at which it met a wall or a car in this step

    float motorInput = 0, brakeInput = 0, handbrakeInput = 0;  ///< 0 to 1
    float steerInput = 0;                                      ///< -1 left to 1 right
    bool brakeHeld = false;  ///< by the player, whose brake only takes the throttle away at low speed
    float nitroCapacity = 0;
    bool controllable = false, ActiveNitro = false, enableNitro = true;

    bool usingNitro() const { return enableNitro && ActiveNitro && nitroCapacity > 0; }
    bool onGrass() const { return std::abs(offset) > Course::asphalt; }
    bool tilted() const { return roll > 80 && roll < 280; }
    int groundedWheels() const;
    float slide() const;  ///< angle from the nose to the way it moves
};

/// A point with a nose that is fun before it is right: it turns at once, slides a little, never spins and never stops
/// at a wall.
class CarController : public CarMotion {
public:
    void fit(const CarFigures& figures);
    void rebuildGears();                                 ///< after a change of `topspeedCache` or of the gear count
    void place(const flat::Pose& pose, float distance);  ///< upright and standing still
    void step(const RacingLine& line, float seconds);
    /// Two cars that overlap slide off each other; neither is turned. False when they do not touch.
    bool pushApart(CarController& other);

    float currentSpeed() const { return dot(velocity, flat::ahead(yaw)) / metresPerUnit; }
    float shownSpeed(float nitro) const;     ///< for the speedometer; `nitro` burns from 0 to 1
    float bendSpeed(float curvature) const;  ///< at which the tyres just hold the road
    int currentGear() const;                 ///< from 1
    float rpm() const;

    CarFigures figures;
    CarSetup setup;
    std::vector<float> gearSpeeds;          ///< where each gear ends
    float topspeedCache = 0, topSpeed = 0;  ///< as fitted; the cap that it drives to now
    float engineTorque = 0;
    float thrust = 0;            ///< km/h a second from a standstill, at the fitted torque
    float metresPerUnit = 0.2f;  ///< m/s on the track for one km/h: the final drive
    float extraGrip = 0;         ///< as a share of what the figures give
    float nitroRegenerationRate = 0.12f;
    bool InBoost = false;      ///< the nitro that burns is that of a perfect start
    bool reverseGear = false;  ///< the brake then drives it backwards

private:
    float grip() const;
    void drive(float seconds);
    void holdTheRoad(const RacingLine::Spot& here, float seconds);
    void turn(const RacingLine::Spot& here, float seconds);
    void stayBetweenWalls(const RacingLine& line, float seconds);

    float idle = 0;  ///< seconds since it was last steered
};
