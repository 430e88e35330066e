#pragma once
#include <array>

/// Cars for which the code has rules of their own; the rules stand where they apply. What the scripts of content/ must
/// know of these cars stands in `special_cars.py` there, and a test compares the two.
struct SpecialCar {
    // The tutorial has the player buy these, in this order. Wherever any car will do, it is the first.
    static constexpr const char *first = "1001000", *second = "1003000", *third = "1012000";
    static constexpr const char* pickUp = "1004000";  ///< as plain as these, but with a secret king car

    static constexpr const char* sled = "1034000";            ///< has pedals; the winter event sells it
    static constexpr const char* gift = "1035000";            ///< a king car that only events and an update give
    static constexpr const char* conceptCar = "1036000";      ///< a king car made of five other types
    static constexpr const char* enduranceRacer = "1042000";  ///< likewise, and the last prize of the races
    static constexpr std::array neverDrawn{sled, gift, conceptCar, enduranceRacer};  ///< for orders or as opponents

    static constexpr std::array supercars{"1031000", "1032000", "1033000"};  ///< no front bumper fits them
};
