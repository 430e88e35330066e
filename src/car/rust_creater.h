#pragma once
#include "car/model/car_model.h"
#include "engine/space/camera.h"

/// Stamps rust or scratches onto a car's flank. It has one position beside each dent of the model.
class CarRustCreater : public Component {
public:
    static Ref<CarRustCreater> Create(CarModel& car);  ///< the car's paint must be prepared

    PaintLayer Layer = PaintLayer::rust;
    int variant = 1;
    std::vector<int> PosList;  ///< the positions to stamp; unknown ones are ignored
    void CreateRust();

    RefList<Node> PaintTools;      ///< by position: in front of the flank, +z points at the middle of the damage
    RefList<Camera> PaintCameras;  ///< by position: a stored view, ready to be taken, that shows all of the damage
    RefList<Node> PaintModels;     ///< the surfaces that the stamps have hit

private:
    Ref<CarModel> car;
    std::vector<float> widths;  ///< by position: of the damage, 1 where there is room
};

/// For test scenes: stamps rust onto the scene's cars from each of its children.
class CarTempRustCreator : public Component {
public:
    SETTING(bool, OnlyForTest);  ///< stamps by itself when its scene was started directly
    RefList<Node> PaintModels;

    void CreateRust();
    void onFirstFrame() override;
};
