/*
 * Takes the launch from the splash to the main scene in one coroutine. An unreadable platform
 * configuration ends it at the failure screen before the coroutine starts. Otherwise
 * `ProcessStartGame` waits for the consent questions one after the other, fires the sign-in event,
 * reports the start and opens the main scene. A failure event brings up the failure screen for as
 * long as its listener is attached, from `onCreate` until shortly before the scene changes.
 */
#include "services/init_scene.h"
#include "config/platform_config.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/scene_id.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "services/consent/consent_popups.h"

COMPONENT(GameInitSceneManager);

namespace {
constexpr int secondsBetweenInterstitials = 120;

/// Behind the questions of a first launch too. The main screen lets it go on.
void beginTune() {
    constexpr float volume = 0.28f;  // that of the rooms
    if (GameManager::Instance) return;
    ZubSoundManager::MuteSoundByLayer(SoundLayer::Music, !GameData::EnableBgMusic);
    ZubSoundManager::PlayTune("_Sounds/bgm_001", volume);
}

void reportStart() {
    Analytics::SendEvent("pelquin_game_init", {{"initid", "0"}, {"initname", "资源加载"}, {"initresult", "0"}});
    // The presence of the key marks the first start as counted, not its value, which is 0. The
    // event above goes out at every call, those below only while the key is absent.
    if (keyStore().hasKey("Game_first_start")) return;
    Analytics::SendEvent("Game_first_start");
    keyStore().setInt("Game_first_start", 0);
    Analytics::SendEvent("AbtestGroup_" + GameData::AbtestValue.get());
}
}

void GameInitSceneManager::takeConsentsAsGiven() {
    GameAgePpTosPopup::accepted = 1;
    GamePersonalAdsPopup::answered = 1;
}

void GameInitSceneManager::onCreate() {
    InitFailedUi->hide();
    ZubEvents::InitGameFailedAc.add(this, &GameInitSceneManager::OnGameInitFailedEvent);
}

void GameInitSceneManager::onFirstFrame() {
    if (!PlatformConfig::isReadable()) return InitFailedUi->show();
    if (SplashUiIOS) SplashUiIOS->show(PlatformConfig::Instance().Device == DeviceType::iOS);
    ProcessStartGame();
}

Routine GameInitSceneManager::ProcessStartGame() {
    GameData::gameIsStart = true;
    beginTune();
    co_await gone(GameAgePpTosPopup::Create());
    // Created only after the first question is gone, so the two never show together.
    co_await gone(GamePersonalAdsPopup::Create());

    GameData::Abtest_GP_ABCTest = 0;
    GameManager::setPageAdsDuration(secondsBetweenInterstitials);
    co_await endOfFrame();

    // Comes after both questions, so the listeners start with the answers already given.
    signInAc();
    GameRoot->show();
    co_await seconds(0.2);
    ZubEvents::InitGameFailedAc.remove(this, &GameInitSceneManager::OnGameInitFailedEvent);
    co_await seconds(0.1);
    reportStart();
    co_await seconds(0.1);
    world().openScene(scenePath(SceneId::Main));
}

void GameInitSceneManager::OnGameInitFailedEvent(const std::string& pError, const std::string& pMsg) {
    logs::error("the game could not start: " + pError + ": " + pMsg);
    InitFailedUi->show();
}
