// Refit mode: the car is set down on its stand, and the refit screen takes over.
#include "config/localization.h"
#include "core/analytics.h"
#include "framework/game/game_manager.h"
#include "framework/game/lesson.h"
#include "framework/popups/dialog_manager.h"
#include "repair/refit_screen.h"
#include "repair/room.h"

namespace {
// Heights of the car's root, with the stand at 0: the car is built at -10.5 and later falls from
// 0.5.
constexpr float belowStand = -10.5f, dropHeight = 0.5f;  // metres

// A car with a row in the king table reports that row's CarName; without one, the text of its
// configuration's name key is used.
std::string reportedName(const CarData& car) {
    const CarKingGld* king = CarKingGld::find(car.Type, car.TrumpIndex);
    return king ? king->CarName : GameLocalization::Get(car.configuration().NameKey());
}
}

Routine GameRepairRoomManager::ProcessStartRefit(CarPtr car) {
    Analytics::SendEvent("pelquin_game_refit", {{"carid", car->Type}, {"gameresult", "0"}});
    CarHandler_Refit = buildCar(car, CarRoot_Refit);
    CarHandler_Refit->InitEngine();
    CarHandler_Refit->prepareParts();
    Ref<Node> model = &CarHandler_Refit->node();
    // Parked down here because building can take many frames, and a half-made car would otherwise
    // show on the stand.
    model->position = {0, belowStand, 0};
    co_await CarHandler_Refit->built();

    refitScreen = ZubDialogManager::CreateNewDialog("_Popup/GameRefitUiControl", false, false)->find<RefitScreen>();
    // Cleared only now that the car and its screen exist, and before the wait for the end of
    // loading.
    GameManager::WaitSceneInit = false;
    co_await GameManager::loadingOver();
    {
        // Held to the end of this block, through the 0.4 s fall and the 0.3 s rest, so the refit
        // keys come up after touches are free again.
        InputLock noTouches;  // not earlier: at a launch, the loading screen has the start key
        model->position.y = dropHeight;
        co_await moveYTo(model, 0, 0.4f, Ease::backOut);
        co_await seconds(0.3);
    }
    refitScreen->ShowRefitUis();
    if (auto lesson = node().find<Lesson>()) lesson->StartFtue();
    Analytics::SendEventByDic("modification_enter", {{"car_name", reportedName(*car)}});
}

// The screen is still null if the room goes while the car is being built.
void GameRepairRoomManager::onDestroy() {
    if (refitScreen) refitScreen->CleanUi();
}
