#include "core/messages/order_cars.h"
#include "core/cars/car_stock.h"
#include "core/draws.h"
#include "core/market/market.h"
#include "core/messages/messages.h"

namespace {
using enum OpeType;
constexpr int noStar = -1, drawnStar = 0;
constexpr int photoSets = 9;
constexpr int anyKind = -1, fuelKind = 0;
constexpr int discountLevelOffset = -2;

/// The car of a group.
struct Recipe {
    std::string model;               ///< empty: drawn among the unlocked ones
    int kind = anyKind;              ///< of a drawn model
    bool noSuperCar = false;         ///< of a drawn model
    bool modelOnly = false;          ///< the order names it, but carries no car
    int colour = 0;                  ///< 0: drawn
    int star = noStar;               ///< `noStar`, `drawnStar` or 1 to 5
    bool drawnRepairs = false;       ///< as a market car has them
    std::vector<OpeType> repairs;    ///< these,
    std::vector<std::string> lists;  ///< or one of these sets of the sheet
    int king = -1;
    void (*finish)(MessageItem&) = nullptr;
};

void fitDecal(MessageItem& order) {
    if (auto* decal = GameData::PartDataAllDic.find("40014")) order.SelfCar->CurPartDic["4"] = *decal;
}

void overpriceAndAddTwin(MessageItem& order) {
    order.SelfCar->BuyPrice = order.SelfCar->GetPrice = 540000;
    order.SelfCar->StaticSellPrice = 520000;
    order.TempCars.push_back(CarStock::Make(order.CarType));
    order.TempCars.back()->ColorIndex = 1;
}

void addCarsToChooseFrom(MessageItem& order) {
    for (const char* model : {"1028000", "1021000", "1011000"}) order.TempCars.push_back(CarStock::Make(model));
}

/// The groups of one kind of order. The entry "" stands for all that are not named.
using Recipes = OrderedMap<std::string, Recipe>;

const Recipes repairCars{
    {"", {.drawnRepairs = true}},
    {"R_Fix_wash", {.repairs = {Bubble, Water}}},
    {"R_Fix_crash", {.lists = {"10004", "10006", "10009", "10011", "10013", "10023", "10027", "10032"}}},
    {"R_Car_Lumbra3",
     {.kind = fuelKind,
      .star = drawnStar,
      .repairs = {Rust, Scratch, AddOil, ChangeOilChip, AddElectricity, Ignition}}},
    {"R_Winter_Games",
     {.model = "1034000", .colour = 1, .star = drawnStar, .repairs = {Bubble, Water, SheetMetal, Rust, Scratch}}},
    {"S_Dunmarsh_end",
     {.model = "1011000",
      .colour = 1,
      .star = drawnStar,
      .repairs = {Bubble, Water, AddOil, ChangeOilChip, AddElectricity}}},
    {"S_Fat", {.model = "1025000", .colour = 3, .lists = {"10008"}}},
    {"S_Civic_Wash", {.model = "1011000", .star = drawnStar, .repairs = {Bubble, Water, SheetMetal}}},
    {"S_Dunmarsh_god",
     {.model = "1004000",
      .colour = 1,
      .star = drawnStar,
      .repairs = {AddOil, ChangeOilChip, ChangeAirChip, AddElectricity},
      .finish = fitDecal}},
    {"S_86", {.model = "1002000", .colour = 1, .lists = {"10038"}}},
    {"S_Wuling_VS_AE86", {.model = "1004000", .colour = 1, .lists = {"10038"}}},
    {"S_Cadillac", {.model = "1018000", .colour = 3, .lists = {"10021"}}},
    {"S_Mini", {.model = "1005000", .star = drawnStar, .repairs = {AddOil, AddElectricity, ChangeAirChip}}},
    {"S_Model3", {.model = "1043000", .colour = 1, .star = drawnStar, .lists = {"10039"}}},
    {"S_Fix_Jesko",
     {.model = "1032000", .star = drawnStar, .repairs = {AddOil, ChangeOilChip, ChangeAirChip, AddElectricity}}},
    {"S_Wash_wuling", {.model = "1003000", .colour = 1, .lists = {"10037"}}},
    {"S_R8", {.model = "1026000", .colour = 1, .star = 1, .lists = {"10001"}, .finish = overpriceAndAddTwin}},
    {"S_Audi_A6", {.model = "1019000", .colour = 1, .lists = {"10041"}}},
    {"S_Shadow", {.model = "1030000", .star = drawnStar, .repairs = {Bubble, Water, AddOil}}},
    {"S_Crash_4S", {.model = "1010000", .colour = 3, .lists = {"10040"}}},
    {"S_Fat_Fix_brz86", {.model = "1002000", .star = drawnStar, .repairs = {ChangeBumper, SheetMetal, Rust, Scratch}}},
    {"S_Old_Jatta", {.model = "1001000", .colour = 3, .lists = {"10036"}}},
    {"S_Fix_M4", {.model = "1021000", .star = drawnStar, .repairs = {Rust, Scratch}}},
    {"S_Wash_wuling2", {.model = "1003000", .repairs = {Bubble, Water}}},
};

const Recipes refitCars{
    {"", {.kind = fuelKind, .star = drawnStar}},
    {"R_Modify_car", {.kind = fuelKind, .noSuperCar = true, .star = drawnStar}},
    {"S_Old_Jatta2", {.model = "1001000", .colour = 3, .star = 5}},
    {"S_GTR", {.model = "1024000", .colour = 1, .star = drawnStar}},
    {"S_Modify_86", {.model = "1008000", .colour = 1, .star = drawnStar}},
    {"S_911", {.model = "1025000", .colour = 1, .star = drawnStar}},
};

const Recipes offeredCars{
    {"", {.star = 5, .drawnRepairs = true}},
    {"R_Car_Lumbra1", {.star = drawnStar, .repairs = {Bubble, Water, SheetMetal, Rust, Scratch}}},
    {"S_Balvo_AE86", {.model = "1008000", .colour = 1, .star = drawnStar, .lists = {"10021"}}},
    {"S_Golf_R", {.model = "1012000", .star = 5}},
    {"S_C63_gift", {.model = "1023000", .colour = 1, .star = drawnStar}},
    {"S_Dont_chat", {.model = "1010000", .colour = 1, .star = 3}},
};

const Recipes wantedCars{
    {"", {.modelOnly = true}},
    {"S_Beatles", {.model = "1013000", .colour = 3, .star = drawnStar}},
    {"S_Supra_Ilvane", {.model = "1020000", .modelOnly = true}},
    {"S_Race", {.model = "1020000", .modelOnly = true}},
    {"S_Q-A_Corolla", {.model = "1009000", .modelOnly = true}},
    {"S_G63", {.model = "1027000", .modelOnly = true}},
    {"S_Mustang", {.model = "1017000", .star = drawnStar}},
    {"S_Huge_Fit", {.model = "1007000", .star = drawnStar}},
    {"S_Buy_Jesko", {.model = "1032000", .modelOnly = true}},
    {"S_Benz_S680", {.model = "1004000", .finish = addCarsToChooseFrom}},
    {"S_Balvo_Civic", {.model = "1011000", .star = drawnStar}},
    {"S_458", {.model = "1022000"}},
};

const Recipes quizCars{
    {"S_date_supra", {.model = "1020000"}},
    {"S_M4", {.model = "1021000", .colour = 2}},
    {"S_Huracan", {.model = "1029000"}},
    {"Q_Winter_Game1", {.model = "1034000", .colour = 1}},
};

const Recipes raceCars{
    {"", {.kind = fuelKind, .star = drawnStar}},
    {"S_Orsun_reunion", {.model = "1036000", .star = drawnStar, .king = 100}},
    {"S_Final_Challenge", {.model = "1042000", .star = drawnStar, .king = 102}},
};

void addRepairs(CarData& car, const Recipe& recipe) {
    if (recipe.repairs.empty() && recipe.lists.empty()) return;
    if (!recipe.lists.empty()) {
        // A drawn model may be electric and have no engine to service. A story's car gets its whole list.
        const CarConfiguration* model = GameData::AllCarConfigurationDic.find(car.Type);
        int kind = recipe.model.empty() && model ? model->CarType : fuelKind;
        car.AllOpeList = GameData::GetOpeListById(drawOne(recipe.lists), kind);
    }
    for (OpeType type : recipe.repairs) car.AllOpeList.emplace_back(std::make_shared<OpeData>())->Type = type;
    car.RandomOpePos();
}

void follow(const Recipes& recipes, MessageItem& order) {
    const Recipe* recipe = recipes.find(recipes.has(order.DialogGroup) ? order.DialogGroup : "");
    if (!recipe) return;
    order.CarType =
        recipe->model.empty() ? Messages::GetRandomUnlockedCar(recipe->kind, 0, recipe->noSuperCar) : recipe->model;
    if (recipe->modelOnly) return;

    order.SelfCar = CarStock::Make(order.CarType, recipe->drawnRepairs);
    CarData& car = *order.SelfCar;
    if (recipe->colour > 0) car.ColorIndex = recipe->colour;
    if (recipe->star != noStar) car.CarStar = Market::GetRandomCarStar(recipe->star, -1, -1);
    car.TrumpIndex = recipe->king;
    addRepairs(car, *recipe);
    if (recipe->finish) recipe->finish(order);
}

bool choosePlayersCar(MessageItem& order) {
    std::vector<CarPtr> cars;
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (car->CanInSellOrder()) cars.push_back(car);
    if (cars.empty()) return false;
    order.SelfCar = drawOne(cars);
    order.CarBuyNum = std::to_string(order.SelfCar->BuyCarNum);
    order.CarType = order.SelfCar->Type;
    return true;
}

void chooseDiscountedModel(MessageItem& order) {
    Saved<std::string> latest("ComPriceOffCar");
    order.CarType = Messages::GetRandomUnlockedCar(anyKind, discountLevelOffset, false, latest);
    latest = order.CarType;
}
}

bool chooseOrderCar(MessageItem& order) {
    switch (order.Type) {
    case PhoneMessageType::Repair: follow(repairCars, order); break;
    case PhoneMessageType::Refit: follow(refitCars, order); break;
    case PhoneMessageType::BuyCar: follow(offeredCars, order); break;
    case PhoneMessageType::FindCar: follow(wantedCars, order); break;
    case PhoneMessageType::Question: follow(quizCars, order); break;
    case PhoneMessageType::CarRace: follow(raceCars, order); break;
    case PhoneMessageType::PriceOff: chooseDiscountedModel(order); break;
    case PhoneMessageType::SellCar:
        if (!choosePlayersCar(order)) return false;
        break;
    case PhoneMessageType::Story: break;
    }
    bool hasPhotos = order.Type != PhoneMessageType::PriceOff && order.Type != PhoneMessageType::CarRace;
    if (hasPhotos && !order.CarType.empty()) order.BgIndex = drawBetween(1, photoSets);
    return true;
}
