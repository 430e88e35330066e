/*
 * Lets cars on show earn Gold in steps. The caller feeds seconds to `Showroom::earn`, each stand
 * adds them up in memory, and a finished step stores its pay and moves the stand's hour on until
 * `isFull` stops it. `collect` empties the stands and restarts the hour. Stand and car each record
 * that the car is shown; `putOn` and `takeOff` change both, and `matchCars` rebuilds the cars'
 * marks from the stands.
 */
#include "core/garage/showroom.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/selling/sell_yard.h"
#include "core/store/player_prefs.h"
#include "engine/data/text.h"
#include <set>

namespace {
// `stepMinutes` is `Showroom::stepSeconds` in minutes, 5 / 60, so the two have to change together.
constexpr float stepMinutes = 1.f / 12, boost = 1.3f;
constexpr float fullMinutes = 59.99f;  // in single precision the 720 steps of an hour add up to a little less than 60

void setShown(CarData& car, bool shown) {
    car.IsShow = shown;
    GameData::SaveCarRecord();
    Analytics::SendEventByDic(shown ? "carsport_show_car" : "carsport_hide_car",
                              {{"car_name", car.Type}, {"Level_id", std::to_string(SellYard::CurLevel.get())}});
}
}

CarRefitPort::CarRefitPort(int index, const CarSpaceGld& row)
    : ParkingSlot(index, row, "CarRefitPortKey_{0}"), CarKey(formatText("CarRefitPortCarKey_{0}", index)),
      EarningsPrice(formatText("EarningsPrice_Key_{0}", index)), EarningTimer(formatText("EarningTimerKey_{0}", index)),
      AllEarningTimer(formatText("AllEarningTimerKey_{0}", index)), secondsIntoStep(EarningTimer) {}

CarPtr CarRefitPort::Car() const { return State == showing ? CarStock::find(CarKey) : nullptr; }

bool CarRefitPort::putOn(CarData& car) {
    if (State != open) return false;
    State = showing;
    EarningTimer = secondsIntoStep = 0;
    AllEarningTimer = 0;
    CarKey = std::to_string(car.BuyCarNum);
    setShown(car, true);
    return true;
}

void CarRefitPort::takeOff() {
    if (State != showing) return;
    // The car's mark goes first: once the state is open, `Car` returns null and the car would stay
    // marked.
    if (auto car = Car()) setShown(*car, false);
    State = open;
}

void CarRefitPort::freeIfCarIsGone() {
    if (State > open && !Car()) State = open;
}

void CarRefitPort::boostCar() {
    if (!Car()) return;
    Car()->IsEarnRV = true;
    GameData::SaveCarRecord();
}

bool CarRefitPort::isFull() const { return AllEarningTimer >= fullMinutes; }

bool CarRefitPort::earn(float seconds) {
    // Time is added only after the first two tests, so a full or empty stand does not count
    // towards a step.
    if (State != showing || isFull() || (secondsIntoStep += seconds) < Showroom::stepSeconds) return false;
    secondsIntoStep = 0;
    storeTimer();
    AllEarningTimer += stepMinutes;
    CarPtr car = Car();
    // At 60 Gold a minute a step pays 60 / 60 * 5 = 5, or 6.5 with the boost.
    if (car) EarningsPrice += Showroom::stepOf(*car) * Showroom::boostOf(*car);
    return car != nullptr;
}

void CarRefitPort::storeTimer() {
    // Skips the write when the stored value is already equal.
    if (EarningTimer != secondsIntoStep) EarningTimer = secondsIntoStep;
}

int Showroom::rateOf(const CarData& car) {
    return car.isKingCar() ? car.configuration().KingEarnings : car.configuration().Earnings;
}

float Showroom::stepOf(const CarData& car) { return float(rateOf(car)) / 60 * stepSeconds; }

float Showroom::boostOf(const CarData& car) { return car.IsEarnRV ? boost : 1; }

bool Showroom::earn(float seconds) {
    ZubPlayerPrefs::OneWrite together;
    bool earned = false;
    for (CarRefitPort& stand : AllCarRefitPortDic()) {
        if (!stand.earn(seconds)) continue;
        earned = true;
        if (stand.Index == SelectIndex) PlayEarningAnimAc();
    }
    return earned;
}

void Showroom::storeTimers() {
    ZubPlayerPrefs::OneWrite together;
    for (CarRefitPort& stand : AllCarRefitPortDic()) stand.storeTimer();
}

/// A car that is wrongly marked could never be chosen again.
void Showroom::matchCars() {
    std::set<CarPtr> shown;
    for (CarRefitPort& stand : AllCarRefitPortDic()) {
        stand.freeIfCarIsGone();
        // When two stands name the same car, the first in table order keeps it and the later one
        // is opened.
        if (CarPtr car = stand.Car(); car && !shown.insert(car).second) stand.State = CarRefitPort::open;
    }
    bool anyWasWrong = false;
    for (auto& [number, car] : GameData::SaveData->AllCarDic) {
        bool shows = shown.contains(car);
        anyWasWrong |= std::exchange(car->IsShow, shows) != shows;
    }
    if (anyWasWrong) GameData::SaveCarRecord();
}

double Showroom::Earnings() {
    double sum = 0;
    for (CarRefitPort& stand : AllCarRefitPortDic()) sum += stand.EarningsPrice;
    return sum;
}

double Showroom::takeEarnings() {
    double sum = Earnings();
    // Leaves `AllEarningTimer` alone, so a full stand stays full unless the call came through
    // `collect`.
    for (CarRefitPort& stand : AllCarRefitPortDic()) stand.EarningsPrice = 0;
    UpdateRefitEaringStateAc();
    return sum;
}

double Showroom::collect() {
    // Leaving early also keeps the hours as they are and raises no event.
    if (Earnings() <= 0) return 0;
    ZubPlayerPrefs::OneWrite together;
    for (CarRefitPort& stand : AllCarRefitPortDic()) stand.AllEarningTimer = 0;
    return takeEarnings();
}
