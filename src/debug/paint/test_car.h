#pragma once
#include "car/car_handler.h"

/// The car of a paint test scene.
class TestCar : public Component {
public:
    SETTING(std::string, type, "1001000");
    Ref<GameCarHandler> handler;

    /// With the damage of these operations, at every place that can have it.
    Routine standUp(std::vector<OpeType> operations);
    std::optional<CarHit> cast(const Ray& ray, float length = 500) const;  ///< none until it stands
    std::optional<CarHit> underFinger(float length = 500) const;           ///< not while that is on a key
};

/// Works on one of the car's layers, around a point.
class TestPainter : public Component {
public:
    SETTING(OpeType, operation, OpeType::Bubble);
    SETTING(float, radius, 0.3f);  ///< metres

    void paintAt(const TestCar& car, const CarHit& hit) const { car.handler->treat(operation, hit, hit, radius); }
};
