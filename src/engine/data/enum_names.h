#pragma once
#include "engine/data/each.h"
#include <string>

// Gives an enumeration the names of its values, for keys, paths and settings of templates:
//     ENUM_NAMES(Wheel, Front, Rear);      nameOf(Wheel::Rear) is "Rear";      fromText("Rear", wheel)
// A number that is none of the listed values has the empty name.
#define ENUM_NAME_OF(Enum, Name)                                                                                       \
    case Enum::Name: return #Name;
#define ENUM_FROM_NAME(Enum, Name)                                                                                     \
    if (text == #Name) return value = Enum::Name, true;
#define ENUM_NAMES(Enum, ...)                                                                                          \
    inline std::string nameOf(Enum value) {                                                                            \
        switch (value) { EACH(ENUM_NAME_OF, Enum, __VA_ARGS__) }                                                       \
        return {};                                                                                                     \
    }                                                                                                                  \
    inline bool fromText(const std::string& text, Enum& value) {                                                       \
        EACH(ENUM_FROM_NAME, Enum, __VA_ARGS__) return false;                                                          \
    }                                                                                                                  \
    static_assert(true)
