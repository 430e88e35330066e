/*
 * Drives the real game from the Init scene to the title screen and on into a room, waiting at each
 * stage for a sign in the game's state rather than for a fixed time. The start key must be
 * touchable before launch taps it, and a room counts as entered when the loading flag is off.
 */
#include "support/launched_game.h"
#include "core/game_data.h"
#include "core/scene_id.h"
#include "engine/test/play_script.h"
#include "framework/analytics/event_recorder.h"
#include "framework/game/game_manager.h"
#include "framework/start/start_up.h"
#include "services/init_scene.h"
#include <gtest/gtest.h>

void LaunchedGame::launch() { launch(SceneId::CarsSell); }

void LaunchedGame::launch(std::optional<SceneId> scene, int tutorialStep, const std::function<void()>& prepare) {
    GameData::CurFtueStep = tutorialStep;
    GameManager::forcedFirstScene = scene;
    launchToTitle(prepare);
    ASSERT_TRUE(tap("StartBtn"));
    finishLoading();
}

void LaunchedGame::launchToTitle(const std::function<void()>& prepare) {
    GameInitSceneManager::takeConsentsAsGiven();
    world.openScene(scenePath(SceneId::Init));
    ASSERT_TRUE(playUntil([] { return bool(ZubMainController::Instance); }));
    // The main controller now exists but the start key is untouched, so changes made here are in
    // place before a room opens.
    if (prepare) prepare();
    ASSERT_TRUE(playUntil([] { return bool(ui::reach("StartBtn")); })) << "the title screen offers no start key";
    play(0.3);
}

void LaunchedGame::enter(SceneId scene) {
    GameManager::EnterScene(scene);
    finishLoading();
}

void LaunchedGame::finishLoading() {
    ASSERT_TRUE(playUntil([] { return !GameManager::InLoading; }, 30)) << "the loading screen stays";
    frames();
}

bool LaunchedGame::popupOpen(const std::string& name) {
    // The script returns its error as text, so an empty answer means that the popup came in time.
    return playScript(*this, "wait popup " + name + " within 3").empty();
}

int LaunchedGame::eventsSent(const std::string& name) const { return AnalyticsRecorder::Instance->count(name); }
