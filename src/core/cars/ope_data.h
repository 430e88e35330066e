#pragma once
#include "core/records.h"
#include "engine/data/enum_names.h"
#include "engine/data/json.h"

enum class OpeType {
    None = 0,
    Bubble = 10,
    Water = 15,
    Rust = 20,
    Scratch = 30,
    AddOil = 35,
    AddElectricity = 38,
    Decal = 40,
    SheetMetal = 50,
    ChangeAirChip = 60,
    ChangeBumper = 70,
    ChangeOilChip = 80,
    GlassWater = 90,
    AntiFreeze = 100,
    ChangeWheel = 110,
    Ignition = 120
};
ENUM_NAMES(OpeType, None, Bubble, Water, Rust, Scratch, AddOil, AddElectricity, Decal, SheetMetal, ChangeAirChip,
           ChangeBumper, ChangeOilChip, GlassWater, AntiFreeze, ChangeWheel, Ignition);

/// One repair that a car needs or has had.
struct OpeData {
    OpeType Type = OpeType::None;
    int Index = 1;  ///< which dirt, which rust, or which wheel
    bool IsFinished = false;
    std::vector<int> PosList;  ///< where on the body
    bool DownPrice = false;    ///< done the cheap way, which lowers the car's price

    static OpePtr Make(OpeType type) { return std::make_shared<OpeData>(OpeData{type}); }
    static bool IsInNacelle(OpeType type);  ///< done in the engine bay
    std::string GetNameKey() const { return "txt_name_ope_type_" + nameOf(Type); }
    std::string GetIcon(bool pBig) const { return "_RepairIcon/ico_" + nameOf(Type) + (pBig ? "_L" : "_s"); }

    MEMBERS(Type, Index, IsFinished, PosList, DownPrice);
};

inline bool OpeData::IsInNacelle(OpeType type) {
    using enum OpeType;
    return type == AddOil || type == AddElectricity || type == ChangeAirChip || type == ChangeOilChip ||
           type == GlassWater || type == AntiFreeze;
}
