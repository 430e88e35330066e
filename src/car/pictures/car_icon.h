#pragma once
#include "car/used_car_item.h"
#include "engine/space/studio.h"

/// Takes and keeps the icon of an owned car: a picture of 256 pixels a side on a clear ground, among the saved files.
/// One rig takes one icon and then destroys itself. It outlives a change of scenes.
class GameCarScreenImage : public Component {
public:
    static Ref<GameCarScreenImage> Create(CarPtr carData);
    static std::shared_ptr<Sprite> LoadSprite(const CarData& carData);  ///< null when the car has no icon
    static std::string CarScreenImageName(const CarData& carData);
    static void DeleteImageCache(const CarData& carData);

    /// The capture is over: the file is written, or there is no renderer, or writing has failed.
    bool CreateFinished = false;

    SETTING(vec3, CarParentAngle, vec3(-3, -45, 3));
    BIND(Studio, Film);
    BIND(Camera, uiCam);
    BIND(Node, tParent);

private:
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
