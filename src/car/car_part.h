#pragma once
#include "car/model/car_model.h"

/// The body of a bought wing, bonnet, splitter or rim. It is drawn as the car is, so their paints match.
///     <CarPart design="20003"/>                    a node of the parts file of whichever car it is fitted to
///     <CarPart design="60003" file="rims"/>        a node of a file that all cars share
class CarPart : public Component {
public:
    SETTING(std::string, design);
    SETTING(std::string, file);  ///< in models/parts

    /// What was made to measure for a type of car, and its decal zones. The sled has no such file.
    static std::shared_ptr<const Model> madeFor(const std::string& carType);

    /// Makes its triangles; there are none if the design was not made for this car.
    void fitTo(const std::string& carType, CarForm form);
    void paint(const CarFinish& finish);  ///< the pieces that wear the car's colour
    void gild();                          ///< its bare metal and its accent
    void coat(vec4 film);                 ///< dirt or foam: its colour and cover

private:
    Ref<CarModel> model;
};
