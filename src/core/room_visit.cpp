/*
 * Builds visits that pair a scene with a function noting what the room will read. Building one
 * changes nothing: the shared fields are written only when `prepare` runs, so a visit that is
 * dropped leaves the current car, level and modes as they were. The captured copies keep the car
 * alive until then.
 */
#include "core/room_visit.h"
#include "core/cars/repair.h"
#include "core/garage/barn.h"
#include "core/market/market.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "core/zub_keys.h"

namespace {
void noteWork(const CarPtr& car, Repair::Mode mode) {
    GameData::CurCar = car;
    Repair::CurSceneType = mode;
}

void noteLook(const CarPtr& car, AfterLook next) {
    GameData::CurCar = car;
    GameData::GotoRepairPos = int(next);
}

void noteLevel(const std::string& carType, bool withoutDeposit, int colour) {
    Market::CurLevel = carType;
    Market::withoutDeposit = withoutDeposit;
    // Written on every visit to the market, so the colour of an earlier order does not linger.
    CarData::StaticColor = colour;
}
}

RoomVisit RoomVisit::repair(CarPtr car) {
    return {SceneId::Repair, [=] { noteWork(car, Repair::repair); }};
}

RoomVisit RoomVisit::refit(CarPtr car, AfterRefit next) {
    return {SceneId::Repair, [=] {
                noteWork(car, Repair::refit);
                Barn::RefitState = int(next);
            }};
}

RoomVisit RoomVisit::look(CarPtr car, AfterLook next) {
    return {SceneId::Repair, [=] {
                noteWork(car, Repair::show);
                noteLook(car, next);
            }};
}

RoomVisit RoomVisit::view(CarPtr car, AfterLook next) {
    return {SceneId::CarsShow, [=] { noteLook(car, next); }};
}

RoomVisit RoomVisit::market(const std::string& carType, Deposit deposit) {
    return {SceneId::BuyScene, [=] { noteLevel(carType, deposit == Deposit::none, 0); }};
}

RoomVisit RoomVisit::marketForOrder(const std::string& carType, int colour) {
    // The deposit counts as paid here.
    return {SceneId::BuyScene, [=] { noteLevel(carType, false, colour); }};
}

// `level` is captured as a bare pointer, so its row must still exist when `prepare` runs. Unlike
// `orderedRace`, this leaves `RaceRewards` untouched.
RoomVisit RoomVisit::race(CarPtr car, const RaceLevel* level) {
    return {SceneId::CarRace, [=] {
                GameData::RaceCarType = level ? ZubKeys::Race_Challenge : ZubKeys::Race_Competition;
                Races::setLevel(level);
                Races::setCar(car);
            }};
}

RoomVisit RoomVisit::orderedRace(CarPtr car) {
    return {SceneId::CarRace, [=] { Races::orderPlainRace(car); }};
}
