/*
 * Plays whole races and the lobby around them in a launched game, mostly through short scripts of
 * taps, keys and waits, and then looks at the live objects, the saved values and the events sent.
 * RaceScene::start patches the scene's settings, launches and orders a race; play runs a script;
 * TearDown demands that the game reported no faults. Tests that need the lobby launch CarsSell
 * themselves and set the player's progress in the callback. The last tests need no launched game:
 * they build popups over a LoadedGame and check their words and layout.
 */
#include "car/model/car_model.h"
#include "core/cars/car_save_data.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "engine/data/files.h"
#include "engine/device/gyroscope.h"
#include "engine/device/services.h"
#include "engine/device/sound.h"
#include "engine/test/play_script.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "racing/lobby/lobby.h"
#include "racing/lobby/prize_popup.h"
#include "racing/run/ai_player.h"
#include "racing/run/run_scene.h"
#include "racing/scene/race_manager.h"
#include "racing/scene/replay.h"
#include "racing/screens/controls.h"
#include "racing/screens/hud.h"
#include "racing/screens/reward_popup.h"
#include "support/launched_game.h"
#include "support/screen_check.h"
#include <gtest/gtest.h>
#include <regex>

namespace {
using namespace Rundo;
using State = RaceManager::RaceState;

class RaceScene : public testing::Test {
protected:
    /// With these attributes in place of the scene's race type.
    void start(const std::string& settings = "", SceneId scene = SceneId::CarRace, int laps = 1) {
        // The shipped scene is read and its race type attribute replaced by the given text, so an
        // empty text leaves the scene without one. The altered copy has to be added before launch,
        // which opens the scene. It covers CarRace.xml alone: settings have no effect on another
        // scene.
        std::string xml;
        resources().read("_Scene/CarRace.xml", xml);
        game.addFile("_Scene/CarRace.xml", std::regex_replace(xml, std::regex(R"(_raceType="Circuit")"), settings));
        game.launch(scene, LaunchedGame::tutorialOver, [=] {
            Races::orderPlainRace(LoadedGame::newCar("1022000", 5));
            GameData::RaceLap = laps;
        });
    }
    // An empty answer means that each line of the script succeeded. The assertion leaves just this
    // helper, so the calling test goes on after a failed script and may report further failures
    // that follow from it.
    void play(const std::string& lines) { ASSERT_EQ(playScript(game, lines), ""); }
    static RaceManager& manager() { return *RaceManager::instance; }
    // Runs after each test, so a fault counts even where the test itself looks at something else.
    void TearDown() override { EXPECT_EQ(game.faults(), 0); }

    LaunchedGame game;
};

// One moment of tapping the boost and what must come of it.
struct Tap {
    float after;
    const char* told;
    float handsOverAt;  // seconds after the "1"
};
class BoostStart : public RaceScene, public testing::WithParamInterface<Tap> {};
}

TEST_P(BoostStart, IsJudgedByItsMoment) {
    start();
    play(formatText("boost after {0}", GetParam().after));
    EXPECT_EQ(game.text("raceInfo"), GetParam().told);
    CarController& car = *manager().PlayerCarCtrl;
    // 1.25 separates the perfect starts, at 1 and 1.15, from the rest at 1.3, so nitro is expected
    // for perfect starts alone.
    EXPECT_EQ(car.usingNitro(), GetParam().handsOverAt < 1.25f);
    ASSERT_TRUE(game.playUntil([&] { return car.controllable; }));
    // Measured on the game clock from BoostStartTime; the margin allows for a few frames between
    // the tap and the check.
    EXPECT_NEAR(world().clocks.game - RaceUiControl::Instance->BoostStartTime, GetParam().handsOverAt, 0.06);
    // The boost must not leave a changed torque behind once the driver has control.
    EXPECT_EQ(car.engineTorque, car.figures.engineTorque);
    game.play(0.5);
    EXPECT_EQ(game.text("raceInfo"), GetParam().told);
}
// Test names may not hold a dot, so the moment is given in hundredths: 0.84 becomes 84.
INSTANTIATE_TEST_SUITE_P(Taps, BoostStart,
                         testing::Values(Tap{0.77f, "TOO EARLY!", 1.3f}, Tap{0.84f, "PERFECT START!", 1},
                                         Tap{1.15f, "PERFECT START!", 1.15f}, Tap{1.2f, "TOO LATE!", 1.3f},
                                         Tap{1.25f, "TOO LATE!", 1.3f}),
                         [](auto& each) { return std::to_string(int(each.param.after * 100)); });

TEST_F(RaceScene, APauseHoldsCountdownTimeAndSoundAndNoExitLeavesThemOff) {
    start();
    // The pause comes during the countdown, and ten seconds are more than it needs, so a countdown
    // that ran on would have started the race.
    play("back \n wait 10");
    EXPECT_FALSE(manager().raceStarted());
    EXPECT_EQ(sounds().volume, 0);
    play("tap StickTab \n expect sound _Sounds/click_001");
    play("tap ResumeBtn \n drive good for 4 \n pause \n resume");
    // After the script's pause and resume the race itself still stands at Paused. The velocity is
    // remembered to show that two seconds on the steering key change nothing.
    vec2 velocity = manager().PlayerCarCtrl->velocity;
    play("key press left \n wait 2 \n key release left");
    EXPECT_EQ(manager()._raceState, State::Paused);
    EXPECT_EQ(manager().PlayerCarCtrl->velocity, velocity);

    // A looping voice that can be heard counts as the sound of the race, so single clicks do not
    // disturb the check.
    auto raceIsHeard = [] {
        return std::ranges::any_of(sounds().voices(),
                                   [](const Voice& voice) { return voice.loop && voice.volume > 0; });
    };
    play("set ModelWorker2022Progress 100 \n tap GiveUpBtn");
    // Each frame is looked at, because an engine that sounds for one frame would escape a check at
    // the end.
    for (int frame = 0; frame < 120; ++frame, game.frames()) ASSERT_FALSE(raceIsHeard()) << "behind the statue";
    play("tap bgCanvas");
    // Stops at whichever comes first, the sound or the end of the scene; the next line then tells
    // which it was.
    ASSERT_TRUE(game.playUntil([&] { return raceIsHeard() || !RaceManager::instance; }));
    EXPECT_FALSE(raceIsHeard());
    // Clock scale and volume belong to the whole game, so a race left while paused would otherwise
    // keep the next scene frozen and silent.
    EXPECT_EQ(std::tuple(world().clocks.scale, sounds().volume), std::tuple(1, 1));
}

TEST_F(RaceScene, WaitsWhileItsDriverIsAtAnotherWindow) {
    // Focus is taken away before the launch, so no loss is announced while the race runs, and the
    // scene has to ask for the state itself.
    deviceServices().inFocus = false;
    start();
    EXPECT_EQ(manager()._raceState, State::Paused) << "he has left while it was loading";
    deviceServices().inFocus = true;
    play("tap ResumeBtn \n drive good for 1");
    deviceServices().focusLost();
    EXPECT_EQ(manager()._raceState, State::Paused);
    // A handler that merely toggled the pause would resume the race here.
    deviceServices().focusLost();
    EXPECT_EQ(manager()._raceState, State::Paused) << "the second loss does not start it again";
}

TEST_F(RaceScene, TheBrakeLampsShineWhileTheKeyIsHeldAtAnySpeed) {
    start();
    // Uses restyle to visit the sections of the car and keeps the strongest braking light; the
    // looks themselves are left as they are.
    auto shine = [] {
        float light = 0;
        GameCarHandler& car = *manager().PlayerCarHander;
        car.CarModelRoot->find<CarModel>()->restyle(
            car.CarBodyRoot, [&](SectionLook& look, const CarSection&) { light = std::max(light, look.braking); });
        return light > 0;
    };
    play("drive good for 1 \n key press 1 \n wait 0.2");
    EXPECT_LT(manager().PlayerCarCtrl->currentSpeed(), 50);
    EXPECT_TRUE(shine());
    play("key release 1 \n wait 0.6");
    EXPECT_FALSE(shine());
    play("key press 1 \n wait 0.2");
    // The key is still held when the race ends. The lamps must go out all the same, since from now
    // on the car no longer follows the player.
    manager().PlayerStatis->FinishRace();
    play("wait 0.6");
    EXPECT_FALSE(shine()) << "another drives it now";
}

TEST_F(RaceScene, TheKnobStaysOnItsRing) {
    start();
    // The pause menu switches to the joystick first. The finger then moves 226 to the right and
    // 226 up, about 320 in all, but the knob stops at 113.1 on both axes, which is 160 from the
    // centre.
    play("drive good for 1 \n back \n tap StickTab \n tap ResumeBtn \n press 300 1000 \n move 526 774 in 0.2");
    vec2 knob = RaceUiControl::Instance->RockerCenter->position;
    EXPECT_NEAR(knob.x, 113.1, 0.5);
    EXPECT_NEAR(knob.y, 113.1, 0.5);
    EXPECT_GT(manager().PlayerCarCtrl->steerInput, 0.5);
    // The finger still holds the stick to the right, so this also shows that the key outweighs it.
    play("key press left \n wait 0.5");
    EXPECT_LT(manager().PlayerCarCtrl->steerInput, -0.5) << "the keyboard steers beside the joystick";
}

TEST_F(RaceScene, ASecondThumbTakesNothingFromTheFirst) {
    start();
    play("drive good for 1");
    const RaceUiControl& controls = *RaceUiControl::Instance;
    // Puts a finger down, moves it if it is down already, or lifts it. Two frames pass so that the
    // controls have seen the change before the next one.
    auto touch = [&](int finger, vec2 point, bool down = true) {
        ui::finger(point, down, finger);
        game.frames(2);
    };
    const vec2 left = ui::pointAt(ui::placeOf(&controls.leftButton->node()));
    // Both fingers rest on the same button. Lifting the first must not release it, which a plain
    // flag cleared by any lifted finger would do.
    touch(1, left);
    touch(2, left + vec2(30, 0));
    touch(1, left, false);
    EXPECT_TRUE(controls.heldKeys().left) << "one still rests on it";
    touch(2, left, false);
    EXPECT_FALSE(controls.heldKeys().left);

    play("back \n tap StickTab \n tap ResumeBtn");
    // The first point lies next to the nitro button, the second where the steering thumb rests; 90
    // is enough for a full turn of the stick, 20 is a tap that slides a little.
    const vec2 besideNitro(600, 1100), steering(300, 1000), aside(90, 0);
    touch(1, steering);
    touch(2, besideNitro);
    touch(2, besideNitro + vec2(20, 0));
    EXPECT_EQ(controls.stickDirection(), vec2(0)) << "it slides as it taps";
    touch(1, steering - aside);
    EXPECT_EQ(controls.stickDirection(), vec2(-1, 0));
    // The second finger now moves as far as a steering thumb would and is lifted. The stick must
    // still follow finger 1, which goes from full left to full right.
    touch(2, besideNitro + aside);
    touch(2, besideNitro, false);
    touch(1, steering + aside);
    EXPECT_EQ(controls.stickDirection(), vec2(1, 0));
    touch(1, steering, false);

    // The same with the order reversed: the finger beside the nitro button comes down first and
    // slides, and the steering thumb, arriving second, must still get the stick.
    touch(2, besideNitro);
    touch(2, besideNitro + vec2(20, 0));
    touch(1, steering);
    touch(1, steering - aside);
    EXPECT_EQ(controls.stickDirection(), vec2(-1, 0)) << "the one beside it only rests there, or has slid as it tapped";
    // The thumb is lifted and set down again while the other finger rests. Lifting that other one
    // must not take the stick from the thumb.
    touch(1, steering, false);
    touch(1, steering);
    touch(2, besideNitro, false);
    touch(1, steering - aside);
    EXPECT_EQ(controls.stickDirection(), vec2(-1, 0)) << "the one beside it has gone";
    EXPECT_TRUE(controls.RockerRoot->shown());
}

TEST_F(RaceScene, PlainInputsHaveAThrottleKeyOrTilt) {
    // The car's settings are replaced before the launch, as the car is built from them when the
    // scene opens.
    game.addFile("_Car/RaceCar.xml",
                 R"(<Racing.Car more="PlayerControl" plainInputs="true" mobileSteerType="TiltToSteer"/>)");
    start();
    CarController& car = *manager().PlayerCarCtrl;
    // Six seconds outlast the countdown, so a car that drove off by itself would be moving by now.
    play("wait 6");
    EXPECT_EQ(car.currentSpeed(), 0);
    // The up key is not released when down is pressed, so the brake must win and cut the throttle
    // to 0.
    play("key press up \n wait 2 \n key press down \n wait 0.1");
    EXPECT_GT(car.currentSpeed(), 30);
    EXPECT_EQ(std::pair(car.motorInput, car.brakeInput), std::pair(0.0f, 1.0f));
    // The key r makes the car pass through others for a while, and pausing and resuming in between
    // must not end that.
    play("key r \n key p \n wait shown pausePanel \n key p \n wait gone pausePanel");
    EXPECT_TRUE(manager().PlayerStatis->ignoresCollisions());

    // A sideways gravity of -0.25 must steer by -0.5, twice as much, and tilting gives full
    // throttle without a key.
    gyroscope() = {.enabled = true, .gravity = {-0.25f, 0, -1}};
    game.frames(2);
    EXPECT_EQ(std::pair(car.motorInput, car.steerInput), std::pair(1.0f, -0.5f));
}

TEST_F(RaceScene, EnginesAlikeAreToldApartOnTheGrid) {
    start();
    play("wait 1");
    std::vector<float> pitches, places;
    for (auto& car : manager().AllCars) {
        auto engine = car->node().findNode("EngineAudio")->find<AudioSource>();
        pitches.push_back(engine->pitch);
        places.push_back(engine->beginAt);
    }
    ASSERT_EQ(pitches.size(), 6u);
    const float idle = 0.45f;
    // The player's engine stays within one percent of the plain idle pitch; the differences are
    // left to the rivals.
    EXPECT_NEAR(manager().PlayerModel->findNode("EngineAudio")->find<AudioSource>()->pitch, idle, 0.01f * idle);
    for (auto* each : {&pitches, &places}) {
        // Once sorted, the closest values are neighbours, so comparing these is enough. Each must
        // exceed the one before by 0.4 percent: after a pitch of 0.45 the next has to lie above
        // 0.4518.
        std::ranges::sort(*each);
        for (size_t i = 1; i < each->size(); ++i) EXPECT_GT((*each)[i], 1.004f * (*each)[i - 1]);
    }
}

TEST_F(RaceScene, TheEngineIsTheFittedOneItsPitchRisesAndFarRivalsAreNotHeard) {
    start();
    auto engineOf = [](Node* car) { return car->findNode("EngineAudio")->find<AudioSource>(); };
    auto own = engineOf(manager().PlayerModel), rival = engineOf(&manager().AllCars[0]->node());
    // The sound folder comes from the part fitted in slot 7, so another engine there means another
    // clip.
    EXPECT_EQ(own->clip, "engine_sound/" + GameData::CurCar->CurPartDic.at("7")->SoundFolder + "/high_off");
    play("wait 3");
    float idle = own->pitch;
    EXPECT_GT(rival->volume, 0.01);
    play("drive good for 3");
    EXPECT_GT(own->pitch, 1.5f * idle);
    // Without control the player's car falls behind, and in twelve seconds the rivals get out of
    // earshot while its own engine must go on.
    manager().PlayerCarCtrl->controllable = false;
    play("wait 12");
    EXPECT_EQ(rival->volume, 0);
    EXPECT_GT(own->volume, 0.1);
}

TEST_F(RaceScene, OnlyNewStarsPayAllIsStoredInOneFrameAndAReplayChangesNothing) {
    // One star is already stored for this level, so a win with three stars pays for the second and
    // third alone. That is why the cash of the first reward must not appear below.
    Saved<int>{"Race_Level_Star_-1"} = 1;
    Saved<int>{"WinNums"} = -3;
    start(R"(raceRewards="1500,Roadster|10")");
    // Kept as it was rolled at the start, so that the same part is counted before and after.
    const auto rewards = GameData::RaceRewards;
    auto owned = [&] {
        return std::tuple(ZubKeys::GetCurrency("Gold"), GameData::GetPartAmount(rewards[1].AssetId),
                          ZubKeys::GetCurrency("Gem"));
    };
    auto earnedGems = [] { return ZubKeys::GetCurrency(ZubKeys::GetAllEarnCurrencyKey("Gem")); };
    auto [cash, parts, gems] = owned();
    float earnedBefore = earnedGems();
    int toldEvents = 0;
    ZubEvents::CarRaceEndAc.add(&manager(), [&](auto&, int) { ++toldEvents; });
    // The value is expected directly after the drive, without a wait. The back key then must not
    // bring up the pause panel, as the race is over.
    play("drive good \n expect value Race_Level_Star_-1 = 3 \n back \n expect gone pausePanel");
    EXPECT_EQ(owned(), std::tuple(cash, parts + 1, gems + 3));
    EXPECT_EQ(earnedGems(), earnedBefore + 3);
    EXPECT_EQ(std::pair(GameData::CarRaceNum.get(), toldEvents), std::pair(1, 1));
    EXPECT_EQ(Tasks::GetAchievementNum(GameAchievementType::CompetitionWinCount), 1);
    // Doubling pays the new rewards once more: one part and three gems on top make two and six,
    // and the cash still stays out.
    play("wait 1 \n back \n tap DoubleBtn \n wait reachable ContinueBtn");
    EXPECT_EQ(owned(), std::tuple(cash, parts + 2, gems + 6));
    EXPECT_TRUE(game.sees("You won : 1,500 Cr") && game.sees("You Unlocked : Roadster"));

    float time = manager().PlayerStatis->totalTimeCounter, driven = manager().PlayerCarCtrl->distance;
    play("tap FreeReplayBtn \n wait 1");
    // The replay must begin at the start again, so one second in the car cannot have come far.
    EXPECT_LT(manager().PlayerCarCtrl->distance, 20);
    play("tap ReplaySpeedKey \n wait shown raceCompletePanel \n expect gone ContinueBtn \n wait reachable ContinueBtn");
    // The margin equals the offset, so the car has to end between 0 and 120 beyond the distance it
    // had when the replay began, and never short of it.
    EXPECT_NEAR(manager().PlayerCarCtrl->distance, driven + 60, 60);
    EXPECT_EQ(std::pair(manager().PlayerStatis->totalTimeCounter, manager().PlayerStatis->rank), std::pair(time, 1));
    // The replay crosses the finish a second time, but the score may be sent just once.
    EXPECT_EQ(game.eventsSent("Race_Score"), 1);
}

TEST_F(RaceScene, NothingStandsBetweenTheCarAndTheCamerasOfAReplay) {
    start("", SceneId::CarRace, 2);
    play("drive good \n back until reachable FreeReplayBtn \n tap FreeReplayBtn");
    Node& camera = CameraManager::instance->cinematicCamera->node();
    int frames = 0, atRoadside = 0, hidden = 0, longestHidden = 0;
    vec3 before = camera.position;
    while (manager()._raceState == State::Replay) {
        // Cars within 4 of the camera may fade so as not to block the view; one farther away must
        // be fully opaque.
        for (DrivenCar* rival : manager().AllCars)
            if (distance(rival->node().position, camera.position) > 4) {
                ASSERT_EQ(rival->CarHandler->CarModelRoot->find<CarModel>()->opacity, 1) << "a ghost on the road";
            }
        game.frames(1);
        // Aims at a point 0.9 above the car's origin, since the origin itself lies low and would
        // be covered too easily.
        vec3 car = manager().PlayerModel->position + vec3(0, 0.9f, 0);
        // Counts frames in a row and falls back to 0 as soon as the view is free, so many short
        // covers pass and one long one fails.
        hidden = RundoTrackHandler::Instance->hides(car, camera.position) ? hidden + 1 : 0;
        longestHidden = std::max(longestHidden, hidden);
        // The exchange hands back the position of the frame before and stores the current one, so
        // the sum counts frames in which the camera stood still. These must be more than a third.
        atRoadside += camera.position == std::exchange(before, camera.position);
        ++frames;
    }
    EXPECT_LE(longestHidden, 15) << "frames; an arch may pass by";
    EXPECT_GT(atRoadside, frames / 3);
}

TEST_F(RaceScene, ReplaysOfCarsThatSlideAreFilmedFromBetweenTheBarriers) {
    constexpr float barrier = 9.4f;  // metres from the middle of the road
    start();
    // Eight swings of 1.5 s to each side make 24 s of sliding, which takes the car well away from
    // the middle before it is driven to the finish.
    play("drive good for 3 \n repeat 8 \n key press left \n wait 1.5 \n key release left \n"
         "key press right \n wait 1.5 \n key release right \n end");
    play("drive good \n back until reachable FreeReplayBtn \n tap FreeReplayBtn");
    const RacingLine& line = RundoTrackHandler::Instance->race->course.line;
    float farthest = 0;
    while (manager()._raceState == State::Replay) {
        game.frames(1);
        vec2 camera = flat::of(CameraManager::instance->cinematicCamera->node().position);
        // The camera is projected on the racing line and compared with the point there, which
        // gives its distance from the middle of the road wherever the track bends. The greatest
        // value counts, so a single frame behind the barrier fails.
        farthest = std::max(farthest, distance(camera, line.GetRoutePoint(line.distanceOf(camera)).place));
    }
    EXPECT_LT(farthest, barrier);
}

TEST_F(RaceScene, TheFlamesRoarAsLongAsTheyBurnAndGoOutAtTheFinish) {
    start();
    play("drive good for 5");
    CarController& car = *manager().PlayerCarCtrl;
    car.ActiveNitro = true;
    // Sized to burn for 2.6 s: with a nitroTime of 5 it would be 0.52. After 2.4 s the flames must
    // still be there.
    car.nitroCapacity = 2.6f / car.figures.nitroTime;
    game.play(2.4);
    const auto flames = manager().PlayerModel->findNode("NitroFlames");
    ASSERT_TRUE(flames->shown());
    EXPECT_TRUE(sounds().audible("_Sounds/NitroBoost"));
    // About 0.2 s of nitro are left, more than the two frames that follow, so it is the finish
    // that puts the flames out and not an empty tank.
    manager().PlayerStatis->FinishRace();
    game.frames(2);
    EXPECT_FALSE(flames->shown() || sounds().audible("_Sounds/NitroBoost"));
}

TEST_F(RaceScene, AWonTrophyIsHandedOverOnTheWayOut) {
    // The statue is complete before the race starts, and with three stars stored the race has no
    // new ones to pay, so what the way out brings is the trophy.
    Saved<int>{"ModelWorker2022Progress"} = 100;
    Saved<int>{"Race_Level_Star_-1"} = 3;
    start(R"(autoStartReplay="true")");
    // The popup has to come while the race scene is still open, and the way to CarsSell leads
    // through it.
    play("drive good \n tap CloseReplayBtn \n tap ContinueBtn \n wait popup GameModelWorker2022RewardPopup \n"
         "expect scene CarRace \n back until scene CarsSell");
    EXPECT_TRUE(GameData::IsModelWorkerStatueFinish());
}

TEST_F(RaceScene, TheLastIsKnockedOutAfterEachLap) {
    start(R"(_raceType="LapKnockout" showStartingGrid="true")");
    // The one lap ordered by start is overruled: six cars that lose one per lap leave a single one
    // after five.
    EXPECT_EQ(manager().totalLaps, 5);
    // Nobody drives the player's car, so it is last at the end of the first lap and goes out then.
    play(R"(back
            wait 5
            tap GridStartBtn
            wait text "You were knocked out" within 90
            tap FailContinueBtn
            wait scene CarsSell)");
    // Being knocked out is not counted as a race driven.
    EXPECT_EQ(GameData::CarRaceNum, 0);
}

TEST_F(RaceScene, WhoOutlastsAllEliminationsWins) {
    Saved<int>{"WinNums"} = -5;
    start(R"(_raceType="Elimination" eliminationTime="8")");
    play("drive good");
    // Six cars lose one every 8 s, so the last rival goes after 5 times 8, which is 40 s.
    EXPECT_NEAR(manager().PlayerStatis->totalTimeCounter, 40, 0.2);
    EXPECT_EQ(std::pair(manager().PlayerStatis->rank, manager().raceCompleted), std::pair(1, true));
}

TEST_F(RaceScene, CheckpointsBuyTimeUntilItRunsOut) {
    start(R"(_raceType="Checkpoints")");
    play("drive good for 25");
    EXPECT_TRUE(manager().PlayerStatis->racing());
    // After 25 s on time, the car is made too slow to reach the coming checkpoints before the
    // clock runs out.
    manager().PlayerCarCtrl->topSpeed = 20;
    play(R"(wait text "You ran out of time." within 60)");
}

TEST_F(RaceScene, SpeedTrapsRankBySpeed) {
    start(R"(_raceType="SpeedTrap" assignAiRacerNames="false")");
    play("drive good for 14");
    EXPECT_GT(manager().PlayerStatis->speedRecord, 100);
    // Sorted with greater, so no racer may stand behind one with a lower record, whatever their
    // places on the road.
    EXPECT_TRUE(std::ranges::is_sorted(manager().race->ranks.racerRanks, std::greater(), &Racer::speedRecord));
    // With names switched off the rivals are called by number, which gives the test a fixed text
    // to look for.
    EXPECT_TRUE(game.sees("Opponent0 [") && game.sees(" mph]"));
}

TEST_F(RaceScene, ATimeTrialHasAGhostAndNoEnd) {
    // One lap is asked for, yet the player has to reach lap 2 with the race still open.
    start(R"(_raceType="TimeTrial" totalLaps="1")");
    // There is no lap to repeat at 20 s, so no ghost. By 42 s the first lap is done and its ghost
    // drives along.
    play("drive good for 20 \n expect gone Ghost \n drive good for 22 \n expect shown Ghost");
    EXPECT_EQ(std::tuple(manager().totalRacers, manager().PlayerStatis->lap, manager().raceCompleted),
              std::tuple(1, 2, false));
    // The same driver made both laps, so the ghost should be near; a ghost left standing at the
    // start or driving at another pace would be farther off.
    EXPECT_LT(distance(world().scene().findNode("Ghost")->position, manager().PlayerModel->position), 150);
}

TEST_F(RaceScene, ADriftRaceEndsWithItsTimeAndIsRatedByPoints) {
    // The three numbers are the points asked for each place. A million cannot be reached in 15 s,
    // but a single point can, so second place is certain.
    start(R"(_raceType="Drift" timeLimit="true" driftTimeLimit="15" driftPoints="1000000 1 0")");
    const float before = ZubKeys::GetCurrency("Gold");
    play("drive average");
    EXPECT_NEAR(manager().PlayerStatis->totalTimeCounter, 15, 0.1);
    const float paid = ZubKeys::GetCurrency("Gold") - before;
    EXPECT_GT(paid, 0);
    // The first back is pressed while DoubleBtn is the key on offer and therefore doubles the pay.
    play("wait reachable DoubleBtn \n expect text \"No. 2\" \n back \n wait reachable ContinueBtn \n expect text \"No. "
         "2\"");
    EXPECT_EQ(ZubKeys::GetCurrency("Gold") - before, 2 * paid) << "the back key leaves as the only key does";
}

TEST_F(RaceScene, TheDriversOfTheTestRaceFeelEachOtherAndFinish) {
    start("", SceneId::CarRace_002);
    auto& scene = *GameRunSceneManager::Instance;
    auto drivers = scene.Cars->findAll<RaceAiPlayer>();
    ASSERT_EQ(drivers.size(), 3u);
    // Stands the cars by hand and calls Sensors directly, so no frame passes and nothing moves
    // between placing and reading. The player stands far behind unless a test moves it closer.
    auto sense = [&](vec3 other, vec3 third, vec3 player = {0, 0, -200}) {
        scene.AllCars[0]->node().position = player;
        drivers[0]->node().position = vec3(0);
        drivers[1]->node().position = other;
        drivers[2]->node().position = third;
        drivers[0]->Sensors();
        return std::tuple(drivers[0]->somethingFront, drivers[0]->somethingLeft, drivers[0]->somethingRight,
                          drivers[0]->avoidanceSteer);
    };
    const vec3 away{0, 0, -100};
    // A car 3 to the right is felt there and steers the driver slightly to the left.
    EXPECT_EQ(sense({3, 0, 0}, away), std::tuple(false, false, true, -0.05f));
    EXPECT_EQ(sense({3, 0, 0}, {-3, 0, 0}), std::tuple(false, true, true, 0.05f)) << "the later ray decides";
    EXPECT_EQ(sense(away, away, {3, 0, 0}), std::tuple(false, false, true, 0)) << "the player is felt, not avoided";
    // 15 ahead but 2 to the side is seen, yet it is not in the way, so the driver keeps to the
    // path. At 0.2 to the side, below, he pulls out by 1.5 to the left to overtake. The state
    // stays in the driver, so this order matters.
    EXPECT_EQ(sense({2, 0, 15}, away), std::tuple(true, false, false, 0));
    EXPECT_EQ(drivers[0]->aiState, AiState::FollowingPath);
    sense({0.2f, 0, 15}, away);
    EXPECT_EQ(std::pair(drivers[0]->aiState, drivers[0]->avoidOffset), std::pair(AiState::Overtaking, -1.5f));

    play("wait 4.5 \n drive good");
    EXPECT_TRUE(RaceTrackHandler::Instance->raceCompleted);
    // The race is complete once the player is through; the others get up to two more minutes to
    // arrive.
    EXPECT_TRUE(game.playUntil([&] { return scene.race->AllRacersFinished(); }, 120));
}

TEST_F(RaceScene, ScenesWithoutCarsStillOpen) {
    game.launch();
    // With no car chosen, each scene must still open and find its way back to CarsSell: the first
    // by its back key, the second by a message, the third by itself.
    GameData::CurCar = nullptr;
    play("enter RefitRace \n wait shown VsRoot \n tap BackBtn \n wait scene CarsSell and playing \n"
         "enter CarRace_003 \n wait text \"No car was chosen!\" \n tap SkipBtn \n wait scene CarsSell and playing \n"
         "enter CarRace \n wait scene CarsSell and playing");
}

TEST_F(RaceScene, TheLobbyGreysOtherClassesTicksPaidStarsKeepsItsRollAndLeadsToTheMarket) {
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] {
        GameData::ComLoginTime = GameData::Today();
        GameData::Ftue_CarRace = Races::lessonOver;
        GameData::UpdateLevelId(2, 4);
        // Two stars on level 4 make the first two rewards earned and leave the third open, as the
        // script expects.
        GameData::UpdateLevelStar(4, 2);
        LoadedGame::reachLevel(GameData::AllRaceLevelDic.at(4).UnlockLevel);
        // The only five star car is not of class C, so level 4 must show that none can start.
        LoadedGame::ownCar("1022000", 5);
    });
    play("open GameDriveCarSelectPopup \n wait value NewUnlockLevel = 0 \n wait 1 \n tap "
         "GameDriveCarLevelItem_4/RaceCarIcon \n"
         "wait shown NoCarGo and shown RewardRoot and gone StartLevelBtn \n expect text \"????\" \n"
         "expect shown Reward1/Earned and shown Reward2/Earned and gone Reward3/Earned \n"
         "expect text \"No class C car dares.\"");
    EXPECT_EQ(game.eventsSent("Race_Challenge_Level_show") + game.eventsSent("Race_Challenge_Reward_Show"), 2);
    EXPECT_EQ(game.eventsSent("Race_no_car_available"), 1);
    // Marks the present roll with an amount that can be recognised. Tapping the same level again
    // must still show it; after a visit to the other tabs a new roll has to replace it.
    GameData::RaceRewards[0].AssetAmount = 7;
    play("tap GameDriveCarLevelItem_4/RaceCarIcon \n wait text \"+7\" \n"
         "tap MessageToggle \n wait reachable StartFreeBtn and gone RewardRoot \n"
         "tap CompetitionToggle \n wait shown BannerGo and gone StartFreeBtn \n"
         "tap GameDriveCarLevelItem_4/RaceCarIcon \n expect not text \"+7\" \n"
         "tap FindLevelBtn \n wait popup GameCurViewPopup and gone GameDriveCarSelectPopup");
}

TEST_F(RaceScene, ACarOutOfTheShopAboveTheLobbyMayRaceAtOnce) {
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] {
        GameData::ComLoginTime = GameData::Today();
        GameData::Ftue_CarRace = Races::lessonOver;
        LoadedGame::reachLevel(4);
    });
    play("open GameDriveCarSelectPopup \n tap MessageToggle \n wait shown NoCarGo \n tap BtnMainStoreGem \n wait 1");
    // The car arrives while the shop covers the lobby, so on return the lobby has to look again
    // instead of showing what it found when it opened.
    LoadedGame::ownCar("1017000", 5);
    play("back \n tap StartFreeBtn \n wait scene CarRace");
}

TEST_F(RaceScene, TheLobbyKeepsTheChosenRacerWhenItsListIsRenewed) {
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] {
        GameData::ComLoginTime = GameData::Today();
        GameData::Ftue_CarRace = Races::lessonOver;
        LoadedGame::reachLevel(4);
        for (auto type : {"1017000", "1013000", "1012000"}) LoadedGame::ownCar(type, 5);
    });
    const std::string chosen = "text CarNameText \"Edelmark Murmel\"";
    play("tap GameDriveCarBtn \n tap GameDriveCarLevelItem_0/RaceCarIcon \n"
         "tap GameDriveCarSelectItem:2 \n wait 1 \n expect " +
         chosen);
    const std::string score = game.text("PropertyNumText");
    play("tap GameDriveCarLevelItem_0/RaceCarIcon");
    EXPECT_EQ(game.text("PropertyNumText"), score);  // nor is another's shown in between
    play("wait 1 \n expect " + chosen);
    // The other tab makes its own choice, so the car has to be picked there again.
    play("tap MessageToggle \n wait 1 \n expect not " + chosen + "\n tap GameDriveCarSelectItem:2 \n expect " + chosen);
    // The new car sorts ahead of 1017000 in the list, so the rows shift. A choice remembered by
    // its row would now name another car.
    LoadedGame::ownCar("1022000", 5);
    play("wait 1 \n expect " + chosen);
}

TEST_F(RaceScene, NoPhoneComesAlongToTheRace) {
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] {
        GameData::ComLoginTime = GameData::Today();
        GameData::Ftue_CarRace = Races::lessonOver;
        LoadedGame::reachLevel(4);
        LoadedGame::ownCar("1017000", 5);
    });
    play("open GameDriveCarSelectPopup \n tap MessageToggle \n wait reachable StartFreeBtn \n"
         "open _Popup/ComDialogPopup \n wait 1");
    // Called directly, as the dialog opened last lies above the lobby and a tap would meet it
    // first.
    ZubDialogManager::uiParent()->findBelow<GameDriveCarSelectPopup>()->StartClick(0);
    play("wait scene CarRace and playing \n expect gone ComDialogPopup");
}

TEST_F(RaceScene, TheKeyExplainsItselfWhileItIsLocked) {
    game.launch(SceneId::CarsSell, LaunchedGame::tutorialOver, [] { GameData::ComLoginTime = GameData::Today(); });
    auto key = createTemplate("_Popup/GameDriveCarBtn", ZubDialogManager::uiParent(), {{"order", "5"}});
    play("wait 0.1 \n tap GameDriveCarControl \n wait popup GameDriveCarTipPopup \n expect gone TipEffectUi");
    EXPECT_EQ(key->findBelow<Image>()->sprite, "_race/btn_race_grey");
    LoadedGame::reachLevel(3);
    // Reaching the level here just writes the progress; the key learns of it through this event,
    // which the test raises itself.
    ZubEvents::MessageLevelUpgradeAc();
    EXPECT_EQ(key->findBelow<Image>()->sprite, "_race/btn_race");
    EXPECT_EQ(std::pair(game.eventsSent("Race_Notice"), game.eventsSent("Race_Guide_Show")), std::pair(1, 1));
}

TEST(RaceScreens, APlaceThatIsNoWinSaysWhichOneIs) {
    LoadedGame game;
    // Changes how low a place may be to win level 10, then shows the result for the given rank.
    // The row is shared, but each call sets it anew, so the calls do not disturb each other.
    auto shows = [&](int rank, int worstWin) {
        RaceLevel& level = GameData::AllRaceLevelDic.at(10);
        level.WinRank = worstWin;
        Races::setLevel(&level);
        GameData::RaceRewards = Races::rollStarRewards(level);
        auto popup = ZubDialogManager::CreatePopup<RaceRewardPopup>("_Popup/RaceRewardPopup");
        popup->InitRewardList(level, 1, 0);
        popup->showResult(rank, "");
        return std::pair(popup->TitleText->words(), popup->RewardConfetti->shown());
    };
    // The same second place wins where two places count and loses where one does; the title then
    // names the place that was needed.
    EXPECT_EQ(shows(2, 2), std::pair(std::string("STELLAR!"), true));
    EXPECT_EQ(shows(2, 1), std::pair(std::string("Only 1st place wins"), false));
}

/// A prize that only has the market sell a car once looked like the car itself.
TEST(RaceMap, PromisesACarOnlyWhereOneIsGiven) {
    LoadedGame game;
    game.reachLevel(GameData::AllRaceLevelDic.at(34).UnlockLevel);
    // At level 34 the prizes below have been passed but not claimed, so each of them can be opened
    // in turn.
    Saved<int>{"LevelId"} = 34;
    auto lobby = ZubDialogManager::CreatePopup<GameDriveCarSelectPopup>(Races::lobby);
    game.frames(2);
    int cars = 0, markets = 0;
    for (auto& node : lobby->AllLevelListItems) {
        if (!Ladder::isReward(*node->m_RaceLevel)) continue;
        // The words are gathered from the node before the tap and from the popup after it, so one
        // comparison covers the whole promise: "Take it!", then "NEW CAR!", then "Tap to take it".
        std::string words = node->ItemStateText->words();
        node->OnClick();
        auto popup = ZubDialogManager::existPopupList().back()->node().find<GameDriveCarRewardPopup>();
        ASSERT_TRUE(popup) << node->m_RaceLevel->LevelId;
        game.play(2);
        words += " " + popup->TitleText->words() + " " + popup->TipGo->words();
        // Counted before closing, because closing hands the prize over. A larger garage afterwards
        // proves a car was given, whatever the texts said.
        size_t owned = GameData::SaveData->AllCarDic.size();
        popup->ClosePopup();
        game.play(1);
        bool isCar = GameData::SaveData->AllCarDic.size() > owned, isMarket = node->MarketTag->shown();
        EXPECT_EQ(words, isCar      ? "Take it! NEW CAR! Tap to take it"
                         : isMarket ? "Unlock it! UNLOCKED! Tap to continue"
                                    : "Take it! YOUR PRIZE! Tap to take it");
        EXPECT_EQ(node->ItemStateText->words(), "Done");
        cars += isCar;
        markets += isMarket;
    }
    EXPECT_TRUE(cars > 0 && markets > 0) << "else this has shown nothing";
}

TEST(RaceScreens, HaveRoomForTheirWords) {
    // Builds a lobby for the layout check: -1 leaves it as it opens, -2 turns to the other tab,
    // and 0 or more taps that level.
    auto lobbyAt = [](int level, bool hasCar) {
        return [=](LoadedGame& game) {
            game.reachLevel(9);
            GameData::Ftue_CarRace = Races::lessonOver;
            Saved<int>{"LevelId"} = 22;
            if (hasCar) game.ownCar("1017000", 5);
            auto lobby = ZubDialogManager::CreatePopup<GameDriveCarSelectPopup>(Races::lobby);
            game.frames(2);
            if (level == -2) lobby->MessageToggle->tap();
            if (level >= 0) lobby->AllLevelListItems[level]->OnClick();
            return Ref<Node>(&lobby->node());
        };
    };
    EXPECT_EQ(flawsOf(lobbyAt(-1, false)), "");
    EXPECT_EQ(flawsOf(lobbyAt(10, true)), "");
    EXPECT_EQ(flawsOf(lobbyAt(-2, false)), "");
    EXPECT_EQ(flawsOf([](LoadedGame& game) {
                  GameData::RaceRewards = Races::rollStarRewards(Races::ratedLevel());
                  auto popup = ZubDialogManager::CreatePopup<RaceRewardPopup>("_Popup/RaceRewardPopup");
                  popup->InitRewardList(Races::ratedLevel(), 3, 0);
                  popup->showResult(1, "01:15:45");
                  // Gives the popup time to bring in its parts, as the check is about the finished
                  // picture.
                  game.play(5);
                  return Ref<Node>(&popup->node());
              }),
              "");
    for (int id : {3, 9, 33})
        EXPECT_EQ(flawsOf([id](LoadedGame& game) {
                      auto popup = ZubDialogManager::CreatePopup<GameDriveCarRewardPopup>("GameDriveCarRewardPopup");
                      popup->SetCarId(*GameData::AllRaceLevelDic.at(id).m_RewardData);
                      game.play(1);
                      return Ref<Node>(&popup->node());
                  }),
                  "");
    for (auto panel : {"racePanel", "pausePanel", "replayPanel"})
        EXPECT_EQ(flawsOf([panel](LoadedGame&) {
                      auto hud = createTemplate("_Racing/Hud");
                      hud->findNode(panel)->show();
                      // No race runs here to bring the canvases in, so they are made visible and
                      // active by hand before the layout is looked at.
                      for (auto canvas : {"OpeCanvas", "RacePanelCanvas"}) {
                          Widget& widget = *hud->findNode(canvas)->find<Widget>();
                          widget.alpha = widget.takesInput = true;
                      }
                      return hud;
                  }),
                  "")
            << panel;
    // These need no preparation, so the path alone is enough.
    for (auto path : {"GameDriveCarTipPopup", "_Popup/GameRaceEnterPopup", "_Popup/GameRaceEndPopup",
                      "_Popup/DebugCarParamentPopup"})
        EXPECT_EQ(flawsOf(path), "");
}
