#pragma once
#include "core/records.h"
#include "engine/engine.h"

/// Base of what describes a car to the rental. It fills those of these parts that the template has.
class RentCarFacts : public Component {
public:
    BIND(Image, ImageIcon);
    BIND(Text, TextName);
    BIND_OPTIONAL(Image, ImageLevel);
    BIND_OPTIONAL(Text, TextYear, TextRoad, TextRentPrice);
    CarPtr SelfCar;

    void showCar(CarPtr car);
};
