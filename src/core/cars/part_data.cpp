/*
 * Derives a part's display order, currency key and icon path from its sheet values.
 */
#include "core/cars/part_data.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"

int PartData::OrderInt() const {
    // Wheel hubs and engines may have order 0; for other types the lowest is 1.
    return std::max(Order, Type == PartType::WheelHub || Type == PartType::Engine ? 0 : 1);
}

std::string PartData::GetCurrencyKey() const {
    return CostType == ZubKeys::Cost_Cash ? ZubKeys::GoldKey : CostType == ZubKeys::Cost_Gem ? ZubKeys::GemKey : "";
}

std::string PartData::GetIcon() const {
    using enum PartType;
    static const OrderedMap<PartType, const char*> patterns{
        {Cover, "ico_Hood_{0}"},
        {Empennage, "ico_Tail_{0}"},
        {Color, "ico_refit_color_{0}"},
        {Decal, "ico_refit_decal_{0}"},
        {Suspension, "icon_Shockabsorber_{1:D3}"},
        {WheelHub, "ico_Wheel_{0}"},
        {Turbine, "icon_turbine_{1:D3}"},
        {ExhaustPipe, "ico_Exhaust_{0}"},
        {WheelTyre, "ico_Tires-{1:D3}"},
        {FrontBumper, "ico_FrontSplitter_{0}"},
    };
    // A Cover with Id "12" gives "_refit_item/ico_Hood_12"; types without a pattern, such as
    // Engine, use their own Icon.
    return "_refit_item/" + formatText(patterns.valueOr(Type, "{2}"), Id, OrderInt(), Icon);
}
