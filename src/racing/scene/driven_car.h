#pragma once
#include "car/car_handler.h"
#include "engine/space/space.h"
#include "racing/drive/entrants.h"

/// The tuning that a car's template carries.
class RaceCarFactor : public Component {
public:
    SETTING(int, BodyMass, 1000);
    SETTING(int, WheelForce, 1000);
    SETTING(int, GearNum, 6);
    SETTING(int, TopSpeed, 100);
};

/// Shows a car that is driven: it follows its controller, leans on its springs, turns its wheels, smokes and sparks.
/// Its nose points along +z.
class DrivenCar : public Component {
public:
    /// The controller must outlive it.
    static Ref<DrivenCar> create(const std::string& path, Node* parent, const Entrant& entrant,
                                 const CarController& controller);

    SETTING(bool, isRival);  ///< seen less closely: its paint is coarser, and it starts without smoke
    BIND(Node, Mount, NitroFlames, NitroGlow);
    BIND_LIST(Particles, Smoke);  ///< left and right
    BIND_LIST(Particles, Dust);
    BIND(Particles, Sparks);

    Ref<GameCarHandler> CarHandler;
    bool exhaustIsHot = false;  ///< it spits flames, also without nitro

    /// Puts the form with all details in its place, for the cameras that come close before the start.
    Ref<GameCarHandler> poseOnGrid();
    void endPose();

    const CarController& car() const { return *controller; }
    static float skidding(const CarController& car);  ///< 0 to 1

    void onFrame() override;

private:
    Ref<GameCarHandler> standUp(const CarPtr& record, CarForm form) const;
    void build(const Entrant& entrant);
    void placeFittings();
    void lean(float seconds);
    void turnWheels(float seconds);
    void showEffects();
    void suitCamera();

    const CarController* controller = nullptr;
    Ref<GameCarHandler> posing;
    float bodyHeight = 0, modelYaw = 0;
    vec2 leaning{0}, leaningSpeed{0};  ///< pitch and roll of the body, degrees
    float lastSpeed = 0, wheelSpin = 0, wheelSteer = 0;
    int lastGear = 0;
    double spitsUntil = 0, brakesGlowUntil = 0;  ///< seconds of the game
    bool flamesShown = false, brakesGlow = false;
};
