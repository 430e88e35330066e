// What a new car is given: repairs to do, a colour, and the factory's parts.
#include "core/cars/car_data.h"
#include "core/game_config.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

namespace {
// Draws an index below `end`. An empty range gives 0 without a draw, so `drawColor` still arrives
// at colour 1 for a type without colours.
int drawBelow(size_t end) { return end ? world().random.whole(0, int(end)) : 0; }

template<class Item> Item drawFrom(const std::vector<Item>& items, Item otherwise) {
    return items.empty() ? otherwise : items[drawBelow(items.size())];
}

/// Without an engine there is only the body to care for.
std::vector<OpePtr> drawBodyWork() {
    using enum OpeType;
    std::vector<std::vector<OpeType>> groups{{Bubble, Water}, {SheetMetal}, {Rust, Scratch}};
    // One to three groups stay, and a group stays or goes as a whole. With `kept` 2 and the middle
    // group drawn for removal, the car gets Bubble, Water, Rust and Scratch, still in the order of
    // the work.
    size_t kept = 1 + drawBelow(groups.size());
    while (groups.size() > kept) groups.erase(groups.begin() + drawBelow(groups.size()));

    std::vector<OpePtr> operations;
    for (auto& group : groups)
        for (OpeType type : group) operations.push_back(OpeData::Make(type));
    return operations;
}

std::vector<OpePtr> drawOperations(int kind) {
    if (kind == CarConfiguration::HumanPowered) return drawBodyWork();
    const CarPopularityLevelGLD* level = Popularity::GetCurPopGld();
    return GameData::GetOpeListById(level ? drawFrom<std::string>(level->OpeList, "") : "", kind);
}

// `StaticColor` goes before the draw, whatever colours the type has. Otherwise a type with 4
// colours gives 1 to 4.
int drawColor(const std::string& type) {
    if (CarData::StaticColor >= 1) return CarData::StaticColor;
    auto* colors = GameData::CarColorDic.find(type);
    return 1 + drawBelow(colors ? colors->size() : 0);
}

std::vector<std::string> factoryPartIds(const CarConfiguration& model) {
    const char *paint = "30000", *suspension = "50000", *exhaust = "90000";
    if (model.CarType == CarConfiguration::Fuel)
        return {paint, suspension, exhaust, model.DefaultEngine, model.DefaultWheel};
    return {paint, suspension, model.DefaultWheel};
}

// Works on a copy, because `GetAddScoreByType` looks the part up in the sheet by its id: zeroing
// the shared row would take its score from every car that has it fitted.
PartPtr factoryCopyOf(const PartData& part) {
    auto copy = std::make_shared<PartData>(part);
    for (auto& key : ZubKeys::CarScoreKeys) copy->AllScoreDic[key] = 0;
    if (part.Type != PartType::WheelHub && part.Type != PartType::Engine) copy->Order = -1;
    return copy;
}
}

void CarData::Init(bool pRandomOpes) {
    AllOpeList.clear();
    const CarConfiguration* model = GameData::AllCarConfigurationDic.find(Type);
    if (!model) return logs::error("the sheet of cars has no type \"" + Type + "\"; the car is left bare");

    if (pRandomOpes) {
        AllOpeList = drawOperations(model->CarType);
        RandomOpePos();
    }
    ColorIndex = drawColor(Type);
    for (auto& id : factoryPartIds(*model))
        if (PartPtr part = GameData::PartDataAllDic.valueOr(id)) {
            std::string group = std::to_string(part->Group);
            // Both maps point at the same copy. Fitting another part replaces only the pointer in
            // `CurPartDic`, but a change made inside the part shows in both. An id that the sheet
            // lacks leaves its group out.
            DefaultPartDic[group] = CurPartDic[group] = factoryCopyOf(*part);
        }
}

// The map holds the same pointers as `AllOpeList`, so what is set here reaches the car. Of two
// repairs of one type, only the later gets a look.
void CarData::RandomOpePos() {
    using enum OpeType;
    constexpr int bodyPlaces = 3, wheels = 4;
    OrderedMap<OpeType, OpePtr> byType;
    for (auto& ope : AllOpeList) byType[ope->Type] = ope;

    // Dent, rust and scratch are one wound, mended in steps.
    if (byType.has(Rust) || byType.has(Scratch) || byType.has(SheetMetal)) {
        // Drawn once for all three, so that the steps lie on one another. With look 2 and place 1,
        // both Rust and Scratch get `Index` 2 and `PosList` {1}.
        int look = drawFrom(GameConfig::Instance().CarRustTypes, 1), place = drawBelow(bodyPlaces);
        for (OpeType type : {Rust, Scratch, SheetMetal})
            if (OpePtr ope = byType.valueOr(type)) {
                ope->Index = look;
                ope->PosList = {place};
            }
    }
    if (OpePtr wash = byType.valueOr(Water)) wash->Index = drawFrom(GameConfig::Instance().CarDirtyTypes, 1);
    if (OpePtr change = byType.valueOr(ChangeWheel)) change->Index = drawBelow(wheels);
}

// A plain car, a king car already served and a king car without a row all end here with false. In
// the last case the flag stays unset, so a later call tries again.
bool CarData::CorrectTrumpPartData() {
    const CarKingGld* king = isKingCar() && !TrumpPartSave ? CarKingGld::find(Type, TrumpIndex) : nullptr;
    if (!king) return false;
    for (auto& [group, id] : king->RefitPartDic)
        if (PartPtr part = GameData::PartDataAllDic.valueOr(id)) DefaultPartDic[group] = CurPartDic[group] = part;
    // The flag is saved with the car. Without it, the next score reading would put the king's
    // parts back over those fitted since.
    TrumpPartSave = true;
    return true;
}

// An unknown group yields no work. Electric cars skip the repairs in the nacelle, and the order of
// the sheet's groups is kept.
std::vector<OpePtr> GameData::GetOpeListById(const std::string& pGroup, int pCarType) {
    std::vector<OpePtr> operations;
    for (int group : OpeGldDic.valueOr(pGroup))
        for (OpeType type : OpeGroupDic.at(group))
            if (pCarType != CarConfiguration::Electric || !OpeData::IsInNacelle(type))
                operations.push_back(OpeData::Make(type));
    return operations;
}
