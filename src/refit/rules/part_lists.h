#pragma once
#include "core/cars/car_data.h"

/// What the refit screen offers, and in which order.
struct PartLists {
    static constexpr const char *cleanId = "999999", *suspensionId = "50000";
    static const std::vector<PartType> CateOrderList;
    static const OrderedMap<int, std::vector<PartType>> CarCateDisableDic;  ///< by `CarConfiguration::Kind`

    static std::vector<PartType> categoriesOf(const CarData& car, bool hasHood);
    static std::vector<PartPtr> sorted(PartType group);  ///< with the factory's parts, which are never listed
    static PartPtr cleanPart(PartType group);            ///< stands for "as it left the factory"
    static PartPtr suspensionWork();                     ///< priced for the player's level
    static bool isOwned(const PartData& part);           ///< a copy lies on the shelf
};
