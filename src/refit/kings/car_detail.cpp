/*
 * Fills a popup with one car's name, states, wear and scores, then turns its keys into a visit to
 * the workshop, a sale or a view for photos. The opener has to set `SelfCar` before `ProcessStart`
 * runs, since every later step reads through it without another test. `ClickChildBtn` tells the
 * keys apart by name. Both kinds of workshop visit pass through `SetCarState`, which closes the
 * popups, moves the selection and only then changes the scene.
 */
#include "refit/kings/car_detail.h"
#include "car/car_card.h"
#include "car/car_cell.h"
#include "core/analytics.h"
#include "core/cars/wear.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/game/game_manager.h"
#include "repair/evaluation.h"
#include "repair/picker/car_picker.h"

COMPONENT(GameShowCarMsgPopup);

void GameShowCarMsgPopup::ProcessStart() {
    if (!SelfCar) {
        logs::error("the details of a car were opened without one");
        return node().destroy();
    }
    ZubPopupBase::ProcessStart();
    NameText->text = shownName(*SelfCar);
    destxt->text = SelfCar->configuration().DesKey();
    LevelIcon->sprite = SelfCar->configuration().GetLevelSpritePath();
    showStates();
    showWearAndScores();
    Showcase->InitShowCarItem(SelfCar);
}

void GameShowCarMsgPopup::showStates() {
    showCarStates(CarStates, *SelfCar);
    RemouldBtn->show(SelfCar->IsClear());
    RepairBtn->show(!SelfCar->IsClear());
}

void GameShowCarMsgPopup::showWearAndScores() {
    CarAttrition wear = wearOf(*SelfCar);
    yearstxt->text = ageText(wear.years);
    kmtxt->text = mileageText(wear.mileage);
    TotalFunctionText->text = formatText("{0}%", wear.ReallyAttrition);
    // Giving the copy its own `CarAttrition` leaves the wear stored in `SelfCar` as it was.
    auto worn = std::make_shared<CarData>(*SelfCar);  // the rows read the wear from their car
    worn->carAttrition = std::make_shared<CarAttrition>(wear);
    int total = 0;
    for (const std::string& key : ZubKeys::CarScoreKeys) {
        int base = SelfCar->GetBaseScoreByType(key), added = SelfCar->GetAddScoreByType(key);
        // Wear lowers the base score only; the added score counts in full. A base of 200 with 30
        // added gives 180 + 30 = 210 at 90%.
        total += added + base * wear.ReallyAttrition / 100;
        GameEvaluateListItem::Create(key, base, added, worn, ItemParent)->UpdateUI(0);
    }
    TotalPropertyText->text = std::to_string(total);
}

void GameShowCarMsgPopup::ClickChildBtn(std::string pName) {
    if (pName == "RepairBtn") SetCarState(RoomVisit::repair(SelfCar));
    else if (pName == "RemouldBtn") {
        Analytics::SendEventByDic("CarRefit_enter_click", {{"Position", "展厅"}});
        SetCarState(RoomVisit::refit(SelfCar, AfterRefit::showroom));
    } else if (pName == "SellBtn") {
        leave();
        ZubEvents::SellCarFinshedEvent(SelfCar);
    } else if (pName == "photograph" || pName == "BackShow") showFullScreen(pName == "photograph");
}

void GameShowCarMsgPopup::leave() {
    GameAllCarsPopup::GameCarsPopuoCloseAc();
    ClosePopup();
}

void GameShowCarMsgPopup::SetCarState(const RoomVisit& work) {
    leave();
    // A car that is already the current one needs neither a new mark nor a save. `CurCar` may be
    // null, so the old mark is taken away only where there is one.
    if (SelfCar != GameData::CurCar) {
        if (GameData::CurCar) GameData::CurCar->IsSelect = false;
        SelfCar->IsSelect = true;
        GameData::SaveCarRecord();
    }
    GameManager::EnterScene(work);
}

/// The other key comes a frame later, so that one tap cannot meet both.
Routine GameShowCarMsgPopup::showFullScreen(bool full) {
    Node* view = &Showcase->node();
    Showcase->turnSideways(full);
    view->scale = vec3(full ? photoScale : 1);
    view->position = vec3(0);
    // Has to follow the reset of the position, which would otherwise undo it.
    if (full) ui::setPlace(view, {0, 0});
    (full ? CarMsgUIParent : BackShow)->hide();
    co_await nextFrame();
    (full ? BackShow : CarMsgUIParent)->show();
}
