/*
 * Leads the player from the showroom to the refit screen. StartFtue first lets lookAtTheBooks
 * bring the stored step into line with the car on the stand, and then plays what the step asks
 * for: chooseCar puts a car up, leadToRefit goes on to the tuning. Both run in one visit if the
 * stand was empty, because the first stores the step that the second is waiting for. The number of
 * the lesson's car is stored, so that later look-ups find the same one.
 */
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/garage/barn.h"
#include "core/tutorial_steps.h"
#include "framework/sound/sound_manager.h"
#include "garage/showroom/car_picker.h"
#include "garage/showroom/showroom_scene.h"
#include "tutorial/guided_lesson.h"

namespace {
/// The first car of five stars goes on its stand, and from there to be tuned.
class ShowroomLesson : public GuidedLesson {
public:
    Routine StartFtue() override;

private:
    static CarPtr carOfLesson();
    static void lookAtTheBooks();
    Routine chooseCar();
    Routine popStars(Ref<Node> row);
    Routine leadToRefit();
    Routine sayAndSpot(std::string line, std::string place, Ref<Node> key, float handOffset, float radius,
                       std::string event);

    Ref<GameCarsPortManager> room;
};
COMPONENT(ShowroomLesson);

/// The one that was bought for it; failing that, any that can pose and be tuned.
CarPtr ShowroomLesson::carOfLesson() {
    // A null car does not fit either, so the result of the look-up below can be tested directly.
    auto fits = [](const CarPtr& car) { return car && Barn::offersRefit(*car); };
    if (CarPtr bought = CarStock::find(GameData::FtueCar_86000); fits(bought)) return bought;
    // Takes the first that fits in the dictionary's order, not the best one.
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (fits(car)) return car;
    return nullptr;
}

/// Makes the step agree with the stand, whatever has happened since it was stored. Without a car the tutorial ends:
/// else every launch would lead back here.
void ShowroomLesson::lookAtTheBooks() {
    CarPtr posing = GameCarsPortManager::stand().Car(), car = posing ? posing : carOfLesson();
    // A car on the stand needs only to offer a refit. One that must still be put there may not be
    // on show already, and the stand must be open.
    bool canGoOn = car && Barn::offersRefit(*car) &&
                   (posing || (!car->IsShow && GameCarsPortManager::stand().State == CarRefitPort::open));
    // With a suitable car on the stand the step becomes refitKey; with an empty open stand and a
    // suitable car in stock, showroom; otherwise the tutorial is over.
    GameData::CurFtueStep = !canGoOn ? TutorialStep::over : posing ? TutorialStep::refitKey : TutorialStep::showroom;
    if (canGoOn) GameData::FtueCar_86000 = std::to_string(car->BuyCarNum);
}

Routine ShowroomLesson::StartFtue() {
    room = node().find<GameCarsPortManager>();
    int step = GameData::CurFtueStep;
    // The local step keeps the old value, so the next line still judges the step with which the
    // player came in.
    if (step < TutorialStep::showroomKey) GameData::CurFtueStep = TutorialStep::over;
    if (step < TutorialStep::showroom || step >= TutorialStep::over) co_return;
    lookAtTheBooks();
    if (GameData::CurFtueStep == TutorialStep::over) co_return;

    Shield shield;
    co_await pause(room->tAnimTime);
    if (GameData::CurFtueStep == TutorialStep::showroom) co_await chooseCar();
    // The stored step is read anew, since chooseCar has just changed it if it ran.
    if (GameData::CurFtueStep == TutorialStep::refitKey) co_await leadToRefit();
}

Routine ShowroomLesson::chooseCar() {
    const std::string place = "FTUE_展厅_选择车辆";
    reportGuide(place);
    co_await sayAndSpot("txt_ftue_dialog_60040", place, room->SelectYesBtn, 100, 200, "RG_CarSellect");
    auto picker = ZubDialogManager::CreatePopup<GameRefitCarListPopup>("_Popup/GameRefitCarListPopup");
    Ref<GameRefitCarListItem> cell;
    {
        // Both locks end with this block. They have to be gone before the player is asked to tap
        // the cell.
        InputLock noTouches;
        auto cellOfCar = [picker, car = carOfLesson()] {
            return std::ranges::find(picker->AllItemList, car, [](auto& item) { return item->SelfCarType; });
        };
        // The entry may appear later than the popup. Without this wait the end of the list could
        // be dereferenced below.
        co_await until([=] { return cellOfCar() != picker->AllItemList.end(); });
        Shield noBackKey;
        cell = *cellOfCar();
        // Moves the entry to the front of its siblings, ahead of the other cars.
        cell->node().setIndex(0);
        co_await popStars(cell->StarImages);
    }
    co_await sayAndSpot("txt_ftue_dialog_60050", place, &cell->GetBtnImge->node(), 60, 120, "RG_CarSellect_Choose");
    // The cell may have gone while the hand waited. The car is then put up directly, so that the
    // step stored next still agrees with the stand.
    if (cell) cell->ClickBtn("SelectBtn");
    else room->CreateCar(carOfLesson());
    GameData::CurFtueStep = TutorialStep::refitKey;
    co_await pause(0.5f);
}

Routine ShowroomLesson::popStars(Ref<Node> row) {
    constexpr float beat = 0.1f;
    // All stars vanish first and then pop up in turn. Each takes two beats, so a row of five needs
    // 0.4 + 5 * 0.2 + 0.2 = 1.6 seconds.
    for (auto& star : row->children()) star->scale = vec3(0);
    co_await seconds(0.4);
    for (auto& star : row->children()) {
        playSound("_Sounds/effect_pop");
        co_await scaleTo(star, 1.3f, beat, Ease::quadOut);
        co_await scaleTo(star, 1, beat, Ease::quadIn);
    }
    co_await seconds(0.2);
}

Routine ShowroomLesson::leadToRefit() {
    const std::string place = "FTUE_展厅_前往改装";
    reportGuide(place);
    co_await sayAndSpot("txt_ftue_dialog_60060", place, room->RefitBtn, 100, 200, "RG_CarRefit_btn");
    // Stored before the key is worked, because the lesson of the refit screen runs only if it
    // finds this step.
    GameData::CurFtueStep = TutorialStep::refit;
    room->OnBtnClickEvent("RefitBtn");
}

Routine ShowroomLesson::sayAndSpot(std::string line, std::string place, Ref<Node> key, float handOffset, float radius,
                                   std::string event) {
    // The key must exist on entry, since it decides where the speech stands: low for a key inside
    // a popup, high for one in the room. It is tested again below, as it may go while the line is
    // read.
    auto speech = say({line}, place, key->findAbove<ZubPopupBase>() ? Stand::low : Stand::high);
    co_await hold(speech, 1);
    Analytics::SendEvent(event + "_show");
    if (key) co_await spot(speech, key, handOffset, radius);
    Analytics::SendEvent(event + "_ck");
    co_await letGo(speech);
}
}
