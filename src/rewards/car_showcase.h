#pragma once
#include "car/pictures/car_preview.h"
#include "car/pictures/coasting.h"
#include "framework/widgets/operation_control.h"

/// `<Reward.Showcase/>`: a car on a turntable. It turns by itself, follows a finger and coasts when that lets go.
class CarShowcase : public Component {
public:
    BIND(Image, Film);
    BIND(GameOperationControl, OpePanel);
    SETTING(bool, turnsByItself, true);  ///< false: only under a finger
    SETTING(float, filmPixels, 720);
    Ref<ShowCarItem> ShowCarmre;
    Ref<Node> CarItem;
    bool AutoRotate = false;
    SETTING(vec2, swing);  ///< degrees of yaw between which it turns to and fro; unset, it goes all round

    Routine InitShowCarItem(CarPtr car);   ///< once; the showcase must be active
    void turnSideways(bool on);            ///< for a screen that is held across
    vec2 placeOnScreen(vec3 point) const;  ///< of a point of the car's world, for what flies to it or from it

    void onFrame() override;
    void onDestroy() override;

private:
    void addBackdrop(const CarData& car);
    void onDrag(int step, const Pointer& pointer);

    float speedState = 1;  ///< the way it turns by itself
    Coasting turning;
    bool sideways = false;
};
