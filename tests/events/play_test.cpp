/*
 * Plays the yard's timed events through scripted taps and a clock that the tests move, and checks
 * what is shown and what is stored. The suite names are aliases of one fixture, which opens the
 * yard at a given level and expects no faults after each test. A script gives an empty string when
 * its steps went through, so its result is compared with "". playUntil runs the game until a
 * condition holds or its seconds are over, and several tests use that condition to collect what
 * they see on the way.
 */
#include "core/activities/goal_events.h"
#include "core/activities/refuel.h"
#include "core/activities/trophy.h"
#include "core/scene_id.h"
#include "events/event_game.h"
#include "events/fireworks/launcher.h"
#include "events/trophy/bullet_screen.h"
#include "framework/currency/sale_cheer.h"
#include "framework/game/game_manager.h"
#include "framework/guide/guide_turn.h"
#include "framework/guide/speech_popup.h"
#include "selling/passing_cars.h"
#include "support/yard_traffic.h"
#include <set>

namespace {
using MayDay = EventGame;

TEST_F(MayDay, CountsOneDayAtATimeAndKeepsItsClaims) {
    openAt(8);
    auto finishRaces = [](int count) {
        while (count--) ZubEvents::CarRaceEndAc("Competition", 4);
    };
    finishRaces(4);
    for (int car = 0; car < 5; ++car) ZubEvents::BuySceneGetCarAc(nullptr);
    ASSERT_EQ(script("tap Game20220501TaskBtn/KeyLook \n tap TaskItems[0]/GetBtn \n tap CollectBtn"), "");
    EXPECT_EQ(gold(), 51000);

    now = now + days;
    // Had yesterday's four races been kept, this one would make "5/5" instead of "1/5". The claim
    // on the first task, however, has to survive the change of day.
    finishRaces(1);
    EXPECT_EQ(script(R"(wait text TaskItems[1]/ProgressText "1/5"
                        expect shown TaskItems[0]/FinishUi and gone GetBtn)"),
              "");
    EXPECT_EQ(MayDayEvent::GainCarNum, 0);
}

TEST_F(MayDay, InItsOwnWeekAVideoWinsTodaysWallpaperAndAMissedOneIsMadeUpFor) {
    addSheet("特殊活动", "活动名称,开启时间,结束时间,等级限制,生成入口,生成弹窗,父级索引\n"
                         "20220501为打工人打call,2024/03/05 08:00:00,2024/03/12,1,_Popup/Game20220501TaskBtn,"
                         "Game20220501TaskPopup,1\n");
    // The sheet has to be added before the yard opens, so that the event runs by these dates.
    openAt(1);
    // Neither a video under the event's own key nor one reported with false may light the red
    // point; the one reported with true under another key does.
    ZubEvents::rewardVideoResultEvent({.rvItemId = MayDayEvent::RvKey}, true);
    ZubEvents::rewardVideoResultEvent({.rvItemId = "other"}, false);
    EXPECT_EQ(script("wait 0.1 \n expect gone RedPointUi"), "");
    ZubEvents::rewardVideoResultEvent({.rvItemId = "other"}, true);
    ASSERT_EQ(script(R"(wait shown RedPointUi
                        tap KeyLook
                        wait text TaskSubItems[1]/DateText "3/6" and shown TaskSubItems[1]/GrayUi and gone PostGetUi
                        tap TaskSubItems[0]/GetBtn
                        tap CollectBtn
                        wait gone RedPointUi
                        clock +2d
                        wait shown RedPointUi and shown TaskSubItems[1]/ReplaceUi and gone GetBtn
                        tap RvBtn
                        tap CollectBtn
                        expect gone PostGetUi and gone RedPointUi)"),
              "");
    // Skin 1 was won on the first day and skin 2 made up for after the clock moved on by two days.
    // The third day's own skin stays locked, as no other video was reported that day.
    for (int skin = 1; skin <= 5; ++skin) EXPECT_EQ(GameData::GetDialogSkinUnlockState(skin), skin <= 2) << skin;
    EXPECT_EQ(GameData::HaveNewDialogSkin, 2);
}

using Trophy = EventGame;

TEST_F(Trophy, CommentsComeInWavesMinutesApartHoweverOftenTheYardIsEntered) {
    openAt(5);
    enter(SceneId::CarsSell);
    enter(SceneId::CarsSell);
    auto& flying = BulletScreenControl::Instance->UseBulletScreenItems;
    for (int wave = 0; wave < 3; ++wave) {
        // Nothing may fly for 45 seconds, then a wave must come within 140 more, so the pause
        // lasts between 45 and 185 seconds.
        EXPECT_FALSE(playUntil([&] { return !flying.empty(); }, 45));
        ASSERT_TRUE(playUntil([&] { return !flying.empty(); }, 140));
        std::set<BulletScreenItem*> seen;
        // Comments enter and leave at different times, so each look adds those in the air to the
        // set, which counts an item once. The result is not checked here: a wave that still flew
        // after 20 seconds would fail the quiet check of the next round.
        playUntil(
            [&] {
                for (auto& item : flying) seen.insert(item.get());
                return flying.empty();
            },
            20);
        EXPECT_GE(seen.size(), 3u);
        EXPECT_LE(seen.size(), 5u);
    }
}

TEST_F(Trophy, NoTwoCommentsOfAWaveSayTheSame) {
    openAt(5);
    for (int visit = 0; visit < 6; ++visit) {
        // Set again before each entry; the wave is then expected within 10 seconds instead of
        // minutes.
        TrophyEvent::ShowSelfContent = true;
        enter(SceneId::CarsSell);
        auto& flying = BulletScreenControl::Instance->UseBulletScreenItems;
        ASSERT_TRUE(playUntil([&] { return !flying.empty(); }, 10));
        playUntil(
            [&] {
                // Built afresh at each look, so it compares the comments that fly together. Four
                // of them with two alike would give 3 words against 4.
                std::set<std::string> words;
                for (auto& item : flying) words.insert(item->BulletScreenText->text);
                EXPECT_EQ(words.size(), flying.size()) << "visit " << visit;
                return flying.empty();
            },
            20);
    }
}

TEST_F(Trophy, AfterTheEventOnlyAStatueThatWasWonStays) {
    openAt(5);
    EXPECT_EQ(script("expect shown Stone \n clock 2099/12/30 00:00:01 \n wait gone ModelWorkerStatue"), "");
    GameData::SetModelWorkerStatueFinish();
    // During the event, after it and during it again: the won statue stays, and the single child
    // shows that no second one is put on top when the event returns.
    for (const char* time : {"2026/05/01 10:00:00", "2099/12/30 00:00:01", "2026/05/01 10:00:00"}) {
        EXPECT_EQ(script(std::string("clock ") + time + "\n wait 1.1 \n expect shown Gilded and gone Stone"), "");
        EXPECT_EQ(yard().Trophy_001->childList().size(), 1u) << time;
    }
}

using Refuel = EventGame;

TEST_F(Refuel, NoHungryCarDrivesIntoAnother) {
    openAt(15);
    auto& road = *yard().node().findBelow<PassingCars>();
    int met = 0;
    for (int refuel = 0; refuel < 8; ++refuel) {
        // The growing wait, 0 to 7 seconds, lets each refuel meet the passing cars at another
        // point of their way.
        ASSERT_EQ(script("clock +5m \n tap HungryBtn \n wait text \"0%\" \n wait " + std::to_string(refuel)), "");
        ASSERT_EQ(script("press TapHander \n wait value Activiy20220501workercall " + std::to_string(refuel + 1) +
                         "\n release"),
                  "");
        for (int frame = 0; frame < 400; ++frame) {
            // Traffic enters at frame 0, 60, 120 or 180, depending on the refuel; the sixth, with
            // refuel 5, gets frame 60.
            if (frame == 60 * (refuel % 4)) sendIn(3);
            if (frame == 300) sendAway(3);
            frames(1);
            ASSERT_FALSE(vehiclesMeet()) << "refuel " << refuel << ", frame " << frame;
            met += road.passing && vehiclesInYard().size() > 2;
        }
    }
    // Makes sure that the test saw real traffic: in more than 100 of the 3200 frames a car was
    // passing while over two vehicles were in the yard.
    EXPECT_GT(met, 100);
}

TEST_F(Refuel, AThumbThatHoldsTheTabletIsNoHindrance) {
    openAt(15);
    ASSERT_EQ(script("tap HungryBtn \n wait text \"0%\" \n wait reachable TapHander"), "");
    const vec2 onScene{20, 900}, onKey = ui::pointAt(ui::placeOf(world.root().findNode("RecycleCarBtn")));
    // One thumb rests on the scene and one on a button. Neither may fill the tank, which the
    // script checks by "0%" before it presses.
    for (int thumb : {1, 2}) ui::finger(thumb == 1 ? onScene : onKey, true, thumb);
    ASSERT_EQ(script("wait 0.2 \n expect text \"0%\" \n press TapHander \n wait 0.5"), "");
    // Lifting this thumb must not end the press on TapHander, which is still held while the refuel
    // completes. Thumb 2 stays down to the end.
    ui::finger(onScene, false, 1);
    EXPECT_EQ(script("wait value Activiy20220501workercall 1 within 2"), "");
}

TEST_F(Refuel, TheCameraFollowsAHungryCarAlsoWhileASaleIsCheered) {
    openAt(15);
    ASSERT_EQ(script("wait reachable HungryBtn"), "");
    vec3 home = yard().View->node().position;
    cheerSale(1000, {});
    // Seeing SaleCheer after the tap shows that the cheer still ran while the camera was to move.
    EXPECT_EQ(script("tap HungryBtn \n wait 0.5 \n expect shown SaleCheer"), "");
    EXPECT_NE(yard().View->node().position, home);
}

TEST_F(Refuel, WhoGlancesAsideStillFindsTheFedCarOnItsWay) {
    openAt(15);
    ASSERT_EQ(script(R"(tap HungryBtn
                        wait text "0%"
                        press TapHander
                        wait value Activiy20220501workercall 1
                        release
                        drag 600 900 60 900 in 0.1
                        drag 600 900 60 900 in 0.1
                        drag 60 900 600 900 in 0.1
                        drag 60 900 600 900 in 0.1)"),
              "");
    // Fed and hungry cars share this node: it goes inactive when the fed one has left and active
    // again for the next.
    const Node* car = yard().node().findNode("Game2022WorkerCallCar");
    EXPECT_TRUE(car->active());
    EXPECT_LT(car->position.x, -20);
    EXPECT_TRUE(playUntil([&] { return !car->active(); }, 5)) << "the next one waits";
}

/// In the widest window and view, moved as far as it goes to where it happens.
TEST_F(Refuel, AHungryCarSetsOffAndAFedOneGoesOutOfSight) {
    constexpr float widest = 38, farAway = 100;
    openAt(15);
    ASSERT_EQ(script(R"(tap HungryBtn
                        wait text "0%"
                        press TapHander
                        wait value Activiy20220501workercall 1
                        release)"),
              "");
    ui::setScreen({1024, 1366});
    YardCamera& view = *yard().View;
    const Node* car = yard().node().findNode("Game2022WorkerCallCar");
    const vec3 home = view.node().position;
    // Places the view relative to home, not to where it stands, so that repeated looks do not add
    // up.
    auto look = [&](float aside) {
        view.stay();
        view.m_camera->size = widest;
        view.node().position = home + vec3(aside, 0, 0);
    };
    vec3 last(0);
    auto isSeen = [&] {
        const vec2 point = view.m_camera->toScreen(last);
        // A point that clamping leaves unchanged lies on the screen, its edges included.
        return point == glm::clamp(point, vec2(0), ui::screen().size);
    };
    ZubKeys::SetPower(RefuelEvent::PowerKey, 0);  // the next one waits until the player looks there
    look(-farAway);
    // While the car is active, the comma expression notes its position and yields false. When it
    // goes inactive, last still holds the place where it was last seen active.
    ASSERT_TRUE(playUntil([&] { return !car->active() || (last = car->position, false); }, 20));
    EXPECT_FALSE(isSeen()) << "the fed one went at " << last.x;
    look(farAway);
    // The view is given two frames at its new place before power returns, so that the car sets off
    // with the player already looking there.
    frames(2);
    ZubKeys::SetPower(RefuelEvent::PowerKey, 1);
    ASSERT_TRUE(playUntil([&] { return car->active(); }, 20));
    last = car->position;
    EXPECT_FALSE(isSeen()) << "the hungry one came at " << last.x;
}

using Launcher = EventGame;

TEST_F(Launcher, ItsGuideLeavesNoLockBehindWhenTheYardIsLeft) {
    openAt(6);
    // openAt() stored this key to keep the guide away. Without the key, reaching level 7 starts
    // it.
    ZubPlayerPrefs::DeleteKey("FireworksFtue2022");
    LoadedGame::reachLevel(7);
    // Leaves in the middle of the guide, when it has taken its turn and a lock left behind would
    // show.
    ASSERT_TRUE(playUntil([] { return GameGoldenLandover2022TapHandler::Instance && !GuideTurn::isFree(); }));
    enter(SceneId::BuyScene);
    EXPECT_TRUE(ui::takesTouches());
    enter(SceneId::CarsSell);
    // The guide was not finished, so it has to begin again on return.
    EXPECT_EQ(script("wait popup GameDialogPopup"), "");
}

TEST_F(Launcher, PipHidesNothingOfTheCartThatHeTalksAbout) {
    openAt(6);
    ZubPlayerPrefs::DeleteKey("FireworksFtue2022");
    LoadedGame::reachLevel(7);
    ASSERT_EQ(script("wait popup GameDialogPopup"), "");
    Ref<Node> card = ZubDialogManager::existPopupList().back()->node().find<GameDialogPopup>()->DialogRoot;
    const float home = ui::placeOf(card).y;
    // Taps through the speech until the guide lets the player reach the cart's button, which is
    // when the card might have moved.
    ASSERT_EQ(script("tap BgBtn until reachable HandBtn"), "");
    EXPECT_EQ(ui::placeOf(card).y, home) << "it had to make way for the light on the cart";
}

TEST_F(Launcher, EveryFireworkBurnsOutAndLeavesNothingBehind) {
    openAt(7);
    play(8);
    // Counted after eight seconds of play, so that what the yard adds at its start is not taken
    // for remains.
    size_t objects = yard().node().descendants().size();
    std::set<std::string> kinds;
    for (int launch = 0; launch < 14; ++launch) {
        ASSERT_EQ(script("clock +1m \n wait 0.2 \n tap Launcher"), "");
        for (auto& firework : yard().node().findAll<Firework>())
            if (firework->isBurning()) kinds.insert(firework->node().name);
        // Each firework has to burn out before the next launch.
        ASSERT_TRUE(playUntil([] { return !GameGoldenLandover2022TapHandler::Instance->isBurning(); }, 4));
    }
    frames(2);
    EXPECT_GE(kinds.size(), 5u);
    EXPECT_EQ(eventsSent("fireworks_tap"), 14);
    // Three objects left by each of the 14 launches would make 42 and exceed the margin of 30.
    EXPECT_LE(yard().node().descendants().size(), objects + 30);  // a wave of comments may have come
}

TEST_F(EventGame, TheCheatsAddARocketARefuelAndPointsForTheTrophy) {
    // Starts with two rockets, so that the one added by the cheat reads "3/5".
    openAt(7, [] { GameData::CurFireworks = 2; });
    ASSERT_EQ(script(R"(open _Popup/GameStartPopup
                        tap ClockTab
                        tap AddFireworks
                        tap UpdateModelWorkerProgress
                        expect text "1/51" and text "3/5")"),
              "");
    // Accepts 5 to 10, both included.
    EXPECT_NEAR(GameData::GetModelWorkerProgress(), 7.5, 2.5);
}
}
