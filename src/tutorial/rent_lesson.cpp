/*
 * Walks the player through renting out a car. It begins only at the free purchase step, with an
 * empty first slot and a first spare car that is clear. At each key it waits for the tap and then
 * triggers the action itself, ending by closing the rent popup.
 */
#include "core/cars/car_data.h"
#include "core/game_data.h"
#include "core/tutorial_steps.h"
#include "garage/rent/car_choice.h"
#include "garage/rent/rent_popup.h"
#include "tutorial/guided_lesson.h"

namespace {
/// Rents out a first car. It stores no step, so it is given for as long as the list begins with a free slot.
class RentLesson : public GuidedLesson {
public:
    Routine StartFtue() override;
};
COMPONENT(RentLesson);

Routine RentLesson::StartFtue() {
    constexpr float breath = 0.3f, handOffset = 60, keyRadius = 150, backRadius = 115;
    constexpr const char* place = "ftue_80000";
    auto rental = node().find<GameCarRentOutPopup>();
    std::vector<CarPtr> cars = Rent::spareCars();
    if (GameData::CurFtueStep != TutorialStep::freePurchase || rental->AllCarRentItem.empty()) co_return;
    auto cell = rental->AllCarRentItem.front();
    // The order of the tests matters: front may be called only after the list is known to hold a
    // car.
    if (!cell->EmptyUi->shown() || cars.empty() || !cars.front()->IsClear()) co_return;

    Shield shield;
    co_await pause(breath);
    co_await gone(say({"ui_rent_lesson_begin"}, place));
    co_await handOn(cell->BtnEmpty, handOffset, keyRadius);
    cell->ClickChildBtn("BtnEmpty");
    auto choice = GameCarRentSelectPopup::Instance;
    co_await pause(2 * breath);
    // Tested before the hand and again after it, since the popup may go during the wait. Without
    // it the lesson still reaches its closing words.
    if (choice) co_await handOn(choice->OkBtn, handOffset, keyRadius);
    if (choice) choice->ClickChildBtn("BtnOk");
    co_await pause(breath);
    co_await gone(say({"ui_rent_lesson_end"}, place));
    co_await handOn(rental->BackBtn, 0, backRadius);
    rental->ClosePopup();
}
}
