#pragma once
#include "core/garage/rent.h"
#include "framework/paths/path_data.h"
#include "garage/rent/streets.h"

/// A rented car on the town map. It drives from junction to junction while it earns.
class GameCarRentMapItem : public Component {
public:
    BIND(Node, Car, ImageStateBg);  ///< what turns; the badge of an event
    BIND(Image, ImageIcon);         ///< takes the car's colour
    BIND(Widget, ProgressBar);
    Event<> ClickStateIconAc;

    void show(const RentSlotData& slot, CarPtr car);  ///< without a car it hides; a new one starts somewhere
    void floatGain(const std::string& currency, int amount);
    void Click() { ClickStateIconAc(); }
    ACTIONS(Click);

    void onFrame() override;

private:
    void startLeg(vec2 from);
    void placeAt(float distance, float turnShare);

    const RentSlotData* slot = nullptr;
    CarPtr SelfCar;
    GamePathData CurPathData;  ///< x and z are the map's x and y
    vec2 heading{0, 1};
    Ref<Node> CanvasAddReward;
};
