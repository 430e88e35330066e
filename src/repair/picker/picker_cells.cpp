/*
 * Builds the cells and groups of the car picker. A group makes one cell for each car it is given,
 * and the cell fills itself from that car. Cells listen to `CarItemSelectAc` to keep their
 * selection mark right, and hand taps and drags on to the popup through its `Instance`; without
 * one they do nothing.
 */
#include "repair/picker/picker_cells.h"
#include "car/pictures/car_icon.h"
#include "core/game_data.h"
#include "core/garage/rent.h"
#include "core/zub_keys.h"
#include "repair/picker/car_picker.h"

COMPONENT(GameAllCarsItem);
COMPONENT(GameAllCarsGroup);

// The marks have a fixed order: selected, to repair, repaired, out on rent, bonus waiting. The
// list needs all five. Exactly one of the second and third shows, while the others are independent
// of them.
void showCarStates(const RefList<Node>& marks, const CarData& car) {
    bool isOut = car.RentState == Rent::renting || car.RentState == Rent::eventWaits;
    const bool states[] = {car.IsSelect, !car.IsClear(), car.IsClear(), isOut, car.RentState == Rent::bonusWaits};
    for (size_t state = 0; state < std::size(states); ++state) marks.at(state)->show(states[state]);
}

Ref<GameAllCarsItem> GameAllCarsItem::Create(CarPtr pCar, Node* pParent) {
    auto item = create<GameAllCarsItem>("_Popup/GameAllCarsItem", pParent);
    item->SelfCar = std::move(pCar);
    // `Init` reads the car, so it has to be set by now.
    item->Init();
    return item;
}

void GameAllCarsItem::Init() {
    const CarData& car = *SelfCar;
    showCarStates(CarStates, car);
    node().name = "Car_" + car.Type;
    movesWithView = true;
    LevelIcon->sprite = car.configuration().GetLevelSpritePath();
    LevelIconBG->sprite = "_carlevel/bg_item_titBar_" + LevelType();
    NameText->text = car.configuration().NameKey();
    ScoreText->text = std::to_string(score());
    showIcon();
    showSelection();
    GameAllCarsPopup::CarItemSelectAc.add(this, &GameAllCarsItem::showSelection);
}

// Wear lowers the base score only, and what is added counts in full. At a condition of 50, a base
// of 80 with 15 added gives 40 + 15 = 55 for that key. A car without `carAttrition` counts as 100
// percent.
int GameAllCarsItem::score() const {
    int condition = SelfCar->carAttrition ? SelfCar->carAttrition->ReallyAttrition : 100, sum = 0;  // percent
    for (auto& key : ZubKeys::CarScoreKeys)
        sum += SelfCar->GetAddScoreByType(key) + SelfCar->GetBaseScoreByType(key) * condition / 100;
    return sum;
}

// The first letter alone is the class, which is what the picker's filters compare with.
std::string GameAllCarsItem::LevelType() const { return SelfCar->configuration().Level.substr(0, 1); }

// Compares the cars' numbers, not the objects; without a current car no cell is marked.
bool GameAllCarsItem::isCurrent() const {
    return GameData::CurCar && GameData::CurCar->BuyCarNum == SelfCar->BuyCarNum;
}

void GameAllCarsItem::showIcon() { showCarIcon(IconImage, *SelfCar); }

void GameAllCarsItem::showSelection() { ImageBg->look = isCurrent() ? "cell.on" : "cell.off"; }

void GameAllCarsItem::SetLayoutType(bool compact) {
    ScoreRow->show(!compact);
    // Without the score row the cell is 56 lower.
    Widget::of(node())->h = compact ? 220 : 276;
}

void GameAllCarsItem::ClickBtn(std::string pName) {
    auto picker = GameAllCarsPopup::Instance;
    if (pName != "ShowCarMsg" || !picker) return;
    // Has to be set before the sheet is lowered, since `ProcessMoveTop` reads it to choose the
    // strip. The call is forced because the sheet may be down already.
    GameAllCarsPopup::RecordState = SelfCar->IsClear() ? GameAllCarsPopup::refitStrip : GameAllCarsPopup::repairStrip;
    picker->ProcessMoveTop(false, true);
}

void GameAllCarsItem::onDrag(const Pointer& pointer) {
    if (auto picker = GameAllCarsPopup::Instance) picker->OnDragEvent(GameOperationControl::dragMoves, pointer);
}

void GameAllCarsItem::onDragEnd(const Pointer& pointer) {
    auto picker = GameAllCarsPopup::Instance;
    // A release close to where the touch began is a tap. Passed on, its slightest upward twitch
    // would raise the sheet.
    if (picker && pointer.isFar()) picker->OnDragEvent(GameOperationControl::dragEnds, pointer);
}

Ref<GameAllCarsGroup> GameAllCarsGroup::Create(const std::string& pTag, const std::vector<CarPtr>& pAllCars,
                                               Node* pParent) {
    auto group = create<GameAllCarsGroup>("_Popup/GameAllCarsGroup", pParent);
    group->GroupNameText->text = pTag;
    // A tag other than the refit one gets the wrench.
    group->StateIcon->is = pTag == "ui_picker_refit" ? "palette" : "wrench";
    for (const CarPtr& car : pAllCars)
        group->AllCarItems.push_back(GameAllCarsItem::Create(car, &group->ItemParent->node()));
    return group;
}

void GameAllCarsGroup::setCompact(bool compact) {
    TitleUiRoot->show(!compact);
    // Each change of view unfolds the group. The strip hides the title, so a group left folded
    // would look empty there.
    ItemParent->node().show();
    FoldArrow->angles.z = 0;
    for (auto& item : AllCarItems) item->SetLayoutType(compact);
}

void GameAllCarsGroup::OnClickBtn(std::string pName) {
    if (pName != "SelectBtn") return;
    // The node's visibility is itself the fold state, so there is no flag to keep in step with
    // `setCompact`.
    bool unfolds = !ItemParent->node().shown();
    ItemParent->node().show(unfolds);
    FoldArrow->angles.z = unfolds ? 0 : 90;
}
