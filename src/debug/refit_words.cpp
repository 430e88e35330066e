// What scripts and `--open` know of tuning, and of the popups that need a car.
#include "core/cars/car_save_data.h"
#include "core/cars/car_stock.h"
#include "core/garage/barn.h"
#include "core/tutorial_steps.h"
#include "debug/script_names.h"
#include "engine/script/opening.h"
#include "engine/script/player.h"
#include "framework/game/game_manager.h"
#include "refit/boxes/box_opening.h"
#include "refit/boxes/dissolve_popups.h"
#include "refit/rules/parts_boxes.h"
#include "refit/screen/popups.h"
#include "refit/screen/refit_screen.h"
#include "repair/car_check_popup.h"
#include "repair/evaluation.h"
#include "repair/operation_list.h"
#include "selling/sell_list.h"

namespace {
constexpr const char *sampleCar = "1012000", *samplePart = "60003";

/// Any car of that type, or only that king.
CarPtr ownedCar(const std::string& type, std::optional<int> king) {
    // Without a king the car's TrumpIndex is compared with itself, so any variant passes; with
    // one, only that TypeId does.
    for (auto& [number, car] : ownedCars())
        if (car->Type == type && car->TrumpIndex == king.value_or(car->TrumpIndex)) return car;
    return nullptr;
}

void startRefit(ScriptLine& line, ScriptPlayer& player) {
    // Kept from before the run below, because it also decides at the end whether the workshop is
    // entered or launched.
    bool launched = GameManager::GameEntered;
    player.run(launched ? "wait playing" : "boot");
    // Read after the boot, since type and king are looked up in the loaded tables.
    const std::string type = readCarType(line);
    std::optional<int> king;
    if (line.accept("king")) king = readKing(line, type).TypeId;
    line.expectEnd();
    // A car is made only when no fitting one is owned, so a second `refit` of the same type takes
    // the same car. -1 stands for no king.
    if (!ownedCar(type, king)) CarStock::keep(CarStock::makeReward(type, king.value_or(-1)));
    CarPtr car = ownedCar(type, king);
    // The welcome step would stand in the way of tuning, so it counts as over. At the refit step
    // the lesson goes on, and is told this car's number as its own.
    if (GameData::CurFtueStep == TutorialStep::welcome) GameData::CurFtueStep = TutorialStep::over;
    if (GameData::CurFtueStep == TutorialStep::refit) GameData::FtueCar_86000 = std::to_string(car->BuyCarNum);
    RoomVisit::refit(car, AfterRefit::barnList).prepare();
    player.run(launched ? "enter Repair" : "launch Repair");
    // Holds the script until the screen's back button shows, so the next word finds the screen
    // open.
    player.run("wait shown BtnBack");
}

const ScriptWord refitWord("refit", startRefit);

/// Of the car in the workshop, or else of the newest that the player owns.
std::string partsOfCar(PartMap CarData::* parts) {
    // The fallback runs through all owned cars and keeps the last one; with no car the result is a
    // single blank.
    CarPtr car = GameRefitUiControl::Instance ? GameRefitUiControl::Instance->SelfCar : nullptr;
    if (!car)
        for (auto& [number, owned] : ownedCars()) car = owned;
    std::string ids = " ";
    if (car)
        for (auto& [group, part] : (*car).*parts) ids += part->Id + " ";
    return ids;
}

Condition hasPart(PartMap CarData::* parts, ScriptLine& line) {
    // The part is read once with the line, but the car is looked up at each test, so a change of
    // car counts. The blanks on both sides make whole ids match: " 60003 " is not found in "
    // 160003 ".
    return {[=, id = readPart(line)->Id] { return partsOfCar(parts).find(" " + id + " ") != std::string::npos; },
            [=] { return partsOfCar(parts); }};
}

const ScriptCondition fitted("fitted", [](ScriptLine& line) { return hasPart(&CarData::CurPartDic, line); });
const ScriptCondition trying("trying", [](ScriptLine& line) { return hasPart(&CarData::PreviewPartDic, line); });

// Stocks three of the sample part only when there are none, so an amount that the player has stays
// as it is.
PartPtr partOnShelf() {
    if (GameData::GetPartAmount(samplePart) == 0) GameData::SetPartAmount(samplePart, 3);
    return GameData::PartDataAllDic.at(samplePart);
}

// One operation of each of five kinds. The car is not put among the owned ones, so it does not
// show up in ownedCar().
CarPtr damagedCar() {
    CarPtr car = CarStock::Make(sampleCar);
    for (OpeType type : {OpeType::Bubble, OpeType::Rust, OpeType::AddOil, OpeType::SheetMetal, OpeType::ChangeWheel})
        car->AllOpeList.push_back(OpeData::Make(type));
    return car;
}

// The box is set first because the rewards are drawn for it. It is the last in the list, which
// must not be empty.
void fillBox(GameLotteryRewardPopup& popup) {
    popup.box = GameData::AllGameLotteryTypeList.back();
    popup.RewardDatas = PartsBoxes::GetReward(popup.box);
}

// What each popup needs before it can show anything, by its path. The function gets the popup's
// node once it is open. The opener below also takes this table as the list of paths it answers
// for, so a new popup needs just a row here.
const OrderedMap<std::string, void (*)(Node&)> handOvers{
    {"_Popup/GameRefitBuyPopup", [](Node& popup) { popup.find<GameRefitBuyPopup>()->SelfData = partOnShelf(); }},
    {"_Popup/GameDissolveTipsPopup",
     [](Node& popup) { popup.find<GameDissolveTipsPopup>()->SelfData = partOnShelf(); }},
    {"_Popup/GameDissolveAllTipsPopup",
     [](Node& popup) { popup.find<GameDissolveAllTipsPopup>()->PartDatas = {partOnShelf()}; }},
    {"_Popup/GameLotteryRewardPopup", [](Node& popup) { fillBox(*popup.find<GameLotteryRewardPopup>()); }},
    {"_Popup/GameCarCheckPopup", [](Node& popup) { popup.find<GameCarCheckPopup>()->SelfCar = damagedCar(); }},
    {"_Popup/GameStartRepairPopup", [](Node& popup) { popup.find<GameStartRepairPopup>()->SelfCar = damagedCar(); }},
    {"_Popup/GameEvaluatePopup", [](Node& popup) { popup.find<GameEvaluatePopup>()->SelfCar = damagedCar(); }},
    {"_Popup/GameSellCarListRefitTipsPopup",
     [](Node& popup) { popup.find<GameSellCarListRefitTipsPopup>()->SelfCarType = CarStock::makeReward(sampleCar); }},
};

const TemplateOpener opener([](const std::string& path, ScriptPlayer& player) {
    // The tuning screen is no popup to fill: it comes up through the `refit` word, with the sample
    // car.
    bool screen = path == "_Popup/GameRefitUiControl";
    if (!screen && !handOvers.has(path)) return false;
    // Enters the game by way of a scene when it is not running yet, since the samples come from
    // its tables and save.
    if (!GameManager::GameEntered) player.run("open _Scene/CarsSell");
    if (screen) player.run(std::string("refit ") + sampleCar);
    else handOvers.at(path)(*openPopup(path));
    return true;
});
}
