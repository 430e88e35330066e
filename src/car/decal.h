#pragma once
#include "car/model/car_model.h"

/// One picture of a decal part. It lands where its node's +z meets the car, upright as the node is.
class CarDecal : public Component {
public:
    SETTING(std::string, picture);  ///< path without ending
    SETTING(float, radius, 0.5f);   ///< half the picture's width, metres
    SETTING(float, angle);          ///< degrees about its middle

    void stickOn(CarModel& car) const;  ///< nothing happens when the ray misses
};

/// Fits the decals on and below its node to one car model. Offsets add up when it runs again.
class GameDecalOffset : public Component {
public:
    SETTING(vec3, PosOffset);
    SETTING(float, EulrOffset);  ///< added for the first decal, taken off for the others; not for those named "_Top_"
    SETTING(float, ScaleOffset);

    void UpdateOffset();
};
