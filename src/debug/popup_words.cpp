// What scripts and `--open` know of popups and rooms.
#include "core/cars/car_save_data.h"
#include "core/cars/car_stock.h"
#include "core/market/market.h"
#include "core/scene_id.h"
#include "core/tables/market_tables.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "debug/dormant.h"
#include "engine/script/opening.h"
#include "engine/script/player.h"
#include "engine/script/sight.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include <algorithm>

namespace {
constexpr double stockOfCash = 200000;
constexpr const char* stockOfCars[] = {"1012000 stars 5", "1001000 stars 3", "1005000 stars 4"};

bool takesTouches(const ZubPopupBase& popup) { return popup.scaleParent && popup.scaleParent->takesInput; }

bool isFullyShown(const std::string& name) {
    return std::ranges::any_of(objectsNamed(name), [](const Node* node) {
        auto popup = node->findBelow<ZubPopupBase>();
        return popup && takesTouches(*popup);
    });
}

std::string listOpenPopups() {
    std::string names;
    for (auto& popup : ZubDialogManager::existPopupList())
        if (popup) names += " " + popup->node().name + (takesTouches(*popup) ? "" : " (not fully shown)");
    return names.empty() ? "no popup" : "the popups" + names;
}

const ScriptCondition popup("popup", [](ScriptLine& line) {
    const std::string name = line.peek();
    std::string file = name.substr(name.rfind('/') + 1);  // without the "Above/" and ":2" that a name may have
    file.resize(std::min(file.find(':'), file.size()));
    if (!ComponentClass::named(file) && !templateExists("_Popup/" + file) && !templateExists(file))
        lacksFile(line, "a popup", "_Popup/");
    line.word();
    return Condition{[name] { return isFullyShown(name); }, listOpenPopups};
});

bool isAtTitle() { return world().sceneName() == "Init" || (world().sceneName().empty() && world().sceneLoading()); }

/// Loads the books and starts the services, then takes the title away without entering the game.
void clearStage(ScriptPlayer& player) {
    player.run("boot");
    world().openScene("_Scene/Empty");
    player.run("wait scene Empty");
}

bool isRoom(const std::string& path) {
    return path.starts_with("_Scene/") && path != "_Scene/Init" && path != "_Scene/Main" && path != "_Scene/Empty";
}

/// Enters the yard as a player who has something to show and to spend. A tutorial step that was set stays.
void launchStocked(ScriptPlayer& player, bool withYardLesson) {
    player.run("boot");
    if (GameData::CurFtueStep == TutorialStep::welcome) GameData::CurFtueStep = TutorialStep::over;
    ZubKeys::SetCurrency(ZubKeys::GoldKey, std::max(ZubKeys::GetCurrency(ZubKeys::GoldKey), stockOfCash));
    CarStock::removeUnrepaired();  // the yard would do it, and leave no car
    auto& cars = GameData::SaveData->AllCarDic;
    if (cars.empty())
        for (const char* car : stockOfCars) player.run(std::string("give car ") + car);
    int step = GameData::CurFtueStep;
    if (!withYardLesson) GameData::CurFtueStep = TutorialStep::over;
    player.run("launch CarsSell");
    if (!withYardLesson) GameData::CurFtueStep = step;
    if (!GameData::CurCar) GameData::CurCar = cars.begin()->second;
}

/// False for a scene that has no number: the game never enters it, so it simply replaces the one that stands.
bool enterRoom(const std::string& path, ScriptPlayer& player) {
    auto scene = sceneNamed(path.substr(path.find('/') + 1));
    if (!scene) return false;
    if (*scene == SceneId::BuyScene) RoomVisit::market(Market::CurLevel, Deposit::none).prepare();
    auto& cars = GameData::SaveData->AllCarDic;
    if (!GameData::CurCar && !cars.empty()) GameData::CurCar = cars.begin()->second;
    if (*scene == SceneId::RefitRace) {
        if (!GameData::NpcCar) GameData::NpcCar = CarStock::Make("1011000");
        if (GameData::NpcAvatar.empty()) GameData::NpcAvatar = "playeravatar_005";
    }
    if (*scene == SceneId::Repair && !(GameData::CurCar && GameData::CurCar->InRepair)) player.run("repair 1001000");
    else if (!GameManager::sceneStands(*scene)) player.run("enter " + sceneName(*scene));
    return true;
}

bool openAny(const std::string& path, ScriptPlayer& player) {
    bool isPopup = path.starts_with("_Popup/") || path.ends_with("Popup");
    if (isAtTitle() && (isPopup || isRoom(path))) launchStocked(player, !hasOwnLesson(path));
    if (isAtTitle()) clearStage(player);
    if (openDormant(path, player)) return true;
    if (isRoom(path)) return enterRoom(path, player);
    return isPopup && openPopup(path);
}

const TemplateOpener opener(openAny, TemplateOpener::last);
}
