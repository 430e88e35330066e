/*
 * Builds the showroom's car picker: five-star cars first, then the plain ones, each group with its
 * own header or a note that it is empty. The popup gathers and sorts the cars, then creates their
 * cells over several frames. A cell shows by its colours whether its car may pose, and a press
 * either tells why not or hands the car to the showroom.
 */
#include "garage/showroom/car_picker.h"
#include "config/localization.h"
#include "core/cars/car_save_data.h"
#include "core/tasks/tasks.h"
#include "framework/widgets/tip_message.h"
#include "garage/showroom/showroom_scene.h"

COMPONENT(GameRefitCarListItem);
COMPONENT(GameRefitCarListPopup);

namespace {
using Group = GameSellCarListItemParent;

class GameRefitCarListNoneItem : public EmptyCarGroup {};
COMPONENT(GameRefitCarListNoneItem);
}

Ref<GameRefitCarListItem> GameRefitCarListItem::Create(CarPtr pCarType, Node* pParent) {
    auto item = create<GameRefitCarListItem>("_Popup/GameRefitCarListItem", pParent);
    item->Init(std::move(pCarType));
    return item;
}

void GameRefitCarListItem::Init(CarPtr car) {
    int kind = Group::kindOf(*car);
    showCar(car);
    StarImages->show(!car->isKingCar());
    // A comparison picks the colour: with 3 stars, indices 0 to 2 take entry 0, lit, and the rest
    // entry 1, unlit.
    for (auto& star : StarImages->children())
        star->find<Icon>()->colour = StarColors.at(int(star->index()) >= car->Stars());
    EarningText->text = formatText("+{0}/{1}", Showroom::rateOf(*car), GameLocalization::Get("txt_com_minute"));
    EarningText->node().parent()->show(kind == Group::fiveStars);
    TooPlain->show(kind == Group::plain);
    // The kind serves as the index here and below, so both settings must keep the order of the
    // kinds.
    SelectBtn->look = BgSprites.at(kind);
    NameText->colour = TextColors.at(kind);
    GetBtnImge->look = objection() ? "key.grey" : "key.green";
}

// The stars are tested first, so a king car short of five gets the tip about stars, not the one
// about the level.
const char* GameRefitCarListItem::objection() const {
    if (SelfCarType->Stars() != 5) return "popup_port_car_select_tip_5star";
    return SelfCarType->isKingCar() && !Tasks::EnableCarKing() ? "popup_port_car_select_tip_lv" : nullptr;
}

void GameRefitCarListItem::ClickBtn(std::string pName) {
    if (pName != "SelectBtn") return;
    // Asked again at the press, so the answer is current even if the key was coloured earlier.
    if (const char* why = objection()) return ZubTipMessage::Show(why);
    CarChoicePopup::UpDateCarPortAc();
    if (GameCarsPortManager::Instance) GameCarsPortManager::Instance->CreateCar(SelfCarType);
}

void GameRefitCarListPopup::ProcessStart() {
    CarChoicePopup::ProcessStart();
    listCars();
}

Routine GameRefitCarListPopup::listCars() {
    for (int kind : {Group::fiveStars, Group::plain}) {
        auto group = Group::Create(&ItemParent->node());
        group->SetUIState(kind);
        // Copied out of the save before the first wait, so no walk through AllCarDic is left open
        // across frames.
        const std::vector<CarPtr> cars = carsOf(kind);
        for (const CarPtr& car : cars) {
            if (nextCellWaits(AllItemList.size())) co_await nextFrame();
            AllItemList.push_back(GameRefitCarListItem::Create(car, group->tcarListParent));
        }
        if (cars.empty())
            create<EmptyCarGroup>("_Popup/GameRefitCarListNoneItem", group->tcarListParent)->SetState(kind);
    }
}

std::vector<CarPtr> GameRefitCarListPopup::carsOf(int kind) {
    std::vector<CarPtr> cars;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (!car->IsShow && Group::kindOf(*car) == kind) cars.push_back(car);
    // Highest earnings first, then the higher TrumpIndex: (30, 2), (50, 1), (30, 5) become (50,
    // 1), (30, 5), (30, 2). Plain cars keep the save's order.
    if (kind == Group::fiveStars)
        std::ranges::stable_sort(cars, std::greater(), [](const CarPtr& car) {
            return std::pair(car->configuration().Earnings, car->TrumpIndex);
        });
    return cars;
}
