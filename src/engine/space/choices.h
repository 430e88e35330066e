#pragma once
#include <algorithm>
#include <initializer_list>
#include <string_view>

/// Reads the value of an enumeration from its name; `names` stand in the order of the values.
template<class Enum>
bool chooseByName(std::string_view text, std::initializer_list<std::string_view> names, Enum& value) {
    auto found = std::find(names.begin(), names.end(), text);
    if (found != names.end()) value = Enum(found - names.begin());
    return found != names.end();
}
