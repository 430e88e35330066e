/*
 * Takes the player from one scene to the next behind the loading screen. EnterScene admits one
 * request at a time and starts loadScene, which covers the view, shows an ad if one is due,
 * empties the old room, waits for the cloud, opens the target and holds the screen until the
 * scene, the ad and the player are ready. The flags InLoading, WaitSceneInit, WaitPrivacyTip and
 * m_ShouldShowPageAd carry the state between these steps and are partly cleared from elsewhere. A
 * launch takes the same path with a title screen in place of the curtain.
 */
#include "core/analytics.h"
#include "core/cars/special_cars.h"
#include "core/game_data.h"
#include "core/market/market.h"
#include "core/market/market_visit.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/tables/market_tables.h"
#include "core/tutorial_steps.h"
#include "engine/core/missing.h"
#include "framework/ads/ads_manager.h"
#include "framework/game/game_manager.h"
#include "framework/game/loading_screen.h"
#include "framework/popups/dialog_manager.h"
#include "framework/popups/order_chat.h"
#include "framework/sound/sound_manager.h"

namespace {
// Leaving a room, the bar runs from 0 to 0.15 for the empty scene and on to 0.35 for the target;
// at a launch the target alone takes it from 0 to 0.2.
constexpr float shareOfLeaving = 0.15f, shareOfLoading = 0.2f;  // of the bar; the rest fills by time
constexpr float shortestLoad = 3, longestWait = 300;            // seconds
constexpr int framesUntilPopups = 2;                            // that open by themselves

EventValues loadCount() { return {{"Count", std::to_string(GameData::SessionNum)}}; }

void reportInit(const std::string& id, const std::string& description) {
    EventValues values{{"af_init_id", id}, {"af_init_desc", description}};
    Analytics::SendEventDicByAf("af_init", values, true);
    Analytics::SendEventDicByAf("af_init_first", values, false);
}

void reportLaunchBegins() {
    Analytics::SendEventByDic("Game_loading", loadCount());
    Analytics::SendEventDicByAf("af_loading_start");
    Analytics::SendEventDicByAf("af_loading_start_first", {}, false);
    reportInit("0", "开始进行loading");
}

void reportLaunchDone() {
    Analytics::SendEventByDic("Game_start", loadCount());
    reportInit("1", "完成loading");
}

// During a purchase lesson the level is forced to the lesson's car, whatever was chosen before. At
// other steps it stays. Must run before the market scene opens.
void prepareMarket() {
    static const std::map<int, std::string> levelOfLesson{{TutorialStep::firstPurchase, SpecialCar::first},
                                                          {TutorialStep::secondPurchase, SpecialCar::second},
                                                          {TutorialStep::thirdPurchase, SpecialCar::third}};
    if (auto lesson = levelOfLesson.find(GameData::CurFtueStep); lesson != levelOfLesson.end())
        Market::CurLevel = lesson->second;
    if (auto level = GameData::CurCarTypeGldDic.find(Market::CurLevel))
        Analytics::SendEventByDic(formatText("Game_Lv_{0}_loading", level->index), loadCount());
}

// Falls back to the yard when a scene has no template, so that a load already begun still ends in
// a room.
SceneId orElseYard(SceneId scene) {
    if (templateExists(scenePath(scene))) return scene;
    reportMissing("scene", scenePath(scene));
    return SceneId::CarsSell;
}
}

ClassWide<int> GameManager::CurSceneIndex{int(SceneId::Main)};

void GameManager::EnterScene(SceneId pScene) {
    // A request during a load is dropped, not queued. Whoever must not lose it awaits loadingOver
    // first.
    if (InLoading || !Instance) return;
    InLoading = curtainFalls = true;
    if (OrderChat::current) OrderChat::current->ForceClosePopup();  // unless this is the way to its job or back
    world().clocks.scale = 1;  // the loading screen would stand still with a paused race
    // Resolved before it is stored, so that CurSceneIndex names the scene that really opens.
    pScene = orElseYard(pScene);
    CurSceneIndex = int(pScene);
    Instance->loadScene(pScene);
}

void GameManager::EnterScene(const RoomVisit& visit) {
    // The same test as in the call below, needed here as well: prepare must not change anything
    // for a visit that would then be dropped.
    if (InLoading || !Instance) return;
    visit.prepare();
    EnterScene(visit.scene);
}

bool GameManager::sceneStands(SceneId scene) { return world().sceneName() == sceneName(scene); }

Wait GameManager::loadingOver() {
    return until([] { return !InLoading; });
}

// True means that a scene was started without the game manager: the Init scene has been opened in
// its place and the scene's own manager is switched off and removed.
bool GameManager::restartsWithoutGame(Component& sceneManager) {
    if (Instance) return false;
    world().openScene(scenePath(SceneId::Init));
    sceneManager.enabled = false;
    sceneManager.removeSelf();
    return true;
}

Routine GameManager::loadScene(SceneId target) {
    EnableAutoPop = false;
    // LastSceneIndex still names the scene being left and changes only once the target is open, so
    // both this test and leavesRoom must come before that.
    bool first = LastSceneIndex < int(SceneId::Main);
    if (first) reportLaunchBegins();
    if (target == SceneId::BuyScene) prepareMarket();
    else MarketVisit::undoIfCutOff();  // whoever buys or walks away has ended it; something else has led him elsewhere

    auto screen = ZubDialogManager::CreatePopup<GameLoadingPopup>("_Popup/GameLoadingPopup", true);
    screen->IsFirstLoading = first;
    // Nothing of the old room may be touched until the curtain covers it. At a launch this returns
    // without an animation.
    co_await screen->StartLoadingAnim();
    curtainFalls = false;
    ui::input().multiTouch = isRaceScene(target);  // another scene that wants two fingers says so itself
    if (isRaceScene(target)) {
        SetGlobalCameraState(false);
        ZubSoundManager::StopSoundByLayer(SoundLayer::Music);
    }
    // Set before the ad is requested, so that a close or failure reported at once can clear it. In
    // the other order the flag would be set after its event, and waitForScene would go on waiting.
    m_ShouldShowPageAd = !first && ShouldShowPageAds();
    if (m_ShouldShowPageAd) ZubAdsManager::Instance->ShowPageAds();

    // By way of the empty scene, two heavy scenes are never in memory together.
    screen->LoadingTimer = 0;
    bool leavesRoom = LastSceneIndex > int(SceneId::Main);
    if (leavesRoom) co_await openWithProgress("_Scene/Empty", screen, 0, shareOfLeaving);
    // Cleared before the target opens, or a mark left by the old room would hold up the new one.
    WaitSceneInit = false;
    co_await nextFrame();
    sprites::releaseUnused();
    co_await waitForCloud();
    // The cloud's game may lead to another room than the one asked for, so the target is read
    // anew. It may also stand at another tutorial step, hence the second prepareMarket.
    if (restartsAt) {
        co_await restartOnCloudSave();
        target = SceneId(*CurSceneIndex);
        if (target == SceneId::BuyScene) prepareMarket();
    }
    co_await openWithProgress(scenePath(target), screen, leavesRoom ? shareOfLeaving : 0, shareOfLoading);
    ZubEvents::SceneLoadAc(target);
    playMusic();
    LastSceneIndex = int(target);

    co_await fillBar(screen);
    if (first) screen->offerStart();
    co_await waitForScene(screen);
    if (!first) {
        screen->wheelAnim->hide();
        screen->CADPABtn->hide();
    }
    // The screen is kept, for it is still used below; it is destroyed there by hand.
    co_await screen->EndLoadingAnim(false);

    ZubEvents::CurrencyForceInitAc();
    if (!first) screen->node().destroy();
    GameEntered = true;
    if (first) playMusic();  // until now the title's
    // From here EnterScene accepts requests again and those who await loadingOver go on. At a
    // launch the title still covers the room for two more frames.
    InLoading = false;
    if (GameData::CurFtueStep > 0) EnableAutoPop = true;
    if (first) reportLaunchDone();
    if (target == SceneId::CarsSell) SellYard::SellCarTipsAc();
    if (!first) co_return;

    // The title goes at once, without a curtain. What opens by itself after a launch is there before, or the room would
    // flash up in between.
    Widget::of(screen->node())->takesInput = false;
    for (int frame = 0; frame < framesUntilPopups; ++frame) co_await nextFrame();
    screen->node().destroy();
}

// Maps the scene's own progress onto a slice of the bar: from 0.15 with a share of 0.2, a scene
// half loaded shows 0.25.
Routine GameManager::openWithProgress(std::string path, Ref<GameLoadingPopup> screen, float from, float share) {
    world().openScene(path);
    while (world().sceneLoading()) {
        screen->setProgress(from + world().sceneProgress() * share);
        co_await nextFrame();
    }
}

Routine GameManager::waitForCloud() {
    // Measured on the real clock, which the game's time scale does not touch. After 300 seconds
    // the load goes on with the game at hand.
    double deadline = world().clocks.real + longestWait;
    while (WaitDataSync > 0 && world().clocks.real < deadline) {
        co_await realSeconds(0.1);
        logs::info(
            formatText("SocialManager -> WaitDataSync {0} {1:F0}", *WaitDataSync, deadline - world().clocks.real));
    }
}

Routine GameManager::fillBar(Ref<GameLoadingPopup> screen) {
    while (screen->progress() < 1) {
        // Adds the frame's seconds, so a full bar would take one second and the rest from 0.35
        // about 0.65. The cap at 1 ends the loop exactly.
        screen->setProgress(std::min(screen->progress() + world().clocks.frame, 1.0f));
        co_await nextFrame();
    }
    co_await seconds(0.3);
}

Routine GameManager::waitForScene(Ref<GameLoadingPopup> screen) {
    // LoadingTimer counts from the moment the ad was requested. A scene that stays silent for 300
    // seconds is shown anyway, with an error in the log.
    co_await until([screen] { return !WaitSceneInit || screen->LoadingTimer >= longestWait; });
    if (WaitSceneInit) {
        logs::error("the scene " + world().sceneName() + " never said that it is ready; it is shown as it is");
        WaitSceneInit = false;
    }
    // All three must hold together: three seconds have passed, the ad was closed or failed, and
    // the start key or the notice has released WaitPrivacyTip.
    co_await until(
        [this, screen] { return !WaitPrivacyTip && screen->LoadingTimer >= shortestLoad && !m_ShouldShowPageAd; });
}
