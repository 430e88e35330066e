#include "framework/game/first_scene.h"
#include "core/analytics.h"
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/scene_id.h"
#include "core/tutorial_steps.h"

namespace {
struct LessonSteps {
    int first, next;
    SceneId scene;
};
constexpr LessonSteps lessons[] = {
    {TutorialStep::firstPurchase, TutorialStep::firstRepair, SceneId::BuyScene},
    {TutorialStep::firstRepair, TutorialStep::firstSale, SceneId::Repair},
    {TutorialStep::secondPurchase, TutorialStep::secondRepair, SceneId::BuyScene},
    {TutorialStep::secondRepair, TutorialStep::secondSale, SceneId::Repair},
    {TutorialStep::thirdPurchase, TutorialStep::thirdRepair, SceneId::BuyScene},
    {TutorialStep::thirdRepair, TutorialStep::showroomKey, SceneId::Repair},
};
}

RoomVisit firstVisit() {
    int step = GameData::CurFtueStep;
    auto& cars = GameData::SaveData->AllCarDic;
    for (auto& lesson : lessons) {
        if (step < lesson.first || step >= lesson.next) continue;
        return lesson.scene == SceneId::Repair ? RoomVisit::repair(GameData::CurCar) : RoomVisit{lesson.scene};
    }
    // Before the last lessons: they end in the yard, which clears away a car that is not repaired.
    for (auto& [number, car] : cars)
        if (car->InRepair) return RoomVisit::repair(car);
    if (auto car = cars.find(GameData::FtueCar_86000); car && step == TutorialStep::refit) {
        Analytics::SendEventByDic("CarRefit_enter_click", {{"Position", "改装引导"}});
        return RoomVisit::refit(*car, AfterRefit::showroom);
    }
    // Also without the car that was to be tuned: the lesson there finds another one, or ends.
    if (step >= TutorialStep::showroom && step < TutorialStep::over) return {SceneId::CarsPort};
    return {SceneId::CarsSell};
}
