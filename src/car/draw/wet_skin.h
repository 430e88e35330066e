#pragma once
#include "car/model/water_film.h"
#include "engine/draw/gl.h"

/// What the car's shader needs while water lies on it.
class WetSkin {
public:
    explicit WetSkin(const WaterFilm& film);

    void follow(const WaterFilm& film);
    void apply(Program& program) const;  ///< binds units 2 and 3

private:
    Texture amounts, ripples;
    float flowed = 0;  ///< of the ripples' picture
};
