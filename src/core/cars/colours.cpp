/*
 * Finds the paint a car shows and turns colours into hex text. Names are looked up by comparing
 * that text, so shades that round to the same bytes match.
 */
#include "core/cars/colours.h"
#include "core/game_data.h"
#include "engine/core/fields.h"
#include <cmath>
#include <cstdio>

glm::vec4 paintOf(const CarData& car) {
    PartPtr paint = car.CurPartDic.valueOr(groupKey(PartType::Color));
    glm::vec4 sprayed;
    return paint && paint->isTuningPart() && fromText("#" + paint->Icon, sprayed) ? sprayed : car.Color();
}

std::string hexOf(glm::vec4 colour) {
    // A share of 0.5 gives 127.5, rounded to 128, or 80 in hex.
    auto byte = [](float share) { return unsigned(std::lround(share * 255)) & 0xFF; };
    char hex[9];
    std::snprintf(hex, sizeof hex, "%02X%02X%02X%02X", byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a));
    return hex;
}

std::string colourNameKey(const std::string& hex) {
    for (auto& [colour, name] : GameData::AllCarColorsDic)
        if (hexOf(colour) == hex && !name.empty()) return "txt_colour_" + lowerCaseText(replaceText(name, " ", "_"));
    return "";
}
