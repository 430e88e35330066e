// The repairs of the tutorial: which car they take, and what the guide says.
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/tutorial_steps.h"
#include "framework/guide/speech_popup.h"
#include "repair/room.h"

namespace {
CarPtr firstOwned(const std::string& type) {
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->Type == type) return car;
    return nullptr;
}
}

void GameRepairRoomManager::chooseLessonCar() {
    switch (GameData::CurFtueStep) {
    case TutorialStep::firstRepair:
        GameData::CurCar = firstOwned("1001000");
        return Analytics::SendEvent("F_Repair_01_enter");
    case TutorialStep::firstMessage: return Analytics::SendEvent("F_Message_01_Repair_start");
    case TutorialStep::secondRepair:
        GameData::CurCar = firstOwned("1003000");
        return Analytics::SendEvent("F_Repair_02_enter");
    case TutorialStep::secondMessage: return Analytics::SendEvent("F_Message_02_Repair_start");
    case TutorialStep::thirdRepair:
        GameData::CurCar = CarStock::find(GameData::FtueCar_86000);
        return Analytics::SendEvent("RG_FitRepair_start");
    }
}

Routine GameRepairRoomManager::speakBeforeRepair() {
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
    co_await gone(GameDialogPopup::say({text}, place));
}
