/*
 * Starts the game, drives its clocks and records when the player leaves. The first frame registers
 * the listeners, applies the saved options and then runs `PrepareStartGame`, which starts the
 * music and enters the first room. After that, `onFrame` adds up the time for the tick of each
 * second, serves queued popups and runs the messages. Pausing and quitting both pass through
 * `leaveGame`, whose `putAway` flag keeps one absence from being stamped twice;
 * `SellYard::OfflineReward` is called at launch and on a return to the yard.
 */
#include "framework/game/game_manager.h"
#include "config/global_settings.h"
#include "core/analytics.h"
#include "core/cars/king_cars.h"
#include "core/game_config.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/messages/message_clock.h"
#include "core/messages/messages.h"
#include "core/old_popularity.h"
#include "core/popularity.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/device/http.h"
#include "framework/ads/ads_manager.h"
#include "framework/analytics/analysis_manager.h"
#include "framework/device/vibration.h"
#include "framework/game/first_scene.h"
#include "framework/game/rent_control.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/start/platform_sdk.h"
#include "framework/widgets/operation_control.h"
#include <ctime>

COMPONENT(GameManager);

namespace {
constexpr int secondsToAskForRating = 600, secondsOfLongSession = 1200;

/// 1 up to the shape of 768 x 1366; more on taller screens.
float screenRatio() {
    vec2 pixels = ui::screen().pixels;
    // A screen of 1080 x 2340 gives 2.167 * 768 / 1366, about 1.22; a wide window would fall below
    // 1 and is held there.
    return std::max(1.0f, pixels.y / pixels.x * 768 / 1366);
}

struct ServerTime {
    std::string server_timestamp;  ///< seconds since 1970
    MEMBERS(server_timestamp);
};

DateTime localTime(std::time_t unixSeconds) {
    // `std::tm` counts years from 1900 and months from 0, hence the corrections below. A time that
    // cannot be converted gives an empty `DateTime`.
    std::tm parts{};
    if (!localtime_r(&unixSeconds, &parts)) return {};
    return DateTime::of(parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min,
                        parts.tm_sec);
}

// True from a pause until the return. If the game is paused at 10:00 and ended at 12:00 without a
// return, `OfflineTime` stays at 10:00.
bool putAway = afresh(putAway);

void leaveGame() {
    // A game that is ended while it lies put away was left back then, and that absence is still to be paid.
    if (!std::exchange(putAway, true)) GameData::OfflineTime = GameData::NowTime();
    Rent::ShouldRefresh = false;
    // A time that is already set is kept, so the rent's absence counts from the earlier moment.
    if (!Rent::OfflineTimeInited()) Rent::SetOfflineTime(GameData::NowTime());
}
}

void GameManager::onCreate() {
    // A second manager removes itself before it touches `Instance`, the top bars or the keys,
    // which stay with the first.
    if (Instance) {
        enabled = false;
        return node().destroy();
    }
    Instance = this;
    (GameData::Abtest_GP_ABCTest != 0 ? TopBar_BC : TopBar_A)->show();
    findKeys();
}

void GameManager::onFirstFrame() {
    node().setParent(&world().root());
    Analytics::CurPagePlace = formatText("Level{0}_Pre_Level", GameData::CurLevel.get());
    EnableAutoPop = false;
    ZubPlatformSdkManager::Instance->Init();
    ZubPlatformSdkManager::Instance->Login();
    ui::input().multiTouch = false;
    listen();
    // Needed before a room is entered, because `fovForWidth` multiplies by it.
    GameConfig::ScreenRatio = screenRatio();
    GameCarRentControl::Init();
    // The timer starts at a random point of its 300 seconds, so the first gift need not take the
    // full time.
    GiftTimer = world().random.whole(0, GiftDuration);
    // Must come before `PrepareStartGame`, which starts the music: the mutes have to be in place
    // by then.
    followSavedGame();
    PrepareStartGame();
    if (GameData::Today() - GameData::InstallTime.get().date() == days)
        Analytics::SendEventDicByAf("af_login2day", {}, false);
}

// Brings everything that depends on the save into line with it: mutes, vibration, daily tasks,
// message clock and the main screen. The `false` keeps the vibration switch from being felt.
void GameManager::followSavedGame() {
    restoreSoundOptions();
    GameVibrationTool::SetShakeToggle(GameData::EnableShake, false);
    Tasks::UpdateDailyTaskTimeAc();
    MessageClock::CheckUserState();
    CheckUiState();
    CheckMessageCount();
    CheckCarsPort();
}

void GameManager::listen() {
    ZubBackEventService::AddListener(this);
    ZubEvents::uiButtonClickEvent.add(this, &GameManager::OnBtnClickEvent);
    ZubEvents::GetNewCarAc.add(this, &GameManager::OnGetNewCarEvent);
    Messages::CheckMessageCount.add(this, [] { CheckMessageCount(); });
    // Stands for any change among the cars, so more than the barn's own dot is brought up to date.
    // The dot of the king cars can only be put out here, not lit.
    Barn::BarnRedPoint.add(this, [this] {
        RedPoint_CarBarn->show(Barn::wantsAttention());
        if (!KingCars::hasCarsForABlend()) RedPoint_CarKing->hide();  // one of its cars has been sold
        CheckCarsPort();                                              // or the only one for the showroom
        CheckMessageCount();                                          // or one that a customer bids for
    });
    ZubEvents::RestartGameAc.add(this, [this](ZubEvents::Names names) { OnRestartGameEvent(names); });
    listenToAds();
    world().appPaused.add(this, &GameManager::onPaused);
    world().appQuit.add(this, &GameManager::onQuit);
}

void GameManager::restoreSoundOptions() {
    // The options say what is on, the sound manager wants to know what is muted, hence the
    // negations.
    ZubSoundManager::MuteSoundByLayer(SoundLayer::Music, !GameData::EnableBgMusic);
    ZubSoundManager::MuteSoundByLayer(SoundLayer::Main, !GameData::EnableEffectMusic);
}

Routine GameManager::PrepareStartGame() {
    SellYard::queueWhatIsOwed();
    // In debug mode, a game whose tutorial is not over waits here until the start popup is gone;
    // music, first room and advertising flags all come after it.
    if (GlobalSettingData::Instance().isDebugMode && GameData::CurFtueStep < TutorialStep::over)
        co_await gone(openPopup("_Popup/GameStartPopup"));
    playMusic();
    // The first star reads the class-wide value, the second the optional inside it.
    EnterScene(*forcedFirstScene ? RoomVisit{**forcedFirstScene} : firstVisit());

    auto& ads = *ZubAdsManager::Instance;
    ads.ShouldShowBanner = ads.EnableFullScreenAd = ads.EnableRv = true;
    ads.EnableFeedAds = false;
    SellYard::OfflineReward();
}

void GameManager::playMusic() {
    if (isRaceScene(SceneId(*CurSceneIndex))) return;  // it brings its own
    // Until the first change of scene has finished, `GameEntered` is false, so a launch into the
    // workshop still begins with the ordinary tune.
    bool calm = GameEntered && inScene(SceneId::Repair);
    ZubSoundManager::PlayTune(calm ? ZubKeys::comBgMusic : "_Sounds/bgm_001", BgMusicVolume);
}

void GameManager::onFrame() {
    GameConfig::ScreenRatio = screenRatio();  // a window may be resized at any time
    // `m_TimeCount` starts again at each tick, while `m_TimeSecond` runs on and is reported at the
    // end.
    m_TimeCount += world().clocks.frame;
    m_TimeSecond += world().clocks.frame;
    if (m_TimeCount > 1) tickSecond();
    if (EnableAutoPop) ZubDialogManager::serveQueue(m_PopQue);
    answerDeveloperKeys();
    runMessageClock();
}

void GameManager::tickSecond() {
    // Starting again from zero makes a long frame count as one second, not as several.
    m_TimeCount = 0;
    GameData::TotalTime += 1;
    int played = ++GameData::PlayedTime;
    CheckGiftBtn();
    // Testing for equality sends the event at the tick that reaches the number, not at every later
    // one.
    if (played == secondsOfLongSession) Analytics::SendExtraEvent(Analytics::Key_Search);
    if (played == secondsToAskForRating) Analytics::SendExtraEvent(Analytics::Key_Rate);
}

void GameManager::runMessageClock() {
    bool inYard = sceneStands(SceneId::CarsSell);
    // Waiting messages are delivered only in the yard, with no loading screen and no phone open.
    if (inYard && GameEntered && !InLoading && !Messages::phone) Messages::deliverWaitingMessages();
    if (GameEntered && MessageTimer < world().clocks.game) {
        // The next run is set from the present time, so missed seconds are not made up for.
        MessageTimer = world().clocks.game + 1;
        MessageClock::runSecond();
    }
    // The flag is cleared in every room, even where no sound is played. Otherwise a message that
    // came elsewhere would chime on the return to the yard.
    if (std::exchange(Messages::AddNewMessage, false) && inYard) playSound("_Sounds/message");
}

void GameManager::answerDeveloperKeys() {
    // Letters typed into a text field must not set off these keys.
    if (!developmentBuild || ui::typing()) return;
    if (world().keys.pressed(KeyCode('o'))) openPopup("_Popup/GameDailyReWardPopup");
    if (!world().keys.pressed(KeyCode('i'))) return;
    // Without a result, the currency and both fields keep their values.
    if (auto converted = popularityOfOldSave(OldLv, OldExp)) {
        ZubKeys::SetCurrency(ZubKeys::PopKey, *converted);
        CurExp = *converted;
        CurLv = Popularity::CarPopularityLevel();
    }
}

void GameManager::onPaused(bool paused) {
    if (paused) {
        // The departure is stamped first, so that its times are already set when the saved files
        // are kept.
        leaveGame();
        return savedFiles().keepAsGood();
    }
    // Lets the next departure be stamped again.
    putAway = false;
    if (inScene(SceneId::CarsSell)) SellYard::OfflineReward();
}

void GameManager::onQuit() {
    leaveGame();
    Analytics::SendEvent("Game_end");
    // This is the time of the present run in whole seconds; `af_duration` below comes from the
    // counter in `GameData` instead.
    Analytics::SendEvent("pelquin_game_logout", {{"onlinetime", std::to_string(int(m_TimeSecond))}});
    Analytics::SendEventDicByAf("af_app_end", {{"af_duration", std::to_string(GameData::PlayedTime)}});
    // Comes last, after the closing events have been sent.
    ZubAnalysisManager::Instance->EndAnalysis();
}

bool GameManager::ProcessBackKeyEvent() {
    ZubPlatformSdkManager::Instance->Exit();
    return true;
}

// Class-wide calls like this one may come before a manager exists and then do nothing.
void GameManager::SetOperateEnable(bool pEnable) {
    if (Instance) Instance->OperationControl->node().show(pEnable);
}

void GameManager::SetGlobalCameraState(bool shown) {
    if (Instance) Instance->GlobalCameraGo->show(shown);
}

void GameManager::StartRequestServerTime() {
    http().send({.url = TimeServer + "/api/v1/init/time"}, this, [](const HttpResponse& response) {
        if (!response.ok()) return logs::error(formatText(": Error: {0} {1}", response.status, response.error));
        logs::info("Received: " + response.body);
        ServerTime answer;
        // An answer that cannot be read, or that has no time in it, is dropped after its text has
        // been logged.
        if (!fromJson(response.body, answer) || answer.server_timestamp.empty()) return;
        logs::info("WWWW: " + localTime(std::atoll(answer.server_timestamp.c_str())).text());
    });
}
