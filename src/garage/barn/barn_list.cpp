#include "garage/barn/barn_list.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/events.h"
#include "framework/game/game_manager.h"
#include "framework/game/lesson.h"

void BarnList::ProcessStart() {
    RefitState = 0;
    CloseAc.add(this, &BarnList::ClosePopup);
    UpdateCarBarnUIAc.add(this, &BarnList::showNewPlace);
    ZubEvents::GetNewCarAc.add(this, [this](const ZubEvents::Car&) { showNewCars(); });
    ZubPopupBase::ProcessStart();
    fill();
    UpdateUI();
}

void BarnList::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    if (auto lesson = node().find<Lesson>(); lesson && lesson->hasSomethingToTeach()) lesson->StartFtue();
}

void BarnList::ClosePopup() {
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    markCarsSeen();
}

void BarnList::UpdateUI() { CarBarnTxt->text = formatText("{0}/{1}", CarBarnCarNum(), openPortCount()); }

void BarnList::addGuests(const std::string& cell, bool withKings) {
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->GetChanel != CarStock::bought && (withKings || !car->isKingCar()))
            create<GameCarBarnListSpecialItem>(cell, ItemParent)->InitUI(car);
}

void BarnList::addPlaces(const std::string& cell) {
    parkCars();
    for (CarBarnPort& place : AllCarBarnPortDic()) {
        BarnItemList.push_back(create<BarnPlaceCell>(cell, ItemParent));
        BarnItemList.back()->SelfCarBarnPort = &place;
        BarnItemList.back()->InitUI();
    }
}

void BarnList::showNewPlace() {
    parkCars();
    for (auto& cell : BarnItemList) cell->InitUI();
    UpdateUI();
}

/// A pack brings several in one frame.
Routine BarnList::showNewCars() {
    if (std::exchange(newCarsWait, true)) co_return;
    co_await nextFrame();
    newCarsWait = false;
    ItemParent->destroyChildren();
    BarnItemList.clear();
    fill();
    UpdateUI();
}

void lookAtBarnCar(CarPtr car) {
    BarnList::CloseAc();
    auto look = CarKingGld::find(car->Type, car->TrumpIndex) ? RoomVisit::view : RoomVisit::look;
    GameManager::EnterScene(look(car, AfterLook::barnList));
}

void refitBarnCar(CarPtr car) {
    Analytics::SendEventByDic("CarRefit_enter_click", {{"Position", "车库"}});
    BarnList::CloseAc();
    GameManager::EnterScene(RoomVisit::refit(car, AfterRefit::barnList));
}
