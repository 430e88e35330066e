#pragma once

/// The values of `GameData::CurFtueStep` that the repair room looks for or moves on to.
struct RepairStep {
    static constexpr int firstCar = 20000, firstCarDone = 30000, firstOrder = 30002;
    static constexpr int secondCar = 60000, secondCarDone = 70000, secondOrder = 70001;
    static constexpr int kingCar = 87000, kingCarDone = 88000;
};
