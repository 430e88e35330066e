/*
 * Drives the game from its first scene through titles, consents, scene changes and quitting, and
 * checks what a player would see and hear. A typical test sets saved values and static fields,
 * brings the game up with launch, launchToTitle or openScene, and lets simulated time run with
 * play or frames. Then it reads the scene name, the sounds, the counted events and the static
 * state of the game classes. Fields that a launch reads must be set before it, and what a scene
 * change causes shows only after time has been played.
 */
#include "core/cars/repair.h"
#include "core/garage/rent.h"
#include "core/market/market.h"
#include "core/rewards/rewards.h"
#include "core/scene_id.h"
#include "engine/device/http.h"
#include "engine/device/sound.h"
#include "engine/ui/canvas/sprite_pixels.h"
#include "engine/ui/widgets/image.h"
#include "framework/analytics/event_recorder.h"
#include "framework/game/first_scene.h"
#include "framework/game/loading_screen.h"
#include "framework/popups/dialog_manager.h"
#include "framework/shell_fixture.h"
#include "framework/start/start_up.h"
#include <set>

using Launch = ShellTest;

TEST_F(Launch, TheTitleWaitsForTheStartKeyAndThenTheYardOpens) {
    game.launchToTitle();
    // The title has no time limit of its own: after ten seconds it is still loading and the tune
    // still plays.
    game.play(10);
    EXPECT_TRUE(*GameManager::InLoading);
    EXPECT_TRUE(sounds().audible("_Sounds/bgm_001"));
    EXPECT_TRUE(game.tap("StartBtn"));
    game.frames(2);

    EXPECT_TRUE(*GameManager::GameEntered);
    EXPECT_EQ(game.world.sceneName(), "CarsSell");
    EXPECT_FALSE(*GameManager::EnableAutoPop) << "nothing pops up before the tutorial has begun";
    EXPECT_EQ(GameData::Abtest_GP_ABCTest, 0);
    for (auto event :
         {"Game_first_start", "AbtestGroup_a", "Game_loading", "Game_start", "af_init_first", "af_login_first"})
        EXPECT_EQ(game.eventsSent(event), 1) << event;
    // Counted apart from the loop above, because a first launch sends this event twice and the
    // others once.
    EXPECT_EQ(game.eventsSent("af_init"), 2);
}

TEST_F(Launch, AReturningPlayerIsNotReportedAsNewAndKeepsTheOptions) {
    // A stored 0 marks the first start as already reported, so it has to be in the store before
    // the launch reads it.
    keyStore().setInt("Game_first_start", 0);
    // With the install one day back this counts as the second day, hence the single af_login2day
    // below.
    GameData::InstallTime = game.now + -days;
    GameData::EnableBgMusic = false;
    game.launch();
    EXPECT_EQ(game.eventsSent("Game_first_start"), 0);
    EXPECT_EQ(game.eventsSent("af_login2day"), 1);
    EXPECT_FALSE(sounds().audible("_Sounds/bgm_001"));
}

TEST_F(Launch, TheConsentsAreAskedOneAfterTheOtherBeforeAnythingElse) {
    game.world.openScene("_Scene/Init");
    // Destroying a popup ends its question and lets the start go on to the next. While either one
    // is open the tune plays already, but the first start is not reported yet.
    for (auto question : {"GameAgePpTosPopup", "GamePersonalAdsPopup"}) {
        game.play(2);
        EXPECT_TRUE(sounds().audible("_Sounds/bgm_001"));
        EXPECT_EQ(game.eventsSent("Game_first_start"), 0);
        game.world.scene().findNode(question)->destroy();
    }
    EXPECT_TRUE(game.playUntil([] { return bool(GameManager::Instance); }, 0.5));
    game.play(2);
    EXPECT_EQ(sounds().timesStarted("_Sounds/bgm_001"), 1) << "the main screen lets the title's tune go on";
    // The one voice that the title started is still the first in the list; the main screen only
    // gives it its own volume.
    EXPECT_EQ(sounds().voices().at(0).volume, GameManager::Instance->BgMusicVolume);
}

TEST_F(Launch, OpeningTheFirstSceneAgainRepeatsNoSetUp) {
    game.launch();
    game.world.openScene("_Scene/Init");
    game.play(2);
    // findAll counts over the whole tree from the root, so a second controller or manager made by
    // the second opening would show up as 2.
    EXPECT_EQ(game.world.root().findAll<ZubMainController>().size(), 1u);
    EXPECT_EQ(game.world.root().findAll<GameManager>().size(), 1u);
    EXPECT_EQ(GameData::SessionNum, 1);
}

TEST_F(Launch, BackEndsAreCreatedOnceEachAndBeforeTheServicesLookForThem) {
    game.addFile(
        "Services.xml",
        R"(<node code="ZubMainController ZubAnalysisManager" LoadPrefabs="" PreLoadPrefabs="Ads_Prefab|None"/>)");
    // Both templates exist, so when Publisher_Prefab is absent from the result it is because of
    // its false flag and not for want of a file.
    for (auto path : {"Ads_Prefab.xml", "Publisher_Prefab.xml"}) game.addFile(path, "<node/>");
    auto& platform = PlatformConfig::Instance();
    // The ads back end is called for twice, by PreLoadPrefabs and by entry 110, and still has to
    // come out once.
    platform.SdkConfigDic = {{"100", {SDK_Type::Publisher, false}}, {"110", {SDK_Type::Ads, true}}};
    platform.FileHandlers = {{.Prefab = "DefaultAnalysisPrefab"}};

    std::vector<std::string> created;
    for (auto& child : createTemplate("Services")->children()) created.push_back(child->name);
    EXPECT_EQ(created, (std::vector<std::string>{"Ads_Prefab", "DefaultAnalysisPrefab"}));
    // The service and its back end come from the same template. The event arrives only if the back
    // end was there when the service looked for it, and arrives once only if it was not registered
    // twice.
    Analytics::SendEvent("hello");
    EXPECT_EQ(game.eventsSent("hello"), 1);
}

TEST_F(Launch, ComingBackCountsTheAbsenceOnlyInTheYard) {
    game.launch();
    for (auto [scene, offers] : {std::pair{SceneId::Repair, 0}, {SceneId::CarsSell, 1}}) {
        game.enter(scene);
        // Cleared in each round, so that a value from the scene before cannot pass for this one's.
        Rewards::tSpane = 0;
        game.world.appPaused(true);
        // Only the clock moves during the pause and no frame runs. On return the hour is counted
        // in the yard (1 * hours) and dropped in the repair scene (0 * hours).
        game.now = game.now + hours;
        game.world.appPaused(false);
        EXPECT_EQ(Rewards::tSpane, offers * hours);
    }
}

TEST_F(Launch, TheSavedGameChoosesTheFirstScene) {
    GameData::InitGame();
    auto car = std::make_shared<CarData>();
    // The only car of the save. A row that names "10001" as its lesson car finds it, while "77"
    // finds nothing.
    GameData::SaveData->AllCarDic["10001"] = car;
    // One row is a saved state and the scene it must lead to. The step can outweigh the car: at
    // 19999 a car in repair still leads to BuyScene, at 20000 it leads to Repair. At 90000 with no
    // car in repair the lesson car decides: "10001" gives Repair in refit mode, "77" gives
    // CarsPort.
    struct Case {
        int step;
        bool carInRepair;
        const char* lessonCar;
        SceneId scene;
        int mode = Repair::repair;
    } cases[] = {
        {0, false, "", SceneId::CarsSell},       {19999, true, "", SceneId::BuyScene},
        {20000, true, "", SceneId::Repair},      {30000, false, "", SceneId::CarsSell},
        {86000, false, "", SceneId::BuyScene},   {87999, true, "", SceneId::Repair},
        {88000, false, "", SceneId::CarsSell},   {89000, false, "", SceneId::CarsPort},
        {89000, true, "", SceneId::Repair},      {90000, true, "10001", SceneId::Repair},
        {100000, true, "", SceneId::Repair},     {90000, false, "10001", SceneId::Repair, Repair::refit},
        {90000, false, "77", SceneId::CarsPort},
    };
    for (auto& each : cases) {
        SCOPED_TRACE(each.step);
        GameData::CurFtueStep = each.step;
        GameData::FtueCar_86000 = each.lessonCar;
        // The car and the mode start from values that no Repair row expects, so leftovers of the
        // row before cannot make a check pass.
        GameData::CurCar = nullptr;
        Repair::CurSceneType = Repair::show;
        car->InRepair = each.carInRepair;
        RoomVisit first = firstVisit();
        EXPECT_EQ(first.scene, each.scene);
        // The mode and the car are compared only after prepare, which has to run for a visit
        // before its scene can rely on them.
        first.prepare();
        if (each.scene != SceneId::Repair) continue;
        EXPECT_EQ(Repair::CurSceneType, each.mode);
        // CurCar must be the very object held in the save, not a copy with equal values. Rows
        // below 90000 make no claim about it.
        if (each.step >= 90000) EXPECT_EQ(GameData::CurCar, car);
    }
}

TEST_F(Launch, AChangeOfScenePassesTheEmptyOneLastsThreeSecondsAndIgnoresASecondWish) {
    addBarePopup("Bare");
    game.launch(SceneId::CarsSell, 86000);
    // Both popups come from one template and differ only in the flag: the one made with true
    // belongs to the scene and goes with it, the other outlives the change.
    auto lasting = openPopup("Bare"), ofTheScene = ZubDialogManager::CreateNewDialog("Bare", true);
    GameManager::EnterScene(SceneId::BuyScene);
    // This wish comes while the first change is under way and is dropped, so Repair must not turn
    // up in the list of scenes below.
    GameManager::EnterScene(SceneId::Repair);
    EXPECT_FALSE(*GameManager::EnableAutoPop);

    std::vector<std::string> scenes;
    double start = game.world.clocks.game;
    // The condition is asked again and again while time runs and notes a scene name only when it
    // differs from the last one. This catches the short stay in Empty and also shows that no scene
    // is entered twice.
    game.playUntil([&] {
        if (scenes.empty() || scenes.back() != game.world.sceneName()) scenes.push_back(game.world.sceneName());
        return !GameManager::InLoading;
    });
    EXPECT_EQ(scenes, (std::vector<std::string>{"CarsSell", "Empty", "BuyScene"}));
    // Measured on the game clock from the wish to the end of loading; anything from 3.35 to 3.55
    // passes.
    EXPECT_NEAR(game.world.clocks.game - start, 3.45, 0.1);
    EXPECT_EQ(Market::CurLevel, "1012000");
    EXPECT_TRUE(*GameManager::EnableAutoPop);
    // A reference to a popup turns false once the popup is destroyed.
    EXPECT_TRUE(lasting);
    EXPECT_FALSE(ofTheScene);
}

TEST_F(Launch, ThePicturesOfTheDriftingStreetOverlapAndShowTheSameThere) {
    game.launch();
    GameManager::EnterScene(SceneId::Repair);
    game.play(0.5);
    Node* street = game.world.root().findNode("MoveRoot").get();
    std::vector<Ref<Image>> pictures;
    for (Node* piece : street->childList()) pictures.push_back(piece->findBelow<Image>());
    // The loop below reads the pictures 0 to 2, so the test has to stop here if there are fewer.
    ASSERT_GE(pictures.size(), 3u) << "both joints";
    for (size_t right = 1; right < 3; ++right) {
        Ref<Image> from = pictures[right - 1], to = pictures[right];
        // Only at its native size is one unit of the layout one pixel, and the sum below turns
        // distances into pixel columns.
        ASSERT_EQ(from->extent.x, from->nativeSize().x);
        float apart = street->childList()[right]->position.x - street->childList()[right - 1]->position.x;
        // Width less distance gives the shared columns: a picture 1000 wide whose neighbour begins
        // 980 further on shares 20 with it.
        int shared = int(std::round(from->extent.x - apart));
        ASSERT_GT(shared, 0) << "no columns to compare";

        Picture left = sprites::pixelsOf(*from->shown()), next = sprites::pixelsOf(*to->shown());
        constexpr int rows = 20;  // together, for each picture has its own grain
        // Whole bands of 20 rows only. A picture 50 rows high is compared at 0 and 20, and its
        // last 10 rows are left out.
        for (int top = 0; top + rows <= left.height; top += rows) {
            glm::vec4 difference(0);
            for (int y = top; y < top + rows; ++y)
                for (int x = 0; x < shared; ++x)
                    difference += glm::vec4(left.pixels[(y + 1) * left.width - shared + x]) -
                                  glm::vec4(next.pixels[y * next.width + x]);
            EXPECT_LT(glm::length(difference) / float(rows * shared), 20) << "joint " << right << ", row " << top;
        }
    }
}

TEST_F(Launch, ASceneHoldsTheLoadingScreenButNotForEver) {
    game.launch();
    // The scene asks for the loading screen to stay, and nothing here ever takes that back, so
    // only the loading screen's own limit can end the wait.
    ZubEvents::SceneLoadAc.add(&listener, [](SceneId) { GameManager::WaitSceneInit = true; });
    GameManager::EnterScene(SceneId::Repair);
    game.frames();
    EXPECT_FALSE(game.tap("SettingBtn")) << "touches stop before the screen has swept in";
    // The two waits enclose the limit: still loading after 290 seconds, over after 302.
    game.play(290);
    EXPECT_TRUE(*GameManager::InLoading);
    game.play(12);
    EXPECT_FALSE(*GameManager::InLoading);
}

TEST_F(Launch, TheCloudIsWaitedForBeforeTheSceneLoads) {
    game.launch();
    GameManager::WaitDataSync = 1;
    GameManager::EnterScene(SceneId::Repair);
    game.play(1);
    // The change stops in the empty scene for as long as WaitDataSync is set; the scene before is
    // already gone by then.
    EXPECT_EQ(game.world.sceneName(), "Empty");
    GameManager::WaitDataSync = 0;
    game.play(0.2);
    EXPECT_EQ(game.world.sceneName(), "Repair");
}

TEST_F(Launch, TheWorkshopHasATuneOfItsOwn) {
    const std::string yard = "_Sounds/bgm_001", workshop = "_Sounds/BgMusic_001";
    game.launch(SceneId::Repair);
    EXPECT_TRUE(sounds().audible(workshop));
    game.enter(SceneId::CarsSell);
    EXPECT_FALSE(sounds().audible(workshop));
    game.enter(SceneId::BuyScene);
    EXPECT_TRUE(sounds().audible(yard));
    // A third start would mean that the tune broke off between yard and market instead of playing
    // on.
    EXPECT_EQ(sounds().timesStarted(yard), 2) << "the title's, and one for yard and market";
}

TEST_F(Launch, ARaceHasNoMusicAndTheWayBackBringsItAgain) {
    game.launch();
    game.enter(SceneId::CarRace);
    EXPECT_FALSE(sounds().audible("_Sounds/bgm_001"));
    EXPECT_TRUE(ui::input().multiTouch);
    EXPECT_FALSE(ui::isVisible("BtnMainStoreGold"));
    game.enter(SceneId::CarsSell);
    EXPECT_TRUE(sounds().audible("_Sounds/bgm_001"));
}

TEST_F(Launch, AMissingSceneLeadsToTheYard) {
    // Starting in the market makes sure that ending up in the yard is a move and not just staying
    // put.
    game.launch(SceneId::BuyScene);
    game.enter(SceneId(42));
    EXPECT_TRUE(GameManager::inScene(SceneId::CarsSell));
    EXPECT_EQ(game.world.sceneName(), "CarsSell");
}

TEST_F(Launch, TipsRepeatOnlyAfterAllTen) {
    std::set<std::string> tips;
    for (int screen = 0; screen < 10; ++screen)
        tips.insert(create<GameLoadingPopup>("_Popup/GameLoadingPopup")->TipText->text);
    // The set swallows duplicates, so a size of ten proves that ten screens in a row had ten
    // different tips. The eleventh then has to be one of them.
    EXPECT_EQ(tips.size(), 10u);
    EXPECT_TRUE(tips.contains(create<GameLoadingPopup>("_Popup/GameLoadingPopup")->TipText->text));
}

TEST_F(Launch, QuittingStoresTheTimeAndWritesTheEvents) {
    game.launch();
    game.play(5);
    game.world.appQuit();
    // No time is played after quitting, so the stored time and the present one must be exactly
    // equal.
    EXPECT_EQ(GameData::OfflineTime.get(), GameData::NowTime());
    EXPECT_TRUE(Rent::OfflineTimeInited());
    std::string log;
    ASSERT_TRUE(savedFiles().read(AnalyticsRecorder::fileName, log));
    // Read after quitting, so that it is the same total that went into the event.
    std::string seconds = std::to_string(GameData::TotalTime);
    // The event has to be the very last line of the file, closed by its line break; the duration
    // is written as a string, not as a number.
    EXPECT_TRUE(log.ends_with(R"("name":"af_app_end","values":{"af_duration":")" + seconds + "\"}}\n")) << log;
}

TEST_F(Launch, AFailureAtTheStartIsShown) {
    game.world.openScene(scenePath(SceneId::Init));
    game.frames(3);
    auto notice = game.world.scene().findNode("InitFailedUi");
    // The notice is part of the scene from the start and merely hidden; the failure event only
    // switches it on.
    EXPECT_FALSE(notice->shown());
    ZubEvents::InitGameFailedAc("store", "unreachable");
    EXPECT_TRUE(notice->active());
}

TEST_F(Launch, NoAnswerOfTheTimeServerHarmsTheGame) {
    game.launch();
    int asked = 0;
    // A plausible time, one far too large, one far below zero, broken JSON and an empty body, all
    // with status 200, so that only the body can tell a bad answer.
    for (std::string body : {R"({"server_timestamp":"1700000000"})", R"({"server_timestamp":"99999999999999"})",
                             R"({"server_timestamp":"-99999999999"})", "[", ""}) {
        http().server = [&](const HttpRequest& request) {
            // Other requests get the same body but are not counted; the comparison adds 1 only for
            // the address of the time.
            asked += request.url.ends_with("/api/v1/init/time");
            return HttpResponse{HttpResponse::Outcome::answered, 200, body};
        };
        GameManager::Instance->StartRequestServerTime();
        game.frames(3);
    }
    // One request for each body: a bad answer neither stops the next request nor causes a repeat
    // within the three frames.
    EXPECT_EQ(asked, 5);
}
