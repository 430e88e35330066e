/*
 * Fills the rental popup with one list cell and one map marker for each slot that Rent wants
 * shown, and ties each pair together through the cell's Init. Cells report their changes through
 * RefreshRentPopupAc, upon which the counts above the list are summed again. Once the popup is
 * fully shown, the list slides up by itself if no car is out, and then a lesson may start.
 */
#include "garage/rent/rent_popup.h"
#include "core/cars/car_data.h"
#include "framework/game/lesson.h"
#include <algorithm>

COMPONENT(GameCarRentOutPopup);

void GameCarRentOutPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    RentUiRoot->h = loweredHeight;
    for (RentSlotData* slot : Rent::slotsToShow()) {
        auto cell = create<GameCarRentOutItem>("_Popup/GameCarRentOutItem", RentItemParent);
        cell->Init(*slot, create<GameCarRentMapItem>("_Popup/GameCarRentMapItem", MapUiRoot));
        AllCarRentItem.push_back(cell);
    }
    // Summed by hand once, because the cells fired their refresh during Init, before this popup
    // was listening.
    updateSummary();
    ZubEvents::RefreshRentPopupAc.add(this, &GameCarRentOutPopup::updateSummary);
    ZubEvents::CloseRentPopupAc.add(this, &GameCarRentOutPopup::ClosePopup);
}

// A car that does not earn at the moment counts as taken but adds no income: of three slots with
// cars at 30 and 20, the second idle, it shows 2/3 and 30.
void GameCarRentOutPopup::updateSummary() {
    int taken = 0, perMinute = 0;
    for (auto& cell : AllCarRentItem) {
        taken += cell->SelfCar != nullptr;
        if (cell->SelfCar && Rent::earns(*cell->SelfCar)) perMinute += cell->SelfCar->GetRentPrice();
    }
    TextCarNum->text = formatText("{0}/{1}", taken, AllCarRentItem.size());
    TextBenifit->text = std::to_string(perMinute);
}

void GameCarRentOutPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    welcome();
}

Routine GameCarRentOutPopup::welcome() {
    if (std::ranges::none_of(AllCarRentItem, [](auto& cell) { return cell->SelfCar != nullptr; })) {
        co_await seconds(0.5);
        co_await slideList(true);
    }
    // Comes after the slide, so the lesson finds the list at rest; handleBackEvent is read only
    // now, as it may have changed during the wait.
    if (auto lesson = node().find<Lesson>(); lesson && handleBackEvent) lesson->StartFtue();
}

void GameCarRentOutPopup::ClickChildBtn(std::string pName) {
    if (pName == "BtnUp" || pName == "BtnDown") slideList(pName == "BtnUp");
}

/// The list grows rather than moves, so that it can be scrolled to its end at either height.
Tween GameCarRentOutPopup::slideList(bool up) {
    constexpr float slideTime = 0.3f;
    float height = up ? ui::screen().size.y - ui::screen().safe.top - raisedTop : loweredHeight;
    // The new slide starts from the present height, so a key pressed halfway turns the list round
    // without a jump.
    cancelTweens(&RentUiRoot->node());
    return tween(RentUiRoot, RentUiRoot->h.units, height, slideTime, Ease::quadOut,
                 [this](float now) { RentUiRoot->h = now; })
        .then([this, up] {
            RentListMoveBtns[0]->show(!up);
            RentListMoveBtns[1]->show(up);
        });
}
