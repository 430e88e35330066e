/*
 * Answers questions about one car: its colour, the models of its parts, which work is finished,
 * and whether it may be drawn or sold. The answers are worked out anew from the car's own fields
 * and the tables in `GameData`. The checks on work follow the pointers in `AllOpeList` untested,
 * which is why `afterReading` removes empty entries.
 */
#include "core/cars/car_data.h"
#include "core/cars/special_cars.h"
#include "core/game_data.h"
#include "engine/data/afresh.h"
#include "engine/data/text.h"

int CarData::StaticColor = afresh(StaticColor);

const CarConfiguration& CarData::configuration() const { return GameData::AllCarConfigurationDic.at(Type); }

// `StaticColor` may have given the car a number that only another type has.
glm::vec4 CarData::Color() const {
    const glm::vec4 white(1);
    auto* colors = GameData::CarColorDic.find(Type);
    // Tries the car's own number, then colour "1" of its type, then white; a type without colours
    // is white at once.
    return colors ? colors->valueOr(std::to_string(ColorIndex), colors->valueOr("1", white)) : white;
}

std::string CarData::GetModelPrefab(const PartData& pData) const {
    using enum PartType;
    bool fitsEveryCar =
        pData.Type == WheelHub || pData.Type == Engine || pData.Type == ExhaustPipe || pData.Type == WheelTyre;
    // The pattern picks its arguments by number, so the type can be passed and go unused: part 7
    // is "_Refit/Refit_7" when shared, and "_Refit/1022000/Refit_7" for a car of that type.
    return formatText(fitsEveryCar ? "_Refit/Refit_{1}" : "_Refit/{0}/Refit_{1}", Type, pData.Id);
}

bool CarData::IsBodyClear() const {
    // Work in the nacelle is passed over here and is the only work `IsNacelleClear` looks at. A
    // car without any work counts as clear in both.
    return std::ranges::all_of(AllOpeList,
                               [](auto& ope) { return ope->IsFinished || OpeData::IsInNacelle(ope->Type); });
}

bool CarData::IsNacelleClear() const {
    return std::ranges::all_of(AllOpeList,
                               [](auto& ope) { return ope->IsFinished || !OpeData::IsInNacelle(ope->Type); });
}

bool CarData::CanInRandom() const { return !std::ranges::count(SpecialCar::neverDrawn, Type); }

bool CarData::CanInSellOrder() const {
    return !isKingCar() && !IsShow && IsClear() && Stars() != 5 && Type != SpecialCar::sled && !hasPaidParts();
}

bool CarData::RearEngine(const std::string& pType) {
    constexpr std::array types{"1022000", "1029000", "1031000", "1032000", "1033000", "1038000"};
    return std::ranges::count(types, pType);
}

bool CarData::SuperSportCar(const std::string& pType) { return std::ranges::count(SpecialCar::supercars, pType); }

bool CarData::hasPaidPart(const std::string& group) const {
    PartPtr fitted = CurPartDic.valueOr(group), factory = DefaultPartDic.valueOr(group);
    // Parts are compared by id, so a separate object for the factory part is not taken for a paid
    // one. Where the factory fitted nothing, any part counts as paid.
    return fitted && (!factory || factory->Id != fitted->Id);
}

bool CarData::hasPaidParts() const {
    bool keepsStance =
        BodyHeight == DefaultBodyHeight && WheelWide == DefaultWheelWide && WheelEulr == DefaultWheelEulr;
    // Spares count even when they are not fitted, so a car put back to its factory look still
    // stays out of sell orders while it has some.
    return !keepsStance || !SpareStance.empty() || !SpareParts.empty() ||
           std::ranges::any_of(CurPartDic, [this](auto& fitted) { return hasPaidPart(fitted.first); });
}

void CarData::SetRentState(int pState, const std::string& pSlot) {
    RentState = pState;
    RentSlot = pSlot;
}

void CarData::afterReading() {
    // Must come before anything walks these lists, as a null piece of work would be dereferenced.
    std::erase(AllOpeList, nullptr);
    for (PartMap* parts : {&DefaultPartDic, &CurPartDic, &PreviewPartDic})
        parts->eraseIf([](const PartPtr& part) { return !part; });
}
