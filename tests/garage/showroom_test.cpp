/*
 * Checks the showroom: camera and visitors, changing between stands, what stands earn, how they
 * are sold, and the tutorial steps that begin here. The tests write stands and cars in the
 * callback given to open or launch, and the scene then starts on that data. After that they act
 * through scripted taps or directly on the scene's manager and read the stands back. Stands are
 * shared game data, so they can be read before and after the scene as well.
 */
#include "core/cars/car_stock.h"
#include "core/scene_id.h"
#include "core/tutorial_steps.h"
#include "engine/device/services.h"
#include "engine/test/play_script.h"
#include "engine/ui/inspect.h"
#include "framework/game/game_manager.h"
#include "framework/paths/stroller.h"
#include "framework/popups/dialog_manager.h"
#include "garage/showroom/showroom_scene.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
CarRefitPort& stand(int index) { return Showroom::AllCarRefitPortDic().at(index); }

struct ShowroomGame : LaunchedGame {
    // The tests go on once m_InMoveCamAnim is true, whatever its name suggests; the flurry of taps
    // below waits for the same value before it checks the stand.
    void open(const std::function<void()>& prepare) {
        launch(SceneId::CarsPort, tutorialOver, prepare);
        playUntil([] { return room().m_InMoveCamAnim; });
        play(0.3);
    }
    // Valid only after the scene has been entered, since the instance is dereferenced unchecked.
    static GameCarsPortManager& room() { return *GameCarsPortManager::Instance; }
    // The stand is opened before a car is put on it, because stands may still be locked in a new
    // game.
    static void show(int index, const std::string& type) {
        stand(index).State = CarRefitPort::open;
        stand(index).putOn(*LoadedGame::ownCar(type, 5));
    }
};
struct ShowroomScene : testing::Test, ShowroomGame {
    void TearDown() override { EXPECT_EQ(faults(), 0); }
};
}

TEST_F(ShowroomScene, ShowsTheWholeCarFromEverySideOnEveryScreen) {
    open([] { show(0, "1004000"); });
    auto car = room().CarItem->findBelow<GameCarHandler>();
    // Three screens, 24 angles and the 8 corners of the box around the car. Only the left and
    // right edges are checked, not the height.
    for (vec2 pixels : {vec2(768, 1366), vec2(768, 1790), vec2(1024, 1366)}) {
        ui::setScreen(pixels);
        for (int yaw = 0; yaw < 360; yaw += 15) {
            room().CamYaw->yaw = float(yaw);
            // Takes the new angle at once instead of turning towards it, so a single frame is
            // enough.
            room().CamYaw->snap();
            frames(1);
            for (int corner = 0; corner < 8; ++corner) {
                vec3 seen = room().m_Camera->toScreen(toWorld(car->CarModelRoot, car->Shape().bounds.corner(corner)));
                ASSERT_TRUE(seen.x > 0 && seen.x < ui::screen().size.x) << pixels.y << " high, yaw " << yaw;
            }
        }
    }
}

TEST_F(ShowroomScene, DrawsVisitorsWhoWatchTheCarAndNeverStandBeforeTheCamera) {
    open([] { show(0, "1001000"); });
    // The largest distance of the camera from the middle over the pitches tried. Visitors have to
    // stand beyond it, whichever way the camera is turned.
    float circle = 0;  // of the camera, seen from above
    for (float pitch : {-7.f, 0.f, 16.f}) {
        room().CamYaw->pitch = pitch;
        room().CamYaw->snap();
        vec3 eye = worldPosition(&room().m_Camera->node());
        circle = std::max(circle, glm::length(vec2(eye.x, eye.z)));
    }
    ASSERT_FALSE(Stroller::all().empty());
    for (Stroller* each : Stroller::all()) {
        vec3 place = worldPosition(&each->node());
        EXPECT_GT(glm::length(vec2(place.x, place.z)), circle);
        // Compares the way a visitor faces with the way to the middle; 0.95 allows about 18
        // degrees between them.
        EXPECT_GT(glm::dot(forwardOf(&each->node()), -glm::normalize(place)), 0.95f);
        EXPECT_EQ(each->node().scale, vec3(1));
    }
    EXPECT_EQ(playScript(*this, "tap SoldOuBtn \n wait reachable SelectYesBtn \n wait 0.5"), "");
    for (Stroller* each : Stroller::all())
        EXPECT_EQ(each->node().scale, vec3(0)) << "nobody pays to see an empty floor";
}

TEST_F(ShowroomScene, EndsAnyFlurryOfTapsWithTheCarOfItsStand) {
    open([] {
        show(0, "1001000");
        show(1, "1012000");
        // At least stand 2 stays without a car, so the taps can end on an empty stand too.
        show(int(Showroom::AllCarRefitPortDic().size()) - 1, "1017000");
    });
    // The fixed seed repeats the same taps on every run.
    Random luck(3);
    for (int round = 0; round < 12; ++round) {
        for (int tap = luck.whole(2, 6); tap > 0; --tap) {
            // The first draw picks the kind of tap. For a step to a neighbour, a draw of 0 becomes
            // -1 and a draw of 1 becomes +1. The few frames after it let the next tap fall into a
            // movement that is still running.
            luck.whole(0, 2) ? room().SelectNextCar(luck.whole(0, 2) * 2 - 1) : room().SelectSeatCar(luck.whole(0, 3));
            frames(luck.whole(1, 40));
        }
        ASSERT_TRUE(playUntil([] { return room().m_InMoveCamAnim; }));
        CarPtr car = room().stand().Car();
        ASSERT_EQ(playScript(*this, "expect stand " + (car ? car->Type : "empty")), "");
    }
}

TEST_F(ShowroomScene, FreesEveryStandWhoseCarIsGoneAndKeepsItsGold) {
    open([] {
        show(2, "1001000");
        // The gold outlives the car: these 40 are doubled by the key below, which gives the 80
        // expected at the end.
        stand(2).EarningsPrice = 40;
        CarStock::remove(stand(2).Car());
    });
    EXPECT_EQ(stand(2).State, CarRefitPort::open);
    EXPECT_EQ(stand(1).State, CarRefitPort::locked);
    EXPECT_EQ(playScript(*this, "tap BtnRvDoubleEarning"), "");
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 80);
}

TEST_F(ShowroomScene, PutsRightWhatASaveSaysOfCarsAndStands) {
    CarPtr marked;
    open([&] {
        show(0, "1001000");
        // Contradictions for the start to settle: stand 1 claims the car of stand 0, stand 2 shows
        // a car it does not have, and stand 3 has state 7. The car marked as shown stands nowhere.
        // The first stand keeps its car, the other three become open and the mark is taken back.
        stand(1).State = stand(2).State = CarRefitPort::showing;
        stand(1).CarKey = stand(0).CarKey.get();
        stand(3).State = 7;
        marked = LoadedGame::ownCar("1012000", 5);
        marked->IsShow = true;
    });
    EXPECT_EQ(stand(0).State, CarRefitPort::showing);
    for (int freed : {1, 2, 3}) EXPECT_EQ(stand(freed).State, CarRefitPort::open) << freed;
    EXPECT_FALSE(marked->IsShow) << "or it could never be chosen again";
    EXPECT_TRUE(stand(0).Car()->IsShow);
}

TEST_F(ShowroomScene, AStandWithinReachIsForSaleAndNoLongerFromSomeLevelOn) {
    // At this level stand 1 is for sale, while stand 2 still shows its lock.
    open([] { LoadedGame::reachLevel(4); });
    EXPECT_EQ(playScript(*this, "tap RightBtn \n wait shown ForSale \n expect gone CarLockTitleTxt"), "");
    EXPECT_EQ(playScript(*this, "tap RightBtn \n wait shown CarLockTitleTxt \n expect gone ForSale"), "");
}

TEST_F(ShowroomScene, LeavesTheKeysOfTheMarketsCardsAlone) {
    open({});
    // The card has a RightBtn of its own, so the path names the popup. Had the showroom listened
    // to that key, the selected stand would no longer be 0.
    EXPECT_EQ(playScript(*this, "tap SelectYesBtn \n tap GotoCurListBtn \n tap GameCurViewPopup/RightBtn"), "");
    EXPECT_EQ(Showroom::SelectIndex, 0);
}

TEST_F(ShowroomScene, TheOtherGroupPaysOnTheSpot) {
    open([] { LoadedGame::reachLevel(4); });
    GameData::Abtest_GP_ABCTest = 1;
    // The first try lacks the gold and must lead to the popup that says so. The second starts with
    // 7 more than the price, and exactly those 7 must remain.
    float price = float(stand(1).spaceGld.Money);
    EXPECT_EQ(playScript(*this, "tap RightBtn \n tap UnLockBtn \n wait popup GameCurrencyNotEnoughPopup \n back"), "");
    ZubKeys::SetCurrency("Gold", price + 7);
    EXPECT_EQ(playScript(*this, "tap UnLockBtn \n wait reachable SelectYesBtn"), "");
    EXPECT_EQ(ZubKeys::GetCurrency("Gold"), 7);
}

TEST_F(ShowroomScene, TheHiddenVideoBoostsTheCarAndTheHandFindsTheWayOut) {
    open([] { show(0, "1028000"); });
    std::string plainRate = room().EarningsTxt->text;
    EXPECT_FALSE(room().BtnRv->node().shown());
    // The key is hidden at the start, so the test shows it by hand to be able to tap it.
    room().BtnRv->node().show();
    EXPECT_EQ(playScript(*this, "tap BtnRv \n expect gone BtnRv"), "");
    EXPECT_TRUE(stand(0).Car()->IsEarnRV);
    EXPECT_NE(room().EarningsTxt->text, plainRate);

    GameCarsPortManager::CurHandTipAc();
    EXPECT_EQ(playScript(*this, "wait shown ComHandTip \n tap BackBtn \n wait scene CarsSell"), "");
}

TEST_F(ShowroomScene, StandsEarnWhileTheMainScreenIsOffAndNotWhileTheGameIsAway) {
    launch(SceneId::CarsSell, tutorialOver, [] { show(0, "1028000"); });
    GameManager::SetGlobalCameraState(false);
    // Clears what has been earned up to here, so that the sum below counts only the 10.1 seconds
    // of play, which hold two steps.
    Showroom::collect();
    play(10.1);
    float twoSteps = 2 * Showroom::stepOf(*stand(0).Car());
    EXPECT_FLOAT_EQ(Showroom::Earnings(), twoSteps);
    world.appPaused(true);
    // Pausing stores how far the current step has come, so the rest of it is not lost.
    EXPECT_EQ(stand(0).EarningTimer, stand(0).secondsIntoStep);
    // The clock moves on only while the app is paused; those three hours must add nothing.
    now = now + 3 * hours;
    world.appPaused(false);
    EXPECT_FLOAT_EQ(Showroom::Earnings(), twoSteps);
}

TEST(ShowroomLesson, GoesByWhatThePlayerHas) {
    // Each row holds the step on entry, a car that is owned, a car on stand 0 and the step
    // expected after. A car already on the stand moves the lesson on to refitKey, while refitKey
    // with the car not yet on a stand goes back to the showroom step.
    const struct {
        int step;
        const char *owned, *posing;
        int stepThen;
    } cases[] = {
        {85000, "1012000", "", TutorialStep::over},
        {TutorialStep::showroom, "", "", TutorialStep::over},
        {TutorialStep::showroom, "1034000", "", TutorialStep::over},
        {TutorialStep::showroom, "1017000", "", TutorialStep::showroom},
        {TutorialStep::showroom, "", "1012000", TutorialStep::refitKey},
        {TutorialStep::refitKey, "1012000", "", TutorialStep::showroom},
    };
    for (auto& each : cases) {
        SCOPED_TRACE(formatText("{0}, {1}, {2}", each.step, each.owned, each.posing));
        ShowroomGame game;
        game.launch(SceneId::CarsPort, each.step, [&] {
            // Matches no car, as the cases that end the tutorial show. Where the lesson goes on,
            // it has to replace this key with that of a real car.
            GameData::FtueCar_86000 = "77";
            if (*each.owned) LoadedGame::ownCar(each.owned, 5);
            if (*each.posing) game.show(0, each.posing);
        });
        game.play(3);
        EXPECT_EQ(GameData::CurFtueStep, each.stepThen);
        EXPECT_EQ(ZubDialogManager::hasPopup(), each.stepThen != TutorialStep::over);
        EXPECT_EQ(CarStock::find(GameData::FtueCar_86000) != nullptr, each.stepThen != TutorialStep::over);
    }
}

TEST(ShowroomScreens, HaveRoomForEveryWord) {
    for (const char* language : {"de", "ru", "fr", "ja"}) {
        ShowroomGame game;
        // Set before the game opens, so the scene starts in this language.
        deviceServices().language = language;
        game.open([&] {
            game.show(0, "1017000");
            stand(0).EarningsPrice = 1234567;
            stand(1).State = CarRefitPort::open;
        });
        // Proves that the texts are translated; otherwise the English ones would pass in every
        // language.
        ASSERT_NE(game.room().BackBtn->parent()->findNode("ClickEarningBtn")->findBelow<Text>()->words(), "COLLECT");
        // Looks in turn at a stand with a car and a large sum, an open one and a locked one.
        for (int state = 0; state < 3; ++state) {
            for (auto& flaw : ui::flaws(world().scene())) ADD_FAILURE() << language << ": " << flaw;
            game.room().SelectNextCar(1);
            game.play(1.5);
        }
        // The scene entered next shows the current car, so it has to be set first.
        GameData::CurCar = CarStock::makeKing(*CarKingGld::find("1017000", 100));
        game.enter(SceneId::CarsShow);
        for (auto& flaw : ui::flaws(world().scene())) ADD_FAILURE() << language << ": " << flaw;
    }
}
