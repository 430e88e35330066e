/*
 * Reads the layout values that templates write as text. An overload returns false for text it
 * can't read and assigns its target last, so a failed call leaves the old value in place.
 */
#include "engine/ui/measures.h"
#include <algorithm>
#include <sstream>

bool fromText(const std::string& text, Length& value) {
    if (text == "*" || text == "fit") {
        value = text == "*" ? Length::rest : Length::fit;
        return true;
    }
    bool least = text.ends_with('+');
    float units;
    // `least` counts as 1 here, so "240+" is read as "240".
    if (!fromText(text.substr(0, text.size() - least), units)) return false;
    value = {least ? Length::least : Length::fixed, units};
    return true;
}

bool fromText(const std::string& text, Pin& value) {
    // Starts set and centred, so empty text is valid and means the middle.
    Pin pin{true};
    std::istringstream in(text);
    for (std::string word; in >> word;) {
        if (word == "left" || word == "right") pin.x = word == "left" ? -1 : 1;
        else if (word == "top" || word == "bottom") pin.y = word == "top" ? -1 : 1;
        else if (word != "middle") return false;
    }
    value = pin;
    return true;
}

bool fromText(const std::string& text, Insets& value) {
    std::istringstream in(text);
    std::vector<float> sides;
    for (float side; in >> side;) sides.push_back(side);
    size_t count = sides.size();
    if (!in.eof() || (count != 1 && count != 2 && count != 4)) return false;
    // By the remainders "24 12" becomes 24, 12, 24, 12, and a single number fills all sides.
    value = {sides[0], sides[1 % count], sides[2 % count], sides[3 % count]};
    return true;
}

bool fromText(const std::string& text, FillFrom& value) {
    static constexpr std::string_view names[] = {"left", "right", "top", "bottom", "clockwise", "anticlockwise"};
    auto name = std::ranges::find(names, text);
    if (name == std::end(names)) return false;
    // The index becomes the enumerator, so `names` must keep the order of FillFrom.
    value = FillFrom(name - names);
    return true;
}

bool fromText(const std::string& text, Order& value) {
    int number;
    if (!fromText(text, number)) return false;
    value = number;
    return true;
}
