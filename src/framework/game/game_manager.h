#pragma once
#include "core/events.h"
#include "core/popup_queue.h"
#include "core/room_visit.h"
#include "framework/popups/back_key.h"
#include "framework/widgets/operation_control.h"
#include <optional>

class GameLoadingPopup;
class GameSaleBtnItem;

/// The one object that lives from the title screen to the end: it changes scenes, owns the main screen, answers its
/// keys and keeps the clocks that run in every room. All that rooms call is class-wide:
///     GameManager::EnterScene(SceneId::CarsSell);
///     GameManager::EnterScene(RoomVisit::repair(car));
///
/// A scene's manager sets `WaitSceneInit` when its set-up starts and clears it when the scene is ready; then it waits
/// with `co_await GameManager::loadingOver()` before it plays its intro.
class GameManager : public Component, public IBackEventLister {
public:
    static inline Ref<GameManager> Instance;

    // Changes of scene (game_manager_scenes.cpp)

    static inline ClassWide<bool> InLoading;
    static inline ClassWide<bool> curtainFalls;       ///< the loading screen is about to cover the old scene
    static inline ClassWide<bool> WaitSceneInit;      ///< holds the loading screen while a scene sets itself up
    static inline ClassWide<bool> WaitPrivacyTip;     ///< holds it for the start key or the age notice
    static inline ClassWide<int> WaitDataSync;        ///< files still on their way from the cloud
    static ClassWide<int> CurSceneIndex;              ///< the scene being entered or shown
    static inline ClassWide<int> LastSceneIndex{-1};  ///< the one before; the same once a change has finished
    static inline ClassWide<bool> GameEntered;        ///< the first change of this launch has finished
    /// For tests, scripts and the cheat panel: the launch goes here, not where the saved game would lead.
    static inline ClassWide<std::optional<SceneId>> forcedFirstScene;
    static inline Event<> ForceOpeFinishAc;

    static void EnterScene(SceneId pScene);  ///< ignored while a change is running
    static void EnterScene(int pScene) { EnterScene(SceneId(pScene)); }
    static void EnterScene(const RoomVisit& visit);  ///< the same for a room that must know what it is entered for
    static bool inScene(SceneId scene) { return CurSceneIndex == int(scene); }
    static bool sceneStands(SceneId scene);  ///< its objects exist, though the loading screen may still cover them
    static Wait loadingOver();
    /// For a scene's manager in `onCreate`: when its scene was opened without the game around it, starts the game
    /// from its beginning, removes the manager and returns true.
    static bool restartsWithoutGame(Component& sceneManager);

    // Touches

    BIND(GameOperationControl, OperationControl);  ///< hears what touches no key
    BIND(Node, GlobalCameraGo);                    ///< holds the main screen and the touch surface
    static void SetOperateEnable(bool pEnable);
    static void SetGlobalCameraState(bool shown);

    // Queued popups and the keys of the main screen (game_manager_keys.cpp)

    static inline ClassWide<bool> EnableAutoPop;  ///< false: queued popups wait, here and in the yard
    static void AddPop(const ZubPopQue& pPop, bool pCanRepeat = false);
    void OnBtnClickEvent(const std::string& pName);
    static inline Ref<Node> GlodPopup;  ///< the open offer of cash, whoever has made it: the bar adds none of its own
    bool ProcessBackKeyEvent() override;

    // The main screen (game_manager_screen.cpp). The keys carry the names of their clicks; see `findKeys`.

    BIND(Node, TopBar_A, TopBar_BC);
    BIND(Node, RedPoint_Message, RedPoint_CarBarn, RedPoint_Login, RedPoint_CarKing, RedPoint_Task);
    BIND(Text, Text_GiftTime);
    Ref<Node> Btn_MessageBtn, Btn_CarMarket, Btn_Task, Btn_Daily, Btn_CarRefit, Btn_RefitRace, Btn_Drive, Btn_MainStore,
        Btn_GiftBtn;
    static constexpr int GiftDuration = 300;  ///< seconds of `GiftTimer` before the gift may show
    int GiftTimer = 0;
    Ref<GameSaleBtnItem> SaleBtnItem;

    static void CheckMessageCount();
    static bool showroomOpen();  ///< after the refit lesson, or with a car of five stars
    static void CheckCarsPort();
    static void SetCarMarketAnimEnable(bool pEnable);
    static void CheckRaceEnable();
    static void CheckUiState();  ///< after a level-up, too
    void CheckGiftBtn();
    void OnGetNewCarEvent(ZubEvents::Car pCar);

    /// Notes or coins scatter and "-num" floats up: from the middle of `Parent`, or from a place of the screen.
    static void ComCostMoneyParticle(Node* Parent, double num, std::optional<vec2> pWorldPos = {});
    static void ComCostGoldParticle(Node* Parent, double num, std::optional<vec2> pWorldPos = {});
    static void SaleBtnItemCreate(std::shared_ptr<MessageItem> CurMessage, Node* Parent, vec2 pWorldPos);
    static void SaleBtnItemDestory();

    // Pauses between interstitials (game_manager_ads.cpp). The game shows none, but keeps the times.

    static inline ClassWide<float> PageAdsTime_Interstitial, PageAdsTime_Rv;  ///< none before then, on the game clock
    static inline ClassWide<bool> PageAdsEnable{true};
    static int PageAdsDuration();     ///< seconds after an interstitial
    static int PageAdsDuration_RV();  ///< seconds after a rewarded video
    static void setPageAdsDuration(int seconds);
    static inline Saved<int> PageAdsAllCount{"PageAdsAllCountKey"};
    static bool ShouldShowPageAds() { return false; }
    static bool TryShowPageAds(int /*pCheckState*/, const std::string& /*pPlace*/) { return false; }

    // Life (game_manager.cpp)

    SETTING(float, BgMusicVolume, 0.2f);
    SETTING(std::string, TimeServer);  ///< address of the publisher's server
    SETTING(int, OldLv);               ///< level and experience of an old save, for the developer key I
    SETTING(float, OldExp);
    float CurExp = 0;
    int CurLv = 0;
    void StartRequestServerTime();  ///< only logs the answer

    void onCreate() override;
    void onFirstFrame() override;
    void onFrame() override;

private:
    void listen();
    static void restoreSoundOptions();
    void followSavedGame();
    Routine PrepareStartGame();
    void playMusic();
    void tickSecond();
    void runMessageClock();
    void answerDeveloperKeys();
    void onPaused(bool paused);
    void onQuit();

    Routine loadScene(SceneId target);
    Routine openWithProgress(std::string path, Ref<GameLoadingPopup> screen, float from, float share);
    Routine waitForCloud();
    Routine fillBar(Ref<GameLoadingPopup> screen);
    Routine waitForScene(Ref<GameLoadingPopup> screen);

    Routine OnRestartGameEvent(std::vector<std::string> pNames);
    Routine restartOnCloudSave();

    bool hudPopupFree() const;
    void answerTopBar(const std::string& key);
    void offerFuel();
    void openMarketLevels();
    Routine blinkFullBarn();

    void findKeys();
    void ringPhone(bool rings);

    void listenToAds();

    std::vector<ZubPopQue> m_PopQue;
    Ref<Node> SettingPopup, LevelTipPopup, DriveOilPopup;
    Tween phoneRinging;
    std::optional<double> restartsAt;  ///< the running change of scene takes the cloud's game, from this game time on
    bool m_ShouldShowPageAd = false;   ///< an interstitial holds the running change of scene
    float m_TimeCount = 0;             ///< seconds since the last tick
    float m_TimeSecond = 0;            ///< seconds since the manager was created
    double MessageTimer = 0;           ///< when the message timers run next, on the game clock
};
