/*
 * Takes a car through its sale in one port: `startSale` moves it from the garage into the port and
 * sets the end time, `finishIfDue` turns the port to `sold` once that time has passed, and
 * `handOver` empties it for the next car. State and end time are stored, so a sale is judged by
 * the clock and not by the time spent playing.
 */
#include "core/selling/sell_port.h"
#include "core/cars/car_stock.h"
#include "core/clock_ahead.h"
#include "core/garage/barn.h"
#include "core/selling/sell_yard.h"
#include "core/tutorial_steps.h"
#include "engine/data/text.h"
#include <algorithm>

namespace {
// The tutorial's first sale must not end by itself: it teaches the speed-up.
constexpr int firstSaleYears = 10;
constexpr int secondSaleSteps[] = {TutorialStep::secondSale, TutorialStep::secondMessage};
constexpr int64_t secondSaleLength = 2 * minutes;
constexpr int64_t justStartedSeconds = 5;

int64_t saleLength(const CarData& car) {
    const CarConfiguration* model = GameData::AllCarConfigurationDic.find(car.Type);
    // An unknown model sells in 0 seconds, so its port does not stay blocked.
    return model ? model->SellTimer * minutes : 0;
}
}

CarSellPort::CarSellPort(int index, const CarSpaceGld& row)
    : ParkingSlot(index, row, "CarSellPortKey_{0}"),
      Timer(formatText("CarSellTimer_{0}", index), [] { return GameData::yesterday(); }) {
    // State and car lie in two files. Where only the car got written, its sale goes on.
    if (Car() && State <= open) State = selling;
}

CarPtr CarSellPort::Car() const { return GameData::SaveData->AllSellCarDic.valueOr(std::to_string(Index)); }

int64_t CarSellPort::secondsLeft() const { return std::max<int64_t>(Timer.get() - GameData::NowTime(), 0); }

bool CarSellPort::startSale(CarPtr car) {
    if (State != open || Car() || !car || !CarStock::owns(*car)) return false;
    State = selling;
    DateTime now = GameData::NowTime();
    Timer =
        GameData::CurFtueStep == TutorialStep::firstSpeedUp ? now.plusYears(firstSaleYears) : now + saleLength(*car);
    // Taken out of the garage before `SetSellCarDate`, which saves the car record: that one save
    // then holds the car in a single place.
    GameData::SaveData->AllCarDic.erase(std::to_string(car->BuyCarNum));
    SellYard::SetSellCarDate(std::to_string(Index), car);
    CarStock::countSale(*car);
    SellYard::UpdateSellCarPortAc(Index);
    SellYard::SendEventForSellCar(Index, 0);
    Barn::BarnRedPoint();
    return true;
}

bool CarSellPort::isJustStarted() const {
    auto car = Car();
    // With a `SellTimer` of 10 the sale lasts 600 seconds, and this holds while more than 595 are
    // left.
    return car && State == selling && secondsLeft() > saleLength(*car) - justStartedSeconds;
}

void CarSellPort::restartOnArrival(const CarPtr& car, DateTime timerAtStart) {
    int step = GameData::CurFtueStep;
    // Up to the speed-up lesson the timer must keep its ten years. A changed car or end time means
    // that this arrival belongs to an earlier state of the port.
    if (step <= TutorialStep::firstSpeedUp || State != selling || !car || Car() != car || Timer.get() != timerAtStart)
        return;
    Timer = GameData::NowTime() + (std::ranges::count(secondSaleSteps, step) ? secondSaleLength : saleLength(*car));
}

bool CarSellPort::finishIfDue() {
    if (State != selling) return false;
    // The limit waits for the end of the tutorial, because it would cut short the long first sale.
    if (auto car = Car(); car && GameData::FtueFinished()) limitWait(Timer, saleLength(*car));
    // The end must lie in the past: in the very second when `secondsLeft` reaches 0, the car is
    // still selling.
    if (Timer.get() >= GameData::NowTime()) return false;
    State = sold;
    return true;
}

CarPtr CarSellPort::handOver() {
    if (State == locked) return nullptr;
    auto car = Car();
    if (car) {
        // The car goes before the port opens. An open port that still held a car would be put back
        // to `selling` by the constructor at the next start.
        SellYard::SetSellCarDate(std::to_string(Index), nullptr);
        CarStock::deleteIcon(*car);
    }
    State = open;
    return car;
}
