/*
 * Translates between a car's float settings and the integer fields of a record that can be read
 * from JSON. linksTo pairs fields with settings in one table, which ReadFromCar and ApplyToCar
 * walk in opposite directions, so a new parameter of this kind goes in there once. GearCount
 * stands outside the table and is copied by hand both ways.
 */
#include "racing/run/car_parameters.h"
#include "engine/data/files.h"

// The links refer into the car and the record, so both must outlive them. Of the wheels, just the
// first is linked.
std::vector<ComCarParaments::Link> ComCarParaments::linksTo(CarController& car) {
    constexpr float hundredths = 100;
    CarSetup& setup = car.setup;
    WheelSetup& wheel = setup.wheels[0];
    FrictionCurve &forward = wheel.forwardFriction, &sideways = wheel.sidewaysFriction;
    return {{MaxSpeed, car.topspeedCache},
            {MaxBrakeTorque, setup.brakeTorque},
            {MaxEngineTorAtRPM, car.engineTorque},
            {DownForce, setup.downForce},
            {MaxRPM, setup.maxRpm},
            {MinRPM, setup.minRpm},
            {ABSThreshold, setup.absThreshold, hundredths},
            {TCSStrength, setup.tcsStrength, hundredths},
            {ESPThreshold, setup.espThreshold, hundredths},
            {ESPStrength, setup.espStrength, hundredths},
            {BodyWeight, setup.mass},
            {BodyAirDrag, setup.drag, hundredths},
            {BodyAirAngDrag, setup.angularDrag, hundredths},
            {SteerMaxAngle, setup.steerAngle},
            {SteerMaxAngAtMaxSpeed, setup.highSpeedSteerAngle},
            {SteerAngMaxSpeed, setup.highSpeedSteerAt},
            {WheelWeight, wheel.mass},
            {WheelDampingRate, wheel.dampingRate},
            {SuspDis, wheel.suspensionDistance, hundredths},
            {SuspSpring, wheel.spring},
            {SuspDamper, wheel.damper},
            {SuspTargetPos, wheel.targetPosition, hundredths},
            {WheelFoFricExSp, forward.extremumSlip, hundredths},
            {WheelFoFricExVa, forward.extremumValue, hundredths},
            {WheelFoFricAsSp, forward.asymptoteSlip, hundredths},
            {WheelFoFricAsVa, forward.asymptoteValue, hundredths},
            {WheelFoFricSti, forward.stiffness},
            {WheelSiFricExSp, sideways.extremumSlip, hundredths},
            {WheelSiFricExVa, sideways.extremumValue, hundredths},
            {WheelSiFricAsSp, sideways.asymptoteSlip, hundredths},
            {WheelSiFricAsVa, sideways.asymptoteValue, hundredths},
            {WheelSiFricSti, sideways.stiffness}};
}

void ComCarParaments::ReadFromCar(CarController car) {
    constexpr double roundingError = 1 + 2e-7;  // 0.29 as a float lies just below 29 hundredths
    // Truncation would turn 28.9999992 into 28; the factor lifts it to 29.000005. The bounds keep
    // the product within a 32-bit int, as converting a larger one is undefined.
    for (Link link : linksTo(car))
        link.field = int(std::clamp(double(link.value) * link.scale * roundingError, -2e9, 2e9));
    GearCount = car.setup.gearCount;
    MaxEngineTorque = MaxEngineTorAtRPM;
}

void ComCarParaments::ApplyToCar(CarController& car) {
    constexpr float fastest = 1000;  // km/h: beyond it a car would leave the road between two steps
    for (Link link : linksTo(car)) link.value = float(link.field) / link.scale;
    // A record with 0 gives a top speed of 1, and one with 5000 gives 1000.
    car.topSpeed = car.topspeedCache = std::clamp(car.topspeedCache, 1.0f, fastest);
    car.setup.gearCount = GearCount;
    // Passes the first wheel's linked values on to the others. The copy keeps the source apart
    // from the array that fill writes over.
    car.setup.wheels.fill(WheelSetup(car.setup.wheels[0]));
    car.rebuildGears();
}

void ComCarParaments::applyShipped(const std::string& carType, CarController& car) {
    ComCarParaments record;
    record.ReadFromCar(car);
    std::string text, path = "_Car/" + fileOf(carType);
    // When the file can't be read or parsed, the car keeps its setup untouched, not even rounded
    // to hundredths.
    if (resources().read(path, text) && fromJson(text, record, path)) record.ApplyToCar(car);
}
