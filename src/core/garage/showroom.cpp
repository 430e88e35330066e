#include "core/garage/showroom.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/selling/sell_yard.h"
#include "engine/data/text.h"

namespace {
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
      AllEarningTimer(formatText("AllEarningTimerKey_{0}", index)) {}

CarPtr CarRefitPort::Car() const { return State == showing ? CarStock::find(CarKey) : nullptr; }

bool CarRefitPort::putOn(CarData& car) {
    if (State != open) return false;
    State = showing;
    EarningTimer = 0;
    AllEarningTimer = 0;
    CarKey = std::to_string(car.BuyCarNum);
    setShown(car, true);
    return true;
}

void CarRefitPort::takeOff() {
    if (State != showing) return;
    if (auto car = Car()) setShown(*car, false);
    State = open;
}

void CarRefitPort::freeIfCarIsGone() {
    if (State == showing && !Car()) State = open;
}

float Showroom::Earnings() {
    float sum = 0;
    for (CarRefitPort& stand : AllCarRefitPortDic()) sum += stand.EarningsPrice;
    return sum;
}

float Showroom::takeEarnings() {
    float sum = Earnings();
    for (CarRefitPort& stand : AllCarRefitPortDic()) stand.EarningsPrice = 0;
    return sum;
}
