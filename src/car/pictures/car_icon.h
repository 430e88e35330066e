#pragma once
#include "car/used_car_item.h"
#include "engine/space/studio.h"

/// Takes and keeps the icon of an owned car: a picture of 256 pixels a side on a clear ground, among the saved files.
/// One rig takes one icon and then destroys itself. It outlives a change of scenes.
///     co_await GameCarScreenImage::renew(car);    // for a car that is new to the player, or has got another look
class GameCarScreenImage : public Component {
public:
    /// Until the file is written, or none can be. A king car needs no icon: that costs no frame.
    static Wait renew(CarPtr car);
    static std::shared_ptr<Sprite> LoadSprite(const CarData& carData);  ///< null when the car has no icon
    static std::string CarScreenImageName(const CarData& carData);
    static void DeleteImageCache(const CarData& carData);

    static bool canTake() { return bool(Studio::photographer); }  ///< false for a game without graphics

    /// The capture is over: the file is written, or there is no renderer, or writing has failed.
    bool CreateFinished = false;

    SETTING(vec3, CarParentAngle, vec3(-3, -45, 3));
    BIND(Studio, Film);
    BIND(Camera, uiCam);
    BIND(Node, tParent);

private:
    static Ref<GameCarScreenImage> Create(CarPtr carData);
    Routine Capture();
    void addBackdrop();
    void frameCar(const GameCarHandler& car);
    void store(const Picture& icon) const;

    CarPtr SelfCar;
    bool stillWanted = true;  ///< false when the car has left the player meanwhile
};

/// Has a square image show an owned car: its own icon, or the picture of its model while it has none. A king car
/// has the picture of its row.
void showCarIcon(Image* image, const CarData& car);
