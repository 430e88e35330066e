#include "framework/game/first_scene.h"
#include "core/analytics.h"
#include "core/cars/car_save_data.h"
#include "core/cars/repair.h"
#include "engine/core/template.h"

namespace {
constexpr int stepOfShowroomLesson = 88000, stepOfRefitLesson = 90000, tutorialOver = 100000;

struct LessonSteps {
    int first, last;
    SceneId scene;
};
constexpr LessonSteps lessons[] = {
    {10000, 19999, SceneId::BuyScene}, {20000, 29999, SceneId::Repair},   {50000, 59999, SceneId::BuyScene},
    {60000, 69999, SceneId::Repair},   {86000, 86999, SceneId::BuyScene}, {87000, 87999, SceneId::Repair},
    {89000, 89999, SceneId::CarsPort},
};

SceneId workshop(CarPtr car, Repair::Mode mode) {
    GameData::CurCar = car;
    Repair::CurSceneType = mode;
    return SceneId::Repair;
}
}

SceneId prepareFirstScene() {
    int step = GameData::CurFtueStep;
    auto& cars = GameData::SaveData->AllCarDic;
    for (auto& lesson : lessons) {
        if (step < lesson.first || step > lesson.last) continue;
        return lesson.scene == SceneId::Repair ? workshop(GameData::CurCar, Repair::repair) : lesson.scene;
    }
    if (auto car = cars.find(GameData::FtueCar_86000); car && step == stepOfRefitLesson) {
        Analytics::SendEventByDic("CarRefit_enter_click", {{"Position", "改装引导"}});
        return workshop(*car, Repair::refit);
    }
    for (auto& [number, car] : cars)
        if (car->InRepair) return workshop(car, Repair::repair);
    return SceneId::CarsSell;
}

void passOverLessonWithoutRooms() {
    int step = GameData::CurFtueStep;
    if (step < stepOfShowroomLesson || step > stepOfRefitLesson) return;
    if (!templateExists(scenePath(SceneId::CarsPort)) || !templateExists("_Popup/GameRefitUiControl"))
        GameData::CurFtueStep = tutorialOver;
}
