#pragma once
#include "car/model/car_shape.h"
#include "engine/draw/mover.h"

/// A soft patch below a car and, out of doors, its shadow in the sun. Both take their outline from the model.
class CarShadow {
public:
    explicit CarShadow(const CarShape& shape);

    Bounds bounds() const;  ///< in the car's frame
    void draw(const Shot& shot, const mat4& place) const;

private:
    void drawInSun(const Shot& shot, const mat4& place) const;

    Bounds body;  ///< without the mirrors
    Texture patch;
    Mesh quad, outline;
};
