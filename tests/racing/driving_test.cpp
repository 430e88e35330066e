/*
 * Drives cars step by step over a course without drawing anything, and checks speed, steering,
 * laps, ranks, rescue, rivals and tuning. The fixture supplies the race: begin starts a new one,
 * add puts a car into it, setDown places a car on the line, and play runs the steps for some
 * seconds, calling a function for each so that a test can hold keys or force a state. Most rules
 * depend on time, so many tests look shortly before and shortly after a limit. Where a test covers
 * several cases, it starts a new race for each, so that nothing carries over.
 */
#include "core/game_config.h"
#include "core/game_data.h"
#include "engine/data/saved.h"
#include "race_fixture.h"
#include "racing/drive/player_inputs.h"
#include "racing/drive/shown_progress.h"
#include "racing/run/car_parameters.h"
#include "racing/run/run_racer.h"

namespace {
using Driving = OnTrack;
using Rundo::Statistics;
}

TEST_F(Driving, ACarReachesAHundredInTheTimeOfItsSheetAndItsLastGearIsLong) {
    GameData::AiTopSpeed = 60;
    CarController& car = add(true, {.topSpeed = 200, .AccTime = 3, .gearCount = 5}).CarCtrl;
    int pitchDrops = 0;
    float lastRpm = 0;
    play(3, [&] {
        car.motorInput = 1;
        // The exchange returns the revs of the step before and stores the present ones, so each
        // drop, which means one shift up, counts once. Two drops take the car from first to third
        // gear.
        pitchDrops += car.rpm() < std::exchange(lastRpm, car.rpm());
    });
    EXPECT_NEAR(car.currentSpeed(), 100, 1.5);
    EXPECT_EQ(car.currentGear(), 3);
    EXPECT_EQ(pitchDrops, 2);
    // Five gears share a top speed of 200 in steps of 40, but the last reaches to 260 instead of
    // 200.
    EXPECT_EQ(car.gearSpeeds, (std::vector<float>{40, 80, 120, 160, 260}));
}

TEST_F(Driving, ATapOnlySteersWhileAHeldKeySlidesAndRefillsTheNitro) {
    CarController& car = add(true).CarCtrl;
    PlayerInputs inputs;
    auto hold = [&](DriveKeys keys, float seconds) { play(seconds, [&] { inputs.ProcessInputs(keys, car, frame); }); };
    // Without keys the car drives on by itself, so it has speed when the steering begins.
    hold({}, 5);
    // The nitro is emptied, so that whatever is there later was earned by the slide.
    car.nitroCapacity = 0;
    hold({.left = true}, 0.1f);
    EXPECT_LT(car.steerInput, -0.6);
    // After 0.1 seconds the key only steers, with full gas and no handbrake. The next hold brings
    // it to 0.4 seconds in all, and the slide has begun with gas at 0.6 and handbrake at 0.5.
    EXPECT_EQ(std::tuple(car.motorInput, car.handbrakeInput, car.nitroCapacity), std::tuple(1, 0, 0));
    hold({.left = true}, 0.3f);
    EXPECT_EQ(std::tuple(car.motorInput, car.handbrakeInput, car.brakeInput), std::tuple(0.6f, 0.5f, 0));
    EXPECT_GT(car.nitroCapacity, 0.02);

    // A stick about 30 degrees below the horizontal is still a plain right, without braking.
    // Straight down brakes within a single step.
    hold({.stick = glm::normalize(vec2(0.87f, -0.5f))}, 0.2f);
    EXPECT_EQ(std::tuple(inputs.rightInput, inputs.leftInput, inputs.brakeInput), std::tuple(1, 0, 0));
    hold({.stick = vec2(0, -1)}, frame);
    EXPECT_EQ(inputs.brakeInput, 1);
}

TEST_F(Driving, NonsenseOnTheKeysStillFinishesBetweenTheWalls) {
    for (DriveKeys keys : {DriveKeys{}, {.left = true}, {.right = true}, {.brake = true}}) {
        begin({.totalLaps = 1});
        Racer& racer = add(true);
        PlayerInputs inputs;
        float widest = 0;
        // The time is ample for one lap even with a key stuck, and the keys reach the car only
        // while it is racing.
        play(240, [&] {
            if (racer.racing()) inputs.ProcessInputs(keys, racer.CarCtrl, frame);
            widest = std::max(widest, std::abs(racer.CarCtrl.offset));
        });
        EXPECT_TRUE(racer.finishedRace) << keys.left << keys.right << keys.brake;
        EXPECT_LE(widest, Course::wall);
    }
}

TEST_F(Driving, ALapCountsOnlyAfterAllNodesAndBottlesAreMetAtAnySpeed) {
    Statistics& racer = add();
    racer.AIMode();
    // After four seconds the car is past the finish line for the first time, which must not count
    // as a lap, since the rest of the course has not been driven.
    play(4);
    EXPECT_GT(racer.CarCtrl.distance, race->course.finish);
    EXPECT_EQ(racer.lap, 1);
    play(110);
    EXPECT_EQ(std::tuple(racer.lap, racer.finishedRace, racer.tracker.raceCompletion), std::tuple(3, true, 100));
    // With three laps driven, the best must be less than half of the total.
    EXPECT_LT(racer.bestLapCounter, racer.totalTimeCounter / 2);
    // 75.456 seconds are 1 minute, 15 seconds and 45 hundredths; the remainder is cut off, not
    // rounded to 46.
    EXPECT_EQ(formatRaceTime(75.456f), "01:15:45");

    begin({});
    CarController& car = add(true).CarCtrl;
    vec2 bottle = race->course.nitroBoxes[0];
    // The car starts 2.5 metres before the bottle and moves more than five in one step, so it is
    // short of it before the step and beyond it after. Only a check along the way can notice the
    // bottle.
    car.place({bottle - vec2(0, 2.5f), 0}, race->course.line.distanceOf(bottle) - 2.5f);
    car.velocity = {0, 320};  // over five metres in a step
    play(frame);
    EXPECT_EQ(car.nitroCapacity, 1);
    EXPECT_FALSE(race->nitroBoxIsThere(0));
    play(1.1f);
    EXPECT_TRUE(race->nitroBoxIsThere(0));
}

TEST_F(Driving, BetweenEqualsWhoWasAheadStaysAhead) {
    Racer &first = add(), &second = add();
    first.tracker.raceCompletion = 50;
    second.tracker.raceCompletion = 50.01f;
    race->ranks.update(RaceType::Circuit, frame);
    // The first car draws level without passing, so the order of the update before must stand.
    first.tracker.raceCompletion = 50.01f;
    race->ranks.update(RaceType::Circuit, frame);
    EXPECT_EQ(std::pair(first.rank, second.rank), std::pair(2, 1));
}

TEST_F(Driving, TheBarOfProgressMovesOnWithEachCarAndIsNeverAheadOfIt) {
    for (float spread : {0.0f, 0.2f, 0.7f}) {  // by how much the cars' speeds differ, anew every few seconds
        begin({.totalLaps = 2});
        for (int car = 0; car < 6; ++car) add(car == 3).AIMode();
        Rundo::ShownProgress shown;
        std::vector<float> driven(6), before(6), drivenBefore;
        while (!race->AllRacersFinished()) {
            // Each car draws a new top speed with a chance of a third for each second, on average
            // every three seconds. With a spread of 0.7 it lies between 60 and 340.
            for (auto& racer : race->racers)
                if (world().random.share() < frame / 3)
                    racer->CarCtrl.topSpeed = 200 * (1 - spread + 2 * spread * world().random.share());
            race->step(frame);
            shown.update(*race);
            drivenBefore = driven;
            for (size_t car = 0; car < 6; ++car) {
                // The completion can be below zero near the start, while the bar begins at 0.
                driven[car] = std::max(race->racers[car]->tracker.raceCompletion, 0.0f);
                ASSERT_LE(shown.percents[car], driven[car]);
                // The bar may reach 100 only with the finish, and must be there as soon as the car
                // has finished.
                ASSERT_EQ(shown.percents[car] == 100, race->racers[car]->finishedRace);
                // Any real progress has to show in the same step; a bar that stands still while
                // its car advances fails.
                if (driven[car] > drivenBefore[car]) ASSERT_GT(shown.percents[car], before[car]);
                // The product is negative only when the bars contradict the race: 10 against 8
                // driven, but 5 against 6 shown, gives 2 times -1. A tie in either passes.
                for (size_t other = 0; other < car; ++other)
                    ASSERT_GE((driven[car] - driven[other]) * (shown.percents[car] - shown.percents[other]), 0);
            }
            before = shown.percents;
        }
    }
}

TEST_F(Driving, ACarThatIsTurnedTiltedOrBlockedIsPutBack) {
    struct Case {
        const char* what;
        bool isPlayer;
        float yaw, roll;
        bool blocked;
        float after;  // seconds; 0: never
    };
    // The small negative yaw makes sure that an angle just below zero is not taken for nearly a
    // full turn. A roll of 50 degrees is not yet enough for a rescue.
    for (Case each : {Case{"just left of north", true, -2, 0, false, 0},
                      {"turned", true, 170, 0, false, 2 * frame},
                      {"player on his roof", true, 0, 180, false, 2 * frame},
                      {"rival on its roof", false, 0, 180, false, 2},
                      {"rival on two wheels", false, 0, 50, false, 0},
                      {"blocked player", true, 0, 0, true, 1.6f},
                      {"blocked rival", false, 0, 0, true, 2}}) {
        begin({});
        Racer& racer = add(each.isPlayer);
        setDown(racer, 19, each.yaw);
        racer.CarCtrl.roll = each.roll;
        // Without torque the car cannot pull away, so gas that is given in the blocked cases has
        // no effect and the car counts as stuck.
        racer.CarCtrl.engineTorque = 0;
        racer.CarCtrl.motorInput = each.blocked;
        float putBackAt = 0;
        // A car that has just been put back ignores collisions for a time, so the first step in
        // which it does so gives the moment. Later steps keep the value already found.
        play(3, [&] { putBackAt = putBackAt == 0 && racer.ignoresCollisions() ? race->time : putBackAt; });
        EXPECT_NEAR(putBackAt, each.after, 0.06) << each.what;
        // Where no rescue is expected, the car was left as it stood and the checks of its new
        // place do not apply.
        if (each.after == 0) continue;
        EXPECT_EQ(racer.CarCtrl.groundedWheels(), 4) << each.what;
        EXPECT_NEAR(racer.CarCtrl.yaw, 0, 0.01) << each.what;
        EXPECT_NEAR(racer.CarCtrl.distance, race->course.line.nodeDistances[racer.lastPassedNode], 0.1) << each.what;
    }
}

TEST_F(Driving, TheWrongWayIsToldAfterASecond) {
    Racer& racer = add(true);
    setDown(racer, 120, 180);
    // The speed is set anew in each step, so that neither engine nor friction can end the rolling
    // back.
    auto rollBack = [&] { racer.CarCtrl.velocity = {0, -10}; };
    play(0.9f, rollBack);
    EXPECT_FALSE(racer.goingWrongway);
    play(0.3f, rollBack);
    EXPECT_TRUE(racer.goingWrongway);
}

TEST_F(Driving, ARivalThatCrawlsBehindACarBacksOffAndIsPutBackAtLast) {
    Statistics &rival = add(), &obstacle = add();
    rival.AIMode();
    auto crawl = [&] {
        // The obstacle is moved along in each step, nine ahead and on the same side of the road,
        // so the rival can never get round it.
        setDown(obstacle, rival.CarCtrl.distance + 9);
        obstacle.CarCtrl.position.x = rival.CarCtrl.position.x;
        // The crawl is forced only while the rival wants to go forward; otherwise its reversing
        // could gain no speed.
        if (!rival.driver->reverse) rival.CarCtrl.velocity = {0, 0.3f};
    };
    // The times add up: at 2.9 seconds it still tries to go forward, at 4.5 it is backing off, and
    // at 10.2 it has been put back.
    play(2.9f, crawl);
    EXPECT_FALSE(rival.driver->reverse);
    play(1.6f, crawl);
    EXPECT_LT(rival.CarCtrl.currentSpeed(), -10);
    EXPECT_FALSE(rival.ignoresCollisions());
    play(5.7f, crawl);
    EXPECT_TRUE(rival.ignoresCollisions());
}

TEST_F(Driving, TheCatchUpRuleCapsByDistanceDifficultyAndWins) {
    struct Case {
        float playerTop, AccTime, ownTop;
        int wins;
        float difficulty, apart;
        int lead;
        float handicap, leastCap, mostCap;
    };
    GameData::AiTopSpeed = 100;
    // Each win lowers the handicap by 20 and each point of difficulty by 1: 12.5 becomes -27.5
    // after two wins. A lower handicap lifts the cap by as much, so from the first row to the
    // fifth 4 falls to -27.5 and 116 rises to 147.5. The cap stays between 60 and 199, and with a
    // lead of 0 the car keeps its own speed.
    for (Case each : {Case{80, 4, 100, 0, 0, 10, 1, 4, 116, 120},
                      {100, 4, 100, 0, 0, 70, -1, 12.5f, 147.5f, 156.5f},
                      {150, 4, 120, 0, 0, 130, 1, 18.75f, 80.25f, 84.25f},
                      {150, 4, 120, 0, 10, 70, 1, 8.75f, 102.25f, 106.25f},
                      {100, 4, 100, 2, 0, 10, 1, -27.5f, 147.5f, 151.5f},
                      {100, 4, 100, 20, 0, 10, 1, -387.5f, 195, 199},
                      {100, 4, 100, -20, 0, 70, 1, 412.5f, 60, 60},
                      {150, 12, 150, 0, 0, 10, -1, 150, 60, 60},
                      {150, 4, 150, 0, 0, 70, 0, 18.75f, 150, 150}}) {
        Saved<int>{"WinNums"} = each.wins;
        GameData::Difficulty = each.difficulty;
        CarController player, own;
        player.fit({.topSpeed = each.playerTop, .AccTime = each.AccTime});
        own.fit({.topSpeed = each.ownTop});
        own.position.x = each.apart;
        CatchUp rule;
        rule.apply(own, player, each.lead);
        float drawn = own.topSpeed;
        EXPECT_FLOAT_EQ(rule.adjustSpeed, each.handicap);
        EXPECT_TRUE(drawn >= each.leastCap && drawn <= each.mostCap) << each.handicap << ": " << drawn;
        // The cap is drawn from a range, but once for the situation. Applying the rule again with
        // nothing changed must not draw anew, or the rival's speed would flicker.
        for (int step = 0; step < 10; ++step) rule.apply(own, player, each.lead);
        EXPECT_EQ(own.topSpeed, drawn);
    }
}

TEST_F(Driving, ADriverGrowsCautiousWithTheAngleToHisTarget) {
    Racer& racer = add();
    LineDriver driver;
    // The required speed falls evenly from 200 straight ahead to 60 at 45 degrees, so halfway, at
    // 22.5, it is 130. Beyond 45 it falls no further.
    for (auto [degrees, speed] : {std::pair{0.0f, 200}, {22.5f, 130}, {45, 60}, {90, 60}}) {
        racer.CarCtrl.yaw = glm::radians(degrees);
        driver.NavigateAI(racer, 200, 0);
        EXPECT_NEAR(driver.requiredSpeed, speed, 0.1);
    }
}

TEST_F(Driving, TheTestRaceKeepsItsOwnTimesAndPatience) {
    Racer& racer = add<TrackRaceGame::RaceStatistics>();
    racer.CarCtrl.roll = 180;
    play(4);
    // After four seconds of play the lap clock stands at 64, so it does not begin at zero.
    EXPECT_NEAR(racer.lapTimeCounter, 64, 0.01);
    // A single step upright starts the patience afresh. Without that, the four seconds already
    // spent on the roof would bring the rescue well before the 4.9 checked below.
    racer.CarCtrl.roll = 0;
    play(frame);
    racer.CarCtrl.roll = 180;
    play(4.9f);
    EXPECT_TRUE(racer.CarCtrl.tilted());
    play(0.2f);
    EXPECT_FALSE(racer.CarCtrl.tilted());

    setDown(racer, 0);
    racer.tracker.progressDistance = 0;
    // The car is carried along in steps of half a metre, so that the tracker can follow it node by
    // node instead of meeting a jump. Half a lap then makes a quarter of the race.
    for (float distance = 0; distance <= race->course.line.Length() / 2; distance += 0.5f)
        play(frame, [&] { setDown(racer, distance); });
    EXPECT_NEAR(racer.tracker.raceCompletion, 25, 0.1);
}

TEST_F(Driving, TheKeysOfTheTestRace) {
    CarController& car = add(true).CarCtrl;
    RunInputs inputs{.SteerCurve = {{{0, 0}, {1, 0.7f}}}, .MoveDirCurve = {{{0, 0}, {1, 1}}}};
    auto hold = [&](DriveKeys keys, float seconds, bool byKeyboard = false) {
        inputs.step(keys, byKeyboard, car, seconds);
    };
    // A held key builds up by 3 a second, so 0.2 seconds give 0.6.
    hold({.left = true}, 0.2f);
    EXPECT_FLOAT_EQ(inputs.leftInput, 0.6f);
    // A stick so near the middle counts as let go, and the input falls by 5 a second: from 0.6 to
    // 0.1 in a tenth of a second.
    hold({.stick = vec2(-0.05f, 1)}, 0.1f);
    EXPECT_NEAR(inputs.leftInput, 0.1f, 1e-5);
    // The stick's value is taken from the curve at once; the rate of a key would only have brought
    // 0.1 to 0.4.
    hold({.stick = vec2(-0.5f, 0.87f)}, 0.1f);
    EXPECT_FLOAT_EQ(inputs.leftInput, 0.5f);

    car.velocity = {0, 20};
    // The gas goes down by 0.3 in a tenth of a second, but by 0.5 when the keyboard is used, so it
    // passes from 0.7 to 0.2.
    hold({.brake = true}, 0.1f);
    EXPECT_NEAR(inputs.throttleInput, 0.7f, 1e-5);
    hold({.brake = true}, 0.1f, true);
    EXPECT_NEAR(inputs.throttleInput, 0.2f, 1e-5);
    // While the car rolls, the brake key pulls the handbrake. Once it stands, the same key gives
    // the ordinary brake instead.
    EXPECT_EQ(std::pair(car.brakeInput, car.handbrakeInput), std::pair(0.0f, 1.0f));
    car.velocity = {};
    hold({.brake = true}, 0.1f);
    EXPECT_EQ(std::pair(car.brakeInput, car.handbrakeInput), std::pair(1.0f, 0.0f));
}

TEST_F(Driving, ParametersReadAndApplyInWholeNumbers) {
    CarController& car = add().CarCtrl;
    car.setup.absThreshold = 0.29f;
    car.setup.drag = 0.057f;
    car.engineTorque = 900.7f;
    ComCarParaments record;
    record.ReadFromCar(car);
    // Fractions are kept as whole hundredths and the rest is cut off: 0.057 becomes 5 and returns
    // to the car as 0.05. As a float 0.29 lies slightly below its written value, but must still
    // give 29.
    EXPECT_EQ(std::tuple(record.ABSThreshold, record.BodyAirDrag, record.MaxEngineTorque), std::tuple(29, 5, 900));
    // This torque must not reach the car, which has 900 after the record is applied, while the
    // gears and springs do take the new values.
    record.MaxEngineTorque = 1;
    record.GearCount = 5;
    record.SuspSpring = 777;
    record.ApplyToCar(car);
    EXPECT_EQ(std::tuple(car.setup.drag, car.engineTorque, car.gearSpeeds.size(), car.setup.wheels[3].spring),
              std::tuple(0.05f, 900, 5, 777));
}

TEST_F(Driving, EveryParameterActsOrIsKnownNotToAndNoValueBreaksTheCar) {
    // Drives a new race with at most one parameter changed and returns what the car ended up with.
    // Runs can be compared exactly because the same record gives the same drive.
    auto drive = [&](const std::string& field, const std::function<int(int)>& change) {
        begin({});
        CarController& car = add().CarCtrl;
        ComCarParaments record;
        record.ReadFromCar(car);
        record.SteerMaxAngAtMaxSpeed = 8;  // else the speed at which it applies would not matter
        // The function is called only for the field that bears the name, so the usual run can do
        // without one.
        record.members([&](const std::string& name, int& value) { value = name == field ? change(value) : value; });
        record.ApplyToCar(car);
        play(6, [&] {
            // Full gas for the whole run, steering from 4.5 seconds and braking from 5.5, so that
            // parameters of the engine, the steering and the brakes all get a chance to act.
            car.motorInput = 1;
            car.steerInput = race->time > 4.5f;
            car.brakeInput = race->time > 5.5f;
        });
        // One sum is enough, since a single infinite or undefined part makes the whole of it not
        // finite.
        EXPECT_TRUE(std::isfinite(car.position.x + car.yaw + car.rpm() + car.setup.rideHeight())) << field;
        return std::tuple(car.position.x, car.position.y, car.rpm(), car.setup.softness(), car.setup.damping(),
                          car.setup.rideHeight());
    };
    auto usual = drive("", {});
    std::string idle;
    ComCarParaments().members([&](const std::string& name, int&) {
        // A parameter is idle if doubling it leaves every compared value exactly as it was.
        if (drive(name, [](int value) { return 2 * value; }) == usual) idle += name + " ";
        // Zero, a negative and a huge number are tried only for the check inside drive that the
        // car stays finite; the results are not compared.
        for (int wild : {0, -5, 999999999}) drive(name, [=](int) { return wild; });
    });
    // The list is exact and in the order of the members, so a new parameter without effect fails
    // here, and so does one of these three that begins to act.
    EXPECT_EQ(idle, "MaxEngineTorque WheelFoFricExSp WheelFoFricAsSp WheelSiFricExSp ");
}

TEST_F(Driving, EachGroupOfBottlesShowsOneTwoOrThree) {
    std::map<int, int> seen;
    for (int draw = 0; draw < 300; ++draw) {
        track->layOutPickups();
        ++seen[int(std::ranges::count_if(track->PickupGroup[0]->childList(), &Node::shown))];
    }
    ASSERT_EQ(seen.size(), 3u);
    // With three outcomes, 300 draws give about 100 for each, and 30 either way leaves room for
    // chance.
    for (auto [bottles, times] : seen) EXPECT_NEAR(times, 100, 30) << bottles;
}
