/*
 * Draws the rows that set a car against an order, and the lines for rewards. createAll() lays out
 * a neutral row per group of AllCarTetmsSlot. Callers then find a row with groupOf() and fill it,
 * through InitUI() with a wish or through SetState() with the car's own value and a verdict.
 */
#include "selling/orders/term_rows.h"
#include "car/car_card.h"
#include "config/localization.h"
#include "core/cars/colours.h"
#include <algorithm>

COMPONENT(CarParameterItem);
COMPONENT(OrderRewardItem);

namespace {
// The values index BGColors and IconColors, so their order must match those settings.
enum RowState { neutral, met, notMet };

/// Empty when the sheets know nothing of the value.
std::string wordsFor(const OrderTerm& term) {
    // Empty where the value is no number; an empty optional equals no int, so the loops below then
    // find nothing.
    std::optional<int> number = parseInt(term.value);
    switch (term.kind) {
    case CarTERMSTyp::CarLevel: return filledText("ui_term_class", term.value);
    case CarTERMSTyp::Car: return CarConfiguration{.Type = term.value}.NameKey();
    case CarTERMSTyp::Color: return colourNameKey(term.value);
    case CarTERMSTyp::Score: return filledText("ui_term_score_least", term.value);
    case CarTERMSTyp::Property:
        for (const CarAttrition& row : GameData::AllCarAttritionList)
            if (row.attrition == number) return filledText("ui_term_most", mileageText(row.mileage));
        break;
    case CarTERMSTyp::Refit:
        // The first part of the wanted type lends its name to the text.
        for (auto& [id, part] : GameData::PartDataAllDic)
            if (int(part->Type) == number)
                return filledText("ui_term_refit", GameLocalization::Get(part->GetNameKey()));
    }
    return "";
}
}

std::string filledText(const std::string& key, const std::string& value) {
    return formatText(GameLocalization::Get(key), value);
}

Ref<CarParameterItem> CarParameterItem::Create(Node* tParent, int pairs) {
    auto row = create<CarParameterItem>("_Popup/CarParameterItem", tParent);
    row->InitIndex(pairs);
    return row;
}

RefList<CarParameterItem> CarParameterItem::createAll(Node* parent) {
    parent->destroyChildren();
    RefList<CarParameterItem> rows;
    // Callers use the group's key as an index into rows, which holds while the keys run 0, 1, 2
    // and so on in this order.
    for (auto& [group, kinds] : GameData::AllCarTetmsSlot) rows.push_back(Create(parent, group));
    return rows;
}

int CarParameterItem::groupOf(CarTERMSTyp kind) {
    auto& groups = GameData::AllCarTetmsSlot;
    // Some group has to list the kind, since the iterator found is used directly.
    return std::ranges::find_if(groups, [kind](auto& group) { return std::ranges::count(group.second, kind); })->first;
}

void CarParameterItem::InitIndex(int Index) {
    SelfType = Index;
    m_TypeIcon->is = IconSprites.at(Index);
    m_DesType->text = "ui_term_none";
    m_DesType->alpha = 0.55f;
    colourBy(neutral);
}

void CarParameterItem::InitUI(const OrderTerm& pairs) {
    std::string words = wordsFor(pairs);
    // A value unknown to the sheets leaves the neutral look from InitIndex().
    if (words.empty()) return;
    m_DesType->text = words;
    m_DesType->alpha = 1;
    if (pairs.kind == CarTERMSTyp::Color) showSwatch(pairs.value);
}

void CarParameterItem::SetState(bool state, const std::string& value) {
    m_DesType->text = value;
    m_DesType->alpha = 1;
    colourBy(state ? met : notMet);
    Verdict->is = state ? "check" : "close";
    Verdict->colour = state ? "green" : "red";
    Verdict->node().show();
}

void CarParameterItem::showSwatch(const std::string& hex) {
    // fromText() writes the tint, and its result decides whether the swatch is shown, so text that
    // is no colour hides it.
    Swatch->node().parent()->show(fromText("#" + hex, Swatch->tint));
}

void CarParameterItem::colourBy(int state) {
    m_TypeIconBG->look = BGColors.at(state);
    m_TypeIcon->colour = IconColors.at(state);
}

void OrderRewardItem::Create(Node* tParent, CarOrderRewardType kind, int amount) {
    auto line = create<OrderRewardItem>("_Popup/OrderRewardItem", tParent);
    line->m_Icon->sprite = line->Iconsprites.at(size_t(kind));
    line->m_Des->text = formatText("+{0}", amount);
}
