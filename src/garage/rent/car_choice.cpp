/*
 * Lists the spare cars and hands the chosen one to the opener through `SelectCarAc`. Items and
 * popup are tied together by `SelectAc`: a clicked item sends its car, each item compares it with
 * its own to set its look, and the popup shows its facts. A car that is not clear is never handed
 * over by `BtnOk`; the popup asks about a repair instead.
 */
#include "garage/rent/car_choice.h"
#include "core/cars/repair.h"
#include "core/game_data.h"
#include "core/garage/rent.h"
#include "framework/buttons/button.h"
#include "framework/game/game_manager.h"
#include "framework/popups/confirm_popup.h"

COMPONENT(GameCarRentSelectPopup);

namespace {
class GameCarRentSelectItem : public RentCarFacts {
public:
    static inline Event<CarPtr> SelectAc;
    BIND(Widget, ImageBg);
    BIND(Node, TextNeedRepair);
    SETTING(std::vector<std::string>, SpriteBg);   ///< looks: plain, selected
    SETTING(std::vector<std::string>, ColorName);  ///< of name and price, the same
    bool IsSelect = false;

    void Init(CarPtr car) {
        showCar(car);
        TextNeedRepair->show(!car->IsClear());
        TextRentPrice->node().parent()->show(car->IsClear());
        SelectAc.add(this, [this](CarPtr selected) {
            // Compared by number. The result is also the index into the two lists of looks: 0
            // plain, 1 selected.
            IsSelect = selected->BuyCarNum == SelfCar->BuyCarNum;
            ImageBg->look = SpriteBg.at(IsSelect);
            TextName->colour = TextRentPrice->colour = ColorName.at(IsSelect);
        });
    }
    void ShowType(const std::string& type) { node().show(type == "All" || type == SelfCar->configuration().Level); }
    void Click() {
        if (!IsSelect) SelectAc(SelfCar);
    }
    ACTIONS(Click);
};
COMPONENT(GameCarRentSelectItem);
}

void GameCarRentSelectPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    Instance = this;
}

void GameCarRentSelectPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    std::vector<CarPtr> cars = Rent::spareCars();
    // The popup and all items must be listening before the first car is announced, which is why
    // that comes last.
    GameCarRentSelectItem::SelectAc.add(this, &GameCarRentSelectPopup::SelectCarItem);
    for (const CarPtr& car : cars)
        create<GameCarRentSelectItem>("_Popup/GameCarRentSelectItem", CarItemParent)->Init(car);
    // Told to the popup directly, since the items' handler dereferences the car it is sent.
    if (cars.empty()) SelectCarItem(nullptr);
    else GameCarRentSelectItem::SelectAc(cars.front());
}

void GameCarRentSelectPopup::SelectCarItem(CarPtr car) {
    SelfCar = car;
    CarInfoRoot->node().show(car != nullptr);
    CarInfoRoot->showCar(car);
    // The exchange gives false the first time, so only later selections can ask about a repair.
    if (std::exchange(m_Init, true)) CheckGoRepairPopup();
}

bool GameCarRentSelectPopup::CheckGoRepairPopup() {
    if (!SelfCar || SelfCar->IsClear()) return false;
    // The question keeps its own copy of the car, so the answer holds for the one asked about even
    // if `SelfCar` changes.
    ZubConfirmPopup::ShowPop("_Popup/GameCarRentRepairPopup")->resAc.add(this, [this, car = SelfCar](bool yes) {
        if (yes) goToRepair(car);
    });
    return true;
}

void GameCarRentSelectPopup::goToRepair(CarPtr car) {
    constexpr float untilCovered = 0.5f;
    // Must come first: if the chosen car is also the current one, the other order would leave it
    // unselected.
    if (GameData::CurCar) GameData::CurCar->IsSelect = false;
    car->IsSelect = car->InRepair = true;
    Rent::ShouldSave = true;
    ClosePopup();
    GameManager::EnterScene(RoomVisit::repair(car));
    // Hung on the root and not on this popup, which is already closing. The rental popup goes half
    // a second later.
    tweenDelay(&world().root(), untilCovered).then([] { ZubEvents::CloseRentPopupAc(); });
}

void GameCarRentSelectPopup::ClickChildBtn(std::string pName) {
    if (pName == "BtnClose") ClosePopup();
    if (pName != "BtnOk" || CheckGoRepairPopup()) return;
    SelectCarAc(SelfCar);
    ClosePopup();
}
