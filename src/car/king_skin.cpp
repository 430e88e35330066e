#include "car/king_skin.h"
#include "core/game_data.h"
#include <algorithm>

COMPONENT(CarMaterial);
COMPONENT(KingLook);

namespace {

using Nodes = std::vector<std::string>;
constexpr int anyVariant = -1;

struct Coat {
    std::string material;
    Nodes nodes;
};

/// How the skin of some king cars differs from "the row's material on body, hood and bumper".
struct SkinRule {
    std::vector<std::string> types;
    int variant;
    Nodes nodes;               ///< that take the main material
    std::string material;      ///< in place of the row's
    std::vector<Coat> others;  ///< put on first
    std::string model;         ///< hung on the body
};

const SkinRule& ruleFor(const std::string& type, int variant) {
    static const Nodes panels{"body", "hood", "bumper"}, butBumper{"body", "hood"}, butHood{"body", "bumper"};
    static const Nodes withTrim{"body", "hood", "bumper", "shelf"}, cabin{"body", "inside", "shelf"};
    static const Nodes withCabin{"body", "hood", "bumper", "shelf", "inside"}, glass{"window"};
    static const SkinRule plain{{}, anyVariant, panels};
    static const std::vector<SkinRule> rules{
        {{"1001000"}, 100, panels, "", {}, "Car_Jieda_Body_P_001"},
        {{"1001000"}, 0, butBumper},
        {{"1002000"}, 100, panels, "TOYOTA86_P_01", {{"TOYOTA86_P_01_Glass", glass}}},
        {{"1003000", "1017000", "1019000", "1026000", "1029000", "1032000", "1038000", "1039000"}, 100, withTrim},
        {{"1008000"}, anyVariant, butBumper},
        {{"1009000"}, 0, butBumper, "Corolla_Body_D_001", {{"Corolla_Body_D_002", {"bumper"}}}},
        {{"1011000"}, 100, withTrim, "HondaCIVIC_P_01", {{"HondaCIVIC_P_01_Glass", glass}}},
        {{"1012000", "1023000", "1025000", "1040000"}, 100, withCabin},
        {{"1013000"}, 0, butBumper, "Beetle_Body_D_001", {{"Beetle_Body_D_002", {"bumper"}}}},
        {{"1022000"}, anyVariant, butHood},
        {{"1028000"}, 100, butBumper},
        {{"1030000"}, 0, butHood, "PhantomFamily_Body_D_001", {{"PhantomFamily_Body_D_001_1", {"hood"}}}},
        {{"1032000"}, 0, {"body", "hood", "shelf"}},
        {{"1033000"}, anyVariant, withTrim},
        {{"1035000"},
         100,
         panels,
         "",
         {{"Landrover_P_02", cabin}, {"S_Car_Landrover_Glass_002", glass}},
         "Car_Landrover_002_Cover"},
        {{"1035000"},
         0,
         panels,
         "",
         {{"S_Car_Landrover_001_01", {"body"}},
          {"S_Car_Landrover_001_02", {"inside", "shelf"}},
          {"S_Car_Landrover_Glass_001", glass}}},
        {{"1036000"}, 100, panels, "", {{"Terzo_Millennio_P_01", cabin}, {"Terzo_Millennio_P_Glass_01", glass}}},
        {{"1041000"}, 0, withTrim},
        {{"1042000"}, anyVariant, {"body"}},
        {{"1043000"}, 0, withCabin, "TeslaModel3_Body_D_001", {{"TeslaModel3_P_01_Glass", glass}}},
        {{"1043000"}, 100, withCabin, "TeslaModel3_P_01", {{"TeslaModel3_P_01_Glass", glass}}},
        {{"1043000"}, anyVariant, withCabin, "", {{"TeslaModel3_P_01_Glass", glass}}},
    };
    auto found = std::ranges::find_if(rules, [&](const SkinRule& rule) {
        return std::ranges::count(rule.types, type) && (rule.variant == anyVariant || rule.variant == variant);
    });
    return found == rules.end() ? plain : *found;
}

void putOn(CarModel& model, const CarMaterial& material, const Nodes& nodes) {
    for (const std::string& name : nodes)
        model.setFinish(model.node().findNode(name), {vec3(material.colour), material.shine});
}

void putOn(CarModel& model, const std::string& folder, const Coat& coat) {
    auto made = createIfExists(folder + "/Materials/" + coat.material, &model.node());
    if (!made) return;
    if (auto material = made->find<CarMaterial>()) putOn(model, *material, coat.nodes);
    made->destroy();
}

KingDress dressOf(const CarKingGld& king, CarModel& model) {
    KingDress dress{{model.shape().ownColour}};
    auto table = createTemplate("_Trump/Looks", &model.node());
    if (!table) return dress;
    auto line = table->findNode(king.CarId + "_" + std::to_string(king.TypeId));
    if (auto look = line ? line->find<KingLook>() : nullptr)
        dress = {
            {vec3(look->colour), look->shine}, look->livery.empty() ? "" : "_Refit/Refit_" + look->livery, look->ink};
    table->destroy();
    return dress;
}

}

std::optional<KingDress> InitTrumpSkin(const CarData& car, CarModel& model) {
    const CarKingGld* row = CarKingGld::find(car.Type, car.TrumpIndex);
    if (!row) return {};
    KingDress dress = dressOf(*row, model);
    model.setColour(dress.finish);
    model.gild(model.node().findPath("CarBodyRoot"));
    std::string folder = "_Trump/" + row->CarKingFileName;
    const SkinRule& rule = ruleFor(car.Type, car.TrumpIndex);
    for (const Coat& coat : rule.others) putOn(model, folder, coat);
    putOn(model, folder, {rule.material.empty() ? row->Material : rule.material, rule.nodes});
    if (!rule.model.empty()) createIfExists(folder + "/Prefabs/" + rule.model, model.node().findPath("CarBodyRoot"));
    return dress;
}

Ref<Node> createKingStage(const std::string& type, int variant, Node* parent) {
    const CarKingGld* king = CarKingGld::find(type, variant);
    return king ? createIfExists("_Trump/" + king->CarKingFileName + "/" + king->Ebv, parent) : nullptr;
}

Ref<Node> createKingBackdrop(const CarData& car, Node* parent) {
    auto stage = createKingStage(car.Type, car.TrumpIndex, parent);
    return stage ? stage : createIfExists("_Trump/Reflection_Repairscene", parent);
}
