// The words with which scripts get into the game quickly.
#include "core/game_data.h"
#include "core/money.h"
#include "core/scene_id.h"
#include "core/tables/progress_tables.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/device/services.h"
#include "engine/script/player.h"
#include "framework/currency/currency_bar.h"
#include "framework/game/game_manager.h"
#include "framework/start/start_up.h"
#include "services/init_scene.h"
#include <filesystem>

namespace {
// The result is dereferenced unchecked, so sceneNamed() must know each name that roomNames()
// offers.
SceneId readScene(ScriptLine& line) { return *sceneNamed(line.oneOf(roomNames(), "a room")); }

Condition playing() {
    return {[] { return GameManager::GameEntered && !GameManager::InLoading; }};
}

const std::vector<std::string> currencies = {ZubKeys::GoldKey,       ZubKeys::GemKey,        ZubKeys::PopKey,
                                             ZubKeys::CardBrokenKey, ZubKeys::CardRepairKey, ZubKeys::RvTicketKey};

/// The game would not see an amount that was `set` as a whole number.
void checkAmounts() {
    // Each amount is read with two different defaults. If the stored value cannot be read as a
    // fraction, the defaults 0 and 1 come back and differ; a readable one gives the same number
    // twice.
    for (const std::string& currency : currencies)
        if (const std::string key = ZubKeys::GetCurrencyKey(currency);
            keyStore().hasKey(key) && keyStore().getDouble(key, 0) != keyStore().getDouble(key, 1))
            throw ScriptFailure(key + " must be set as a fraction, like 500.0");
}

// Amounts are checked before any waiting, so a wrong one fails the script at once.
void boot(ScriptPlayer& player) {
    checkAmounts();
    GameInitSceneManager::takeConsentsAsGiven();
    player.waitFor({[] { return bool(ZubMainController::Instance); }}, "the services");
}

void launch(ScriptLine& line, ScriptPlayer& player) {
    std::optional<SceneId> room;
    std::optional<int> step;
    // Room and step are both optional, and the word "step" must not be read as a room: "launch",
    // "launch step 3" and a room with or without a step are all accepted.
    if (!line.atEnd() && line.peek() != "step") room = readScene(line);
    if (line.accept("step")) step = line.whole(TutorialStep::welcome, TutorialStep::over);
    line.expectEnd();
    // The whole line has been read by now, so a faulty one changes nothing. Room and step must be
    // in place before boot() lets the game come up.
    if (room) GameManager::forcedFirstScene = room;
    if (step) keyStore().setInt("CurFtueStep", *step);
    boot(player);
    player.run("tap StartBtn");
    player.waitFor(playing(), "the end of the loading screen");
    player.frames();
}

void enter(ScriptLine& line, ScriptPlayer& player) {
    SceneId scene = readScene(line);
    line.expectEnd();
    // A loading that is under way is left to finish before another scene is asked for.
    player.waitFor(playing(), "the end of the loading screen");
    GameManager::EnterScene(scene);
    player.waitFor(playing(), "the end of the loading screen");
    player.frames();
}

void giveCurrency(ScriptLine& line, ScriptPlayer& player) {
    const std::string currency = line.oneOf(currencies, "a currency");
    const int amount = line.whole();
    line.expectEnd();
    // With a bar for this currency the amount goes through the bar; otherwise it is added
    // directly.
    if (ZubCurrencyBarControl::GetCurrencyBar(currency)) ZubCurrencyBarControl::AddCurrency(currency, amount);
    else Money::addUnbooked(currency, amount);
    player.frames();
}

// Tops popularity up to the start of the level: with 320 in hand and a start of 500 it gives 180.
// It takes nothing away, so a level already reached changes nothing. The fraction in hand is cut
// off, which can only make the gift a little larger than needed.
void giveLevel(ScriptLine& line, ScriptPlayer& player) {
    const int level = line.whole(1, int(GameData::AllPopularityLvDic.size()));
    line.expectEnd();
    const int start = GameData::AllPopularityLvDic.at(level).CarPopularity;
    const int missing = start - int(ZubKeys::GetCurrency(ZubKeys::PopKey));
    // This runs the word "give currency", so the name written here must be one of the currencies
    // listed above.
    if (missing > 0) player.run("give currency Popularity " + std::to_string(missing));
}

void useCloud(ScriptLine& line, ScriptPlayer&) {
    const std::string name = line.word();
    line.expectEnd();
    if (deviceServices().saveFolder.empty()) throw ScriptFailure("a cloud needs a script that restarts, or --save");
    // The cloud lies beside the save folder, not in it: a save in runs/a and the name "shared"
    // give runs/shared. Scripts whose saves have the same parent can thus meet in one cloud.
    auto folder = std::filesystem::path(deviceServices().saveFolder).parent_path() / name;
    std::filesystem::create_directories(folder);
    deviceServices().cloudFolder = folder;
}

const ScriptWord words[] = {
    {"cloud", useCloud},      {"boot", boot}, {"launch", launch}, {"enter", enter}, {"give currency", giveCurrency},
    {"give level", giveLevel}};
const ScriptCondition playingCondition("playing", [](ScriptLine&) { return playing(); });
}
