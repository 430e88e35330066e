/*
 * Dresses the cars that have a king row. `InitTrumpSkin` finds the row, gets a base finish, livery
 * and ink from `dressOf`, paints the model with that finish, and lays the king's own materials
 * over it as `ruleFor` tells. Materials and looks are templates, created below the car only to be
 * read and then destroyed. The stage functions look up the same rows.
 */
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
    // A rule serves the types listed here; the list is empty only in `plain`, the fallback, which
    // is never searched.
    std::vector<std::string> types;
    int variant;
    Nodes nodes;               ///< that take the main material
    std::string material;      ///< in place of the row's
    std::vector<Coat> others;  ///< put on first
    std::string model;         ///< hung on the body
};

// The first rule that fits wins, so a type's line for any variant must follow its lines for single
// ones: 1043000 at 0 finds Halo_0, while at 7 it passes both and gets the row's material with
// Halo_Glass. For 1001000 at 50 no line fits, and `plain` is the answer. The reference stays
// valid, as the rules are static.
const SkinRule& ruleFor(const std::string& type, int variant) {
    static const Nodes panels{"body", "hood", "bumper"}, butBumper{"body", "hood"}, butHood{"body", "bumper"};
    static const Nodes withTrim{"body", "hood", "bumper", "shelf"}, cabin{"body", "inside", "shelf"};
    static const Nodes withCabin{"body", "hood", "bumper", "shelf", "inside"}, glass{"window"};
    static const SkinRule plain{{}, anyVariant, panels};
    static const std::vector<SkinRule> rules{
        {{"1001000"}, 100, panels, "", {}, "Wren_100_Body"},
        {{"1001000"}, 0, butBumper},
        {{"1002000"}, 100, panels, "Kaede_100", {{"Kaede_100_Glass", glass}}},
        {{"1003000", "1017000", "1019000", "1026000", "1029000", "1032000", "1038000", "1039000"}, 100, withTrim},
        {{"1008000"}, anyVariant, butBumper},
        {{"1009000"}, 0, butBumper, "Sorano_0", {{"Sorano_0_Bumper", {"bumper"}}}},
        {{"1011000"}, 100, withTrim, "HayaseR_100", {{"HayaseR_100_Glass", glass}}},
        {{"1012000", "1023000", "1025000", "1040000"}, 100, withCabin},
        {{"1013000"}, 0, butBumper, "Murmel_0", {{"Murmel_0_Bumper", {"bumper"}}}},
        {{"1022000"}, anyVariant, butHood},
        {{"1028000"}, 100, butBumper},
        {{"1030000"}, 0, butHood, "Coronal_0", {{"Coronal_0_Hood", {"hood"}}}},
        {{"1032000"}, 0, {"body", "hood", "shelf"}},
        {{"1033000"}, anyVariant, withTrim},
        {{"1035000"},
         100,
         panels,
         "",
         {{"Peveril_100_Body", cabin}, {"Peveril_100_Glass", glass}},
         "Peveril_100_Cover"},
        {{"1035000"},
         0,
         panels,
         "",
         {{"Peveril_0_Body", {"body"}}, {"Peveril_0_Inside", {"inside", "shelf"}}, {"Peveril_0_Glass", glass}}},
        {{"1036000"}, 100, panels, "", {{"Notturna_100_Body", cabin}, {"Notturna_100_Glass", glass}}},
        {{"1041000"}, 0, withTrim},
        {{"1042000"}, anyVariant, {"body"}},
        {{"1043000"}, 0, withCabin, "Halo_0", {{"Halo_Glass", glass}}},
        {{"1043000"}, 100, withCabin, "Halo_100", {{"Halo_Glass", glass}}},
        {{"1043000"}, anyVariant, withCabin, "", {{"Halo_Glass", glass}}},
    };
    auto found = std::ranges::find_if(rules, [&](const SkinRule& rule) {
        return std::ranges::count(rule.types, type) && (rule.variant == anyVariant || rule.variant == variant);
    });
    return found == rules.end() ? plain : *found;
}

// `setFinish` does nothing for a null node, so a name that the model lacks is passed over.
void putOn(CarModel& model, const CarMaterial& material, const Nodes& nodes) {
    for (const std::string& name : nodes)
        model.setFinish(model.node().findNode(name), {vec3(material.colour), material.shine});
}

void putOn(CarModel& model, const std::string& folder, const Coat& coat) {
    auto made = createIfExists(folder + "/Materials/" + coat.material, &model.node());
    if (!made) return;
    if (auto material = made->find<CarMaterial>()) putOn(model, *material, coat.nodes);
    // It goes even when it held no CarMaterial, or it would stay below the car.
    made->destroy();
}

// Starts from the model's own colour without a livery. A line in the table, 1001000_100 for CarId
// 1001000 and TypeId 100, replaces the whole dress; without the table or the line the start
// stands.
KingDress dressOf(const CarKingGld& king, CarModel& model) {
    KingDress dress{{model.shape().ownColour}};
    auto table = createTemplate("_Trump/Looks", &model.node());
    if (!table) return dress;
    auto line = table->findNode(king.CarId + "_" + std::to_string(king.TypeId));
    if (auto look = line ? line->find<KingLook>() : nullptr)
        dress = {
            {vec3(look->colour), look->shine}, look->livery.empty() ? "" : "_Refit/Refit_" + look->livery, look->ink};
    // `dress` holds copies by now, so the look may go with its table.
    table->destroy();
    return dress;
}

}

std::optional<KingDress> InitTrumpSkin(const CarData& car, CarModel& model) {
    const CarKingGld* row = CarKingGld::find(car.Type, car.TrumpIndex);
    if (!row) return {};
    KingDress dress = dressOf(*row, model);
    // The base comes first: `setColour` would overwrite the finish that the king's materials give
    // to coloured sections.
    model.setColour(dress.finish);
    model.gild(model.node().findPath("CarBodyRoot"));
    std::string folder = "_Trump/" + row->CarKingFileName;
    const SkinRule& rule = ruleFor(car.Type, car.TrumpIndex);
    // Where node lists overlap the later coat wins: for 1035000 at 100 the body takes
    // Peveril_100_Body, then the row's material, while inside and shelf keep the former.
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
    // Cars without a king row end here too, since their stage is null.
    return stage ? stage : createIfExists("_Trump/Reflection_Repairscene", parent);
}
