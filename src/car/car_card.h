#pragma once
#include "core/cars/car_data.h"
#include "engine/engine.h"

std::string ageText(int years);
std::string mileageText(int km);
std::string ageAndMileage(const CarStar& condition);  ///< "4 years · 62,000 km", or that a perfect one is new

/// A card with a car's class, name, description, age and stars.
class GameCarMsgItem : public Component {
public:
    BIND(Image, m_Icon);
    BIND(Text, nametxt, kmtxt);
    BIND(Stars, StarState);
    BIND_OPTIONAL(Text, destxt, CarKingMsg);
    CarPtr SelfCarMsg;

    void Init(CarPtr usedCarItem);
    void InitBG2();  ///< shows "BGs[0]" for a plain car and "BGs[1]" for a king car, if the card has both
};
