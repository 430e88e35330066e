#pragma once
#include "core/cars/car_data.h"
#include "engine/engine.h"

/// The name that the player knows a car by, in his language: its king's, or its model's.
std::string shownName(const CarData& car);

/// Base of the cells that show an owned car in a list. It fills those of its parts that the template has, and the
/// first `<Stars>` inside.
class CarCell : public Component {
public:
    BIND(Image, IconImage);  ///< square
    BIND_OPTIONAL(Image, LevelIcon);
    BIND_OPTIONAL(Text, NameText);
    BIND_OPTIONAL(Node, CarKingIcon);  ///< stands in place of a king car's stars
    BIND_OPTIONAL(Node, NewTips);
    CarPtr SelfCarType;

    void showCar(CarPtr car);
};

/// For a list's routine, with the count of its cells so far. They come a few a frame, or a full garage would hold up
/// the screen: each brings a template and a picture.
bool nextCellWaits(size_t cells);
