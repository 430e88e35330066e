#pragma once
#include "car/model/car_model.h"
#include "core/cars/car_data.h"

/// The root of a king car's material, "_Trump/FOLDER/Materials/NAME":  <CarMaterial colour="#D4AF37" shine="0.9"/>
class CarMaterial : public Component {
public:
    SETTING(Tint, colour);
    SETTING(float, shine, CarFinish::glossy);  ///< 0 dull, 1 chrome
};

/// Gives a king car its own materials and models. What does not exist is skipped; other cars are not touched.
void InitTrumpSkin(const CarData& car, CarModel& model);
