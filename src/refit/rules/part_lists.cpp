/*
 * Decides which groups of parts a car is offered and supplies two entries that the tables do not
 * hold in this form: the clean part and the priced suspension work. `categoriesOf` strikes groups
 * out of `CateOrderList`, so what remains keeps that order. Lists and parts taken from `GameData`
 * are copied before they are changed, because the whole game shares them.
 */
#include "refit/rules/part_lists.h"
#include "core/game_data.h"
#include "core/tables/market_tables.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"
#include <algorithm>

using enum PartType;

const std::vector<PartType> PartLists::CateOrderList{Color,    Decal,      FrontBumper, Empennage,  Cover,
                                                     WheelHub, Suspension, Engine,      ExhaustPipe};
const OrderedMap<int, std::vector<PartType>> PartLists::CarCateDisableDic{
    {CarConfiguration::Electric, {Engine, ExhaustPipe}}};

namespace {
bool isFixedOnKing(const CarData& car, PartType group) {
    // Paint and decals are fixed on every king car, even one without a row in the table. Another
    // group is fixed only if the id that the king names for it belongs to a known part.
    if (!car.isKingCar()) return false;
    if (group == Color || group == Decal) return true;
    const CarKingGld* king = CarKingGld::find(car.Type, car.TrumpIndex);
    if (!king) return false;
    const OrderedMap<PartType, std::string> fixed{{Empennage, king->WeiYiId},
                                                  {FrontBumper, king->QianChunId},
                                                  {Cover, king->JinFengId},
                                                  {WheelHub, king->WheelId}};
    return GameData::PartDataAllDic.find(fixed.valueOr(group));
}
}

std::vector<PartType> PartLists::categoriesOf(const CarData& car, bool hasHood) {
    // A copy, so the additions below do not reach the table. A group may land in it twice, which
    // changes nothing.
    auto hidden = CarCateDisableDic.valueOr(car.configuration().CarType);
    if (CarData::SuperSportCar(car.Type)) hidden.push_back(FrontBumper);
    if (!hasHood) hidden.push_back(Engine);
    auto groups = CateOrderList;
    // An electric car with a hood, neither a super sports car nor a king, loses `Engine` and
    // `ExhaustPipe`: seven of the nine groups remain if all of them have parts.
    std::erase_if(groups, [&](PartType group) {
        return !GameData::PartDataGroupDic.find(int(group)) || std::ranges::count(hidden, group) ||
               isFixedOnKing(car, group);
    });
    return groups;
}

std::vector<PartPtr> PartLists::sorted(PartType group) {
    auto parts = GameData::PartDataGroupDic.valueOr(int(group));
    // Stable, so parts of equal `Order` keep their order from the table.
    std::ranges::stable_sort(parts, {}, &PartData::Order);
    return parts;
}

PartPtr PartLists::cleanPart(PartType group) {
    return std::make_shared<PartData>(PartData{.IsClean = true, .Type = group, .Id = cleanId, .Group = int(group)});
}

PartPtr PartLists::suspensionWork() {
    // Copied, or the price for this level would be written into the shared part.
    auto work = std::make_shared<PartData>(*GameData::PartDataAllDic.at(suspensionId));
    work->CostType = ZubKeys::Cost_Cash;
    work->CostValue = GameData::LevelGld()->SuspensionCost;
    return work;
}

bool PartLists::isOwned(const PartData& part) {
    // Suspension is work and not a thing on the shelf, so it never counts as owned.
    return part.Type != Suspension && GameData::GetPartAmount(part.Id) > 0;
}
