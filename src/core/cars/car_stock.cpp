/*
 * Makes cars, takes them into the player's stock and lets them go again. `keep` stamps a car and
 * hands it to `GameData::BuyCar`; from then on its number, written as text, is its key in
 * `AllCarDic`, and type and number name its icon file. `Sell` goes through `remove`, and both
 * `remove` and `removeUnrepaired` go through `forget`, so the map, the icon and the current car
 * are cleared together. A new look deletes the icon, which puts the car back among those that
 * `wantingIcon` lists.
 */
#include "core/cars/car_stock.h"
#include "core/cars/king_cars.h"
#include "core/events.h"
#include "core/garage/barn.h"
#include "core/market/market.h"
#include "core/tasks/tasks.h"
#include "engine/data/files.h"
#include "engine/data/text.h"

namespace {
// Leaves the saving to the caller, so that many cars can go with one save. The current car is
// compared by number, so another copy of the same car is let go as well.
void forget(const CarPtr& car) {
    GameData::SaveData->AllCarDic.erase(std::to_string(car->BuyCarNum));
    CarStock::deleteIcon(*car);
    if (GameData::CurCar && GameData::CurCar->BuyCarNum == car->BuyCarNum) GameData::CurCar = nullptr;
}
}

CarPtr CarStock::Make(const std::string& type, bool needsRepairs) {
    auto car = std::make_shared<CarData>();
    car->Type = type;
    car->Init(needsRepairs);
    return car;
}

CarPtr CarStock::makeReward(const std::string& type, int kingIndex, bool used) {
    CarPtr car = Make(type);
    int wear = used ? -1 : 0;
    car->CarStar = Market::GetRandomCarStar(5, wear, wear);
    car->GetChanel = reward;
    // Must follow `Make`, whose `Init` has already set a colour, be it drawn or taken from
    // `StaticColor`.
    car->ColorIndex = 1;
    car->TrumpIndex = kingIndex;
    return car;
}

CarPtr CarStock::makeKing(const CarKingGld& king) {
    CarPtr car = makeReward(king.CarId, king.TypeId);
    car->BuyPrice = GameData::CarReallyPrice(king.CarId);
    return car;
}

CarPtr CarStock::asItCame(const CarData& car) {
    auto copy = std::make_shared<CarData>(car);
    for (OpePtr& repair : copy->AllOpeList) {
        // Copying the car copied only the pointers to its repairs. Without a copy of each,
        // reopening them would also undo the work on the customer's car.
        repair = std::make_shared<OpeData>(*repair);
        repair->IsFinished = false;
    }
    copy->CurPartDic = car.DefaultPartDic;
    copy->BodyHeight = car.DefaultBodyHeight;
    copy->WheelWide = car.DefaultWheelWide;
    copy->WheelEulr = car.DefaultWheelEulr;
    return copy;
}

// The stamp and the king car's marks are set before `BuyCar`, so that they are saved along with
// the car.
void CarStock::keep(const CarPtr& car) {
    bool isKing = car->isKingCar();
    Market::setAllCarSales(Market::AllCarSales() + 1);
    car->BuyTimeStamp = std::to_string(Market::DateTimeToTimeStamp(GameData::NowTime()));
    if (isKing) {
        car->IsRefit = true;
        KingCars::SetCarKingState(car->Type, car->TrumpIndex, 1);
    }
    GameData::BuyCar(car);
    if (isKing) Tasks::UpdateAchievementAc(GameAchievementType::GetCarKing);  // only now is it among the owned ones
    CarKingGld::RefreshProgressAc(car->Type);
    Barn::BarnRedPoint();
}

CarPtr CarStock::find(const std::string& number) { return GameData::SaveData->AllCarDic.valueOr(number); }

bool CarStock::owns(const CarData& car) { return find(std::to_string(car.BuyCarNum)) != nullptr; }

// Takes the pointer by value: it keeps the car alive after the map has dropped its own, and `Sell`
// still reads the type afterwards.
bool CarStock::remove(CarPtr car) {
    if (!car || !owns(*car)) return false;
    forget(car);
    GameData::SaveCarRecord();
    Barn::BarnRedPoint();
    return true;
}

bool CarStock::Sell(CarPtr car) {
    if (!remove(car)) return false;
    countSale(*car);
    return true;
}

void CarStock::removeUnrepaired() {
    // Gathered first, since erasing from the map inside the loop over it would upset the loop.
    std::vector<CarPtr> unrepaired;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (!car->IsClear()) unrepaired.push_back(car);
    if (unrepaired.empty()) return;
    for (const CarPtr& car : unrepaired) forget(car);
    GameData::SaveCarRecord();
}

void CarStock::countSale(const CarData& car) {
    GameData::AddSellCarNum(car.Type);
    Tasks::UpdateAchievementAc(GameAchievementType::SellCarCount);
    Tasks::UpdateDailyTaskAc(GameTaskType::SellCarCount);
}

std::string CarStock::iconFile(const CarData& car) { return formatText("ico_{0}_{1}.png", car.Type, car.BuyCarNum); }

void CarStock::deleteIcon(const CarData& car) {
    savedFiles().remove(iconFile(car));
    ZubEvents::DeleteDataAc(iconFile(car));
}

void CarStock::noteNewLook(const CarData& car) {
    if (owns(car) && !car.isKingCar()) deleteIcon(car);
}

std::string CarStock::iconMark() { return formatText("style {0}", iconStyle); }

bool CarStock::wantsIcon(const CarData& car) {
    if (!owns(car) || car.isKingCar()) return false;
    // Once all icons are of the present style, it is enough that the file exists. Until then each
    // file is read, and one that does not end in "style 1" is wanted anew.
    if (iconsTakenIn == iconStyle) return !savedFiles().has(iconFile(car));
    std::string icon;
    return !savedFiles().read(iconFile(car), icon) || !icon.ends_with(iconMark());
}

std::vector<CarPtr> CarStock::wantingIcon() {
    std::vector<CarPtr> cars;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (wantsIcon(*car)) cars.push_back(car);
    std::ranges::stable_partition(cars, [](const CarPtr& car) { return !savedFiles().has(iconFile(*car)); });
    return cars;
}
