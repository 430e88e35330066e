#pragma once
#include "core/records.h"
#include "engine/data/enum_names.h"
#include "engine/data/json.h"

/// The numbers are those of the parts' groups.
enum class PartType {
    None,
    Cover,
    Empennage,
    Color,
    Decal,
    Suspension,
    WheelHub,
    Engine,
    Turbine,
    ExhaustPipe,
    WheelTyre,
    FrontBumper
};
ENUM_NAMES(PartType, None, Cover, Empennage, Color, Decal, Suspension, WheelHub, Engine, Turbine, ExhaustPipe,
           WheelTyre, FrontBumper);

/// A refit part. A fitted one may be the sheet's own record or be shared by several maps: replace it, never edit it.
struct PartData {
    bool IsClean = false;
    PartType Type = PartType::None;
    std::string Id;
    int Group = 0, Order = 0, Star = 0;
    std::string PartName;
    std::string Tab;       ///< ZubKeys::RefitTabOutlook or RefitTabProp
    std::string CostType;  ///< the sheet's word; see GetCurrencyKey
    int CostValue = 0;
    int SplitNum = 0;         ///< what taking it apart gives
    std::string Icon;         ///< of a colour: RRGGBB
    bool IsAbrazine = false;  ///< a matt colour
    std::string SoundFolder;
    OrderedMap<std::string, int> AllScoreDic;

    /// To buy, win or wish for. One without a star only comes with a car, or stands for work on its suspension.
    bool isTuningPart() const { return Star > 0; }
    int OrderInt() const;
    std::string OrderStr() const { return std::to_string(OrderInt()); }
    std::string GetCurrencyKey() const;  ///< empty when it cannot be bought
    std::string GetNameKey() const { return "txt_name_ope_type_" + nameOf(Type); }
    std::string GetIcon() const;

    MEMBERS(IsClean, Type, Id, Group, Order, Star, PartName, Tab, CostType, CostValue, SplitNum, Icon, IsAbrazine,
            SoundFolder, AllScoreDic);
};

/// One part a group, by the group's number as text.
using PartMap = OrderedMap<std::string, PartPtr>;
inline std::string groupKey(PartType type) { return std::to_string(int(type)); }
