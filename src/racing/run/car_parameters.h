#pragma once
#include "engine/data/json.h"
#include "racing/drive/car_controller.h"

/// How one car drives, in whole numbers: many are hundredths. Stored as JSON in "_Car/_Run_TYPE.txt".
struct ComCarParaments {
    int MaxSpeed = 0, GearCount = 0, MaxBrakeTorque = 0;
    int MaxEngineTorque = 0;    ///< only read
    int MaxEngineTorAtRPM = 0;  ///< the same value; this one is applied
    int DownForce = 0, MaxRPM = 0, MinRPM = 0;
    int ABSThreshold = 0, TCSStrength = 0, ESPThreshold = 0, ESPStrength = 0;
    int BodyWeight = 0, BodyAirDrag = 0, BodyAirAngDrag = 0;
    int SteerMaxAngle = 0, SteerMaxAngAtMaxSpeed = 0, SteerAngMaxSpeed = 0;
    int WheelWeight = 0, WheelDampingRate = 0;
    int SuspDis = 0, SuspSpring = 0, SuspDamper = 0, SuspTargetPos = 0;
    int WheelFoFricExSp = 0, WheelFoFricExVa = 0, WheelFoFricAsSp = 0, WheelFoFricAsVa = 0, WheelFoFricSti = 0;
    int WheelSiFricExSp = 0, WheelSiFricExVa = 0, WheelSiFricAsSp = 0, WheelSiFricAsVa = 0, WheelSiFricSti = 0;

    static std::string fileOf(const std::string& carType) { return "_Run_" + carType + ".txt"; }
    /// Applies the shipped record of that type, if there is one. What it lacks stays as the car has it.
    static void applyShipped(const std::string& carType, CarController& car);

    void ReadFromCar(CarController car);  ///< wheel values from the first wheel
    void ApplyToCar(CarController& car);  ///< and to all four

    MEMBERS(MaxSpeed, GearCount, MaxBrakeTorque, MaxEngineTorque, MaxEngineTorAtRPM, DownForce, MaxRPM, MinRPM,
            ABSThreshold, TCSStrength, ESPThreshold, ESPStrength, BodyWeight, BodyAirDrag, BodyAirAngDrag,
            SteerMaxAngle, SteerMaxAngAtMaxSpeed, SteerAngMaxSpeed, WheelWeight, WheelDampingRate, SuspDis, SuspSpring,
            SuspDamper, SuspTargetPos, WheelFoFricExSp, WheelFoFricExVa, WheelFoFricAsSp, WheelFoFricAsVa,
            WheelFoFricSti, WheelSiFricExSp, WheelSiFricExVa, WheelSiFricAsSp, WheelSiFricAsVa, WheelSiFricSti);

private:
    struct Link {
        int& field;
        float& value;
        float scale = 1;
    };
    std::vector<Link> linksTo(CarController& car);
};
