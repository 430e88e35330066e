#pragma once
#include "car/car_handler.h"
#include "core/game_data.h"
#include "engine/test/driver.h"

/// A record with the factory's parts and these repairs still to do, all at one position. Needs `GameData::InitGame`.
inline CarPtr carNeeding(const std::string& type, const std::vector<OpeType>& repairs = {}, int position = 0) {
    auto car = std::make_shared<CarData>();
    car->Type = type;
    car->Init(false);
    car->ColorIndex = 1;  // and with it the plates
    car->AllOpeList.clear();
    for (OpeType repair : repairs) {
        car->AllOpeList.push_back(OpeData::Make(repair));
        car->AllOpeList.back()->PosList = {position};
    }
    return car;
}

/// The finished 3D car of a record, at the world's origin and with the cheapest paint.
inline Ref<GameCarHandler> builtCar(TestGame& game, const CarPtr& record, CarForm form = CarForm::fine) {
    auto car = GameCarHandler::Create(nullptr, form);
    car->InitCar(record, true, 64);
    game.playUntil([&] { return car->Inited(); }, 1);
    return car;
}
