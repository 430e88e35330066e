// The words with which scripts get into the game quickly.
#include "core/money.h"
#include "core/scene_id.h"
#include "core/zub_keys.h"
#include "engine/device/services.h"
#include "engine/script/player.h"
#include "framework/currency/currency_bar.h"
#include "framework/game/game_manager.h"
#include "framework/start/start_up.h"
#include "services/init_scene.h"
#include <filesystem>

namespace {
SceneId readScene(ScriptLine& line) {
    std::string name = line.word();
    if (auto scene = sceneNamed(name)) return *scene;
    throw ScriptFailure("there is no scene " + name);
}

Condition playing() {
    return {[] { return GameManager::GameEntered && !GameManager::InLoading; }};
}

void boot(ScriptLine&, ScriptPlayer& player) {
    GameInitSceneManager::takeConsentsAsGiven();
    player.waitFor({[] { return bool(ZubMainController::Instance); }}, "the services");
}

void launch(ScriptLine& line, ScriptPlayer& player) {
    if (!line.atEnd() && line.peek() != "step") GameManager::forcedFirstScene = readScene(line);
    if (line.accept("step")) keyStore().setInt("CurFtueStep", line.whole());
    boot(line, player);
    player.run("tap StartBtn");
    player.waitFor(playing(), "the end of the loading screen");
    player.frames();
}

void enter(ScriptLine& line, ScriptPlayer& player) {
    SceneId scene = readScene(line);
    player.waitFor(playing(), "the end of the loading screen");
    GameManager::EnterScene(scene);
    player.waitFor(playing(), "the end of the loading screen");
    player.frames();
}

void giveCurrency(ScriptLine& line, ScriptPlayer& player) {
    std::string currency = line.word();
    float amount = line.number();
    if (ZubCurrencyBarControl::GetCurrencyBar(currency)) ZubCurrencyBarControl::AddCurrency(currency, amount);
    else Money::addUnbooked(currency, amount);
    player.frames();
}

void useCloud(ScriptLine& line, ScriptPlayer&) {
    if (deviceServices().saveFolder.empty()) throw ScriptFailure("a cloud needs a script that restarts, or --save");
    auto folder = std::filesystem::path(deviceServices().saveFolder).parent_path() / line.word();
    std::filesystem::create_directories(folder);
    deviceServices().cloudFolder = folder;
}

const ScriptWord words[] = {
    {"cloud", useCloud}, {"boot", boot}, {"launch", launch}, {"enter", enter}, {"give currency", giveCurrency}};
const ScriptCondition playingCondition("playing", [](ScriptLine&) { return playing(); });
}
