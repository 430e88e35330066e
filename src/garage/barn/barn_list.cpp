/*
 * Runs what the barn's lists have in common. `ProcessStart` calls the subclass's `fill`, which
 * starts `listing`; the lesson waits for that routine, and so can the scrolling to the wanted
 * cells. A newly opened place only refills the cells that stand, while a new car throws all of
 * them away and lists again. The two free functions at the end close the list and then enter the
 * workshop.
 */
#include "garage/barn/barn_list.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/events.h"
#include "framework/game/game_manager.h"
#include "framework/game/lesson.h"
#include "framework/widgets/open_at.h"

void BarnList::ProcessStart() {
    RefitState = 0;
    CloseAc.add(this, &BarnList::ClosePopup);
    UpdateCarBarnUIAc.add(this, &BarnList::showNewPlace);
    ZubEvents::GetNewCarAc.add(this, [this](const ZubEvents::Car&) { showNewCars(); });
    ZubPopupBase::ProcessStart();
    fill();
    UpdateUI();
}

Routine BarnList::openAtWanted(Ref<Node> cells, Routine coming) {
    // With nothing to look for, the list is never hidden and stays where it is.
    if (!PopQue && !wantsAttention()) co_return;
    Ref<Scroll> list = cells->findAbove<Scroll>();
    list->alpha = 0;  // lest it jump in sight
    co_await coming;
    // The first and the last wanted cell bound the stretch to show.
    if (auto wanted = wantedCells(*cells); !wanted.empty()) openListAt(wanted.front()->node(), wanted.back()->node());
    fadeTo(list, 1, 0.1f);
}

/// The car that the player comes back from. Else all new cars and, in a full barn, the next place that he can buy.
RefList<BarnCarCell> BarnList::wantedCells(const Node& cells) const {
    RefList<BarnCarCell> wanted;
    bool needsPlace = IsBarnFull();
    for (auto& cell : cells.findAll<BarnCarCell>()) {
        const CarPtr& car = cell->SelfCarType;
        // The car that the player comes back from wins over all that was gathered so far and is
        // returned alone.
        if (car && PopQue && PopQue->Info == std::to_string(car->BuyCarNum)) return {cell};
        auto place = cell->node().find<BarnPlaceCell>();
        bool nextPlace = needsPlace && place && place->state() == BarnPlaceCell::forSale;
        // Cleared at the first place for sale, so later ones are not wanted. In a full barn with a
        // new car in place 2 and places 6 and 7 for sale, the cells of 2 and 6 are returned.
        if (nextPlace) needsPlace = false;
        if (nextPlace || (car && car->IsAlerts)) wanted.push_back(cell);
    }
    return wanted;
}

void BarnList::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    teach();
}

Routine BarnList::teach() {
    co_await listing;
    if (auto lesson = node().find<Lesson>(); lesson && lesson->hasSomethingToTeach()) lesson->StartFtue();
}

void BarnList::ClosePopup() {
    // When the popup may not close, the cars are not marked as seen either.
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    markCarsSeen();
}

void BarnList::UpdateUI() { CarBarnTxt->text = formatText("{0}/{1}", CarBarnCarNum(), openPortCount()); }

Routine BarnList::listCells(std::string guest, bool withKings, std::string place) {
    // Comes before the cells, which read the car of their port.
    parkCars();
    // Gathered before the first pause, so that no walk through `AllCarDic` spans several frames,
    // in which a car might be added.
    std::vector<CarPtr> guests;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->GetChanel != CarStock::bought && (withKings || !car->isKingCar())) guests.push_back(car);
    auto waits = [this] { return nextCellWaits(ItemParent->childList().size()); };
    for (const CarPtr& car : guests) {
        if (waits()) co_await nextFrame();
        create<GameCarBarnListSpecialItem>(guest, ItemParent)->InitUI(car);
    }
    for (CarBarnPort& port : AllCarBarnPortDic()) {
        if (waits()) co_await nextFrame();
        BarnItemList.push_back(create<BarnPlaceCell>(place, ItemParent));
        // `InitUI` reads the port, so it is set first.
        BarnItemList.back()->SelfCarBarnPort = &port;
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
    // The first call of a frame goes on to wait; the others find the flag set and leave, so
    // several cars cause one new listing.
    if (std::exchange(newCarsWait, true)) co_return;
    co_await nextFrame();
    newCarsWait = false;
    // Stopped before the cells go, or the old routine would keep adding its own among the new
    // ones.
    listing.stop();
    ItemParent->destroyChildren();
    BarnItemList.clear();
    PopQue.reset();  // from now on, the new ones are looked for
    fill();
    UpdateUI();
}

void lookAtBarnCar(CarPtr car) {
    BarnList::CloseAc();
    // Only a king car has a row in `CarKingGld`, and that chooses the viewer.
    auto look = CarKingGld::find(car->Type, car->TrumpIndex) ? RoomVisit::view : RoomVisit::look;
    GameManager::EnterScene(look(car, AfterLook::barnList));
}

void refitBarnCar(CarPtr car) {
    Analytics::SendEventByDic("CarRefit_enter_click", {{"Position", "车库"}});
    BarnList::CloseAc();
    GameManager::EnterScene(RoomVisit::refit(car, AfterRefit::barnList));
}
