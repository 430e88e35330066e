// The repairs of the tutorial: which car they take, and what the guide says.
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/tutorial_steps.h"
#include "framework/guide/speech_popup.h"
#include "repair/room.h"

namespace {
CarPtr firstOwned(const std::string& type) {
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->Type == type) return car;
    return nullptr;
}

/// A lesson whose car is gone would never end, and would take the place of every later repair.
void takeCarOrPassOver(CarPtr car, int nextStep) {
    GameData::CurCar = car;
    if (!car) GameData::CurFtueStep = nextStep;
}
}

void GameRepairRoomManager::chooseLessonCar() {
    switch (GameData::CurFtueStep) {
    case TutorialStep::firstRepair:
        takeCarOrPassOver(firstOwned(SpecialCar::first), TutorialStep::firstSale);
        return Analytics::SendEvent("F_Repair_01_enter");
    case TutorialStep::firstMessage: return Analytics::SendEvent("F_Message_01_Repair_start");
    case TutorialStep::secondRepair:
        takeCarOrPassOver(firstOwned(SpecialCar::second), TutorialStep::secondSale);
        return Analytics::SendEvent("F_Repair_02_enter");
    case TutorialStep::secondMessage: return Analytics::SendEvent("F_Message_02_Repair_start");
    case TutorialStep::thirdRepair:
        takeCarOrPassOver(CarStock::find(GameData::FtueCar_86000), TutorialStep::showroomKey);
        return Analytics::SendEvent("RG_FitRepair_start");
    }
}

Routine GameRepairRoomManager::speakBeforeRepair(CarPtr car) {
    // Who comes back to a repair that has begun has heard what comes first.
    if (std::ranges::any_of(car->AllOpeList, &OpeData::IsFinished)) co_return;
    int step = GameData::CurFtueStep;
    if (step == TutorialStep::firstRepair) co_await speak("Ftue_整备开始_第一次", "txt_ftue_dialog_20050");
    if (step == TutorialStep::secondRepair) co_await speak("Ftue_整备开始_第二次", "txt_ftue_dialog_40070");
}

Routine GameRepairRoomManager::speakAfterRepair() {
    if (GameData::CurFtueStep == TutorialStep::firstRepair) co_await speak("Ftue_整备完成", "txt_ftue_dialog_20060");
}

Routine GameRepairRoomManager::speak(std::string place, std::string text) {
    Analytics::SendEvent("pelquin_game_guide",
                         {{"guideid", std::to_string(GameData::CurFtueStep)}, {"guidedesc", place}});
    constexpr float belowCar = 280;
    auto speech = GameDialogPopup::say({text}, place);
    speech->BottomRoot->position.y -= belowCar;
    co_await gone(speech);
}
