#pragma once
#include "car/model/car_model.h"
#include "core/cars/car_data.h"
#include "engine/core/template.h"

/// The root of a king car's material, "_Trump/FOLDER/Materials/NAME":  <CarMaterial colour="#D4AF37" shine="0.9"/>
class CarMaterial : public Component {
public:
    SETTING(Tint, colour);
    SETTING(float, shine, CarFinish::glossy);  ///< 0 dull, 1 chrome
};

/// What a king wears under any materials of its own: a line of "_Trump/Looks", named TYPE_VARIANT.
class KingLook : public CarMaterial {
public:
    SETTING(std::string, livery);  ///< the id of a decal part
    SETTING(Tint, ink);            ///< multiplies the livery's colours
};

struct KingDress {
    CarFinish finish;
    std::string livery;  ///< a template; empty: none
    Tint ink;
};

/// Gives a king car its paint, gold for chrome, and its own materials and models; what does not exist is skipped.
/// Answers what parts and decals must follow. Other cars are not touched, and have no answer.
std::optional<KingDress> InitTrumpSkin(const CarData& car, CarModel& model);

/// A king's own stage; null where there is no such king, or it has none.
Ref<Node> createKingStage(const std::string& type, int variant, Node* parent);

/// What a car is shown on: a king's own stage, or else the plain pool of light. Its floor is at y = 0.
Ref<Node> createKingBackdrop(const CarData& car, Node* parent);
