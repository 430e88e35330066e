/*
 * Watches the yard while people stroll and cars come, park and leave, and checks that none of them
 * get in each other's way. Strollers are tested on their own, then their routes against driving
 * cars, and last the yard's cars against those passing on the road. The tests advance the game in
 * small steps and look after each.
 */
#include "framework/paths/stroller.h"
#include "selling/passing_cars.h"
#include "support/yard_game.h"
#include "support/yard_traffic.h"
#include <set>

namespace {
class YardLife : public testing::Test, public YardGame {
public:
    static PassingCars& road() { return *yard().node().findBelow<PassingCars>(); }
};
}

TEST_F(YardLife, EverybodyStrollsInTurnAndKeepsOffThePorts) {
    openYard();
    std::set<const Stroller*> walked;
    // 480 looks a quarter of a second apart make two minutes, within which everybody must have had
    // a turn.
    for (int look = 0; look < 480; ++look) {
        play(0.25);
        ASSERT_LE(std::ranges::count_if(Stroller::all(), &Stroller::walks), Stroller::mostWalking);
        for (Stroller* each : Stroller::all()) {
            if (each->walks()) walked.insert(each);
            ASSERT_EQ(each->Figure->node().position.y, 0) << "soles in the ground, or above it";
            for (auto& port : yard().gameCarPortBdTags) {
                // Measured along the port's own axes, so the limits hold however it is turned.
                // Being beyond one of them is enough: 3 to the side is clear even at depth 0.
                vec3 fromPort = glm::abs(toLocal(&port->node(), worldPosition(&each->node())));
                ASSERT_TRUE(fromPort.x > 2.9f || fromPort.z > 1.7f) << "on port " << port->IndexId;
            }
        }
    }
    EXPECT_EQ(walked.size(), Stroller::all().size());
    // More people than may walk at once, otherwise taking turns would not be tested at all.
    EXPECT_GT(walked.size(), size_t(Stroller::mostWalking));
}

TEST_F(YardLife, NobodyStrollsWhereCarsDrive) {
    openYard();
    // Points along each leg of all routes. They are tested whether or not somebody stands there
    // now, so the result does not depend on who happens to walk.
    std::vector<vec3> places;
    for (Stroller* each : Stroller::all())
        for (size_t stop = 0; stop + 1 < each->route.size(); ++stop)
            for (float share = 0; share <= 1; share += 0.1f)
                places.push_back(glm::mix(each->route[stop], each->route[stop + 1], share));
    auto look = [&] {
        for (const Vehicle& car : vehiclesInYard())
            for (vec3 place : places) EXPECT_FALSE(car.reaches(place)) << "somebody at " << place.x << ", " << place.z;
        frames(5);
        // Turns false after a failure, so that the loops below stop instead of repeating it.
        return !HasFailure();
    };
    for (int index = 0; index < 6; ++index) {
        sendIn(index, longestCar);
        while (!tag(index).SelfUIState->active()) ASSERT_TRUE(look()) << "port " << index;
        sendAway(index);
        while (!cars().empty()) ASSERT_TRUE(look()) << "port " << index;
    }
}

/// One passes just where and when another comes out of the yard, and a third one turns into it.
TEST_F(YardLife, CarsOfTheYardMeetNoPassingOne) {
    openYard();
    // Even and odd rounds use the two lanes, and the ports 0 to 2 come twice, so each port meets
    // both lanes.
    for (int round = 0; round < 6; ++round) {
        sendIn(3);
        ASSERT_TRUE(playUntilParked(3));
        auto comesInItsLane = [&] {
            // With no car passing, the place is 0, which lies in neither range, so the wait goes
            // on.
            vec3 place = road().passing ? road().passing->position : vec3(0);
            return round % 2 ? place.x > 20 && place.x < 28 : place.x > -28 && place.x < -20;
        };
        ASSERT_TRUE(playUntil(comesInItsLane, 90)) << "round " << round;
        sendAway(3);
        sendIn(round % 3);
        // Being true would mean that two vehicles met; the full 12 seconds have to pass without
        // that.
        ASSERT_FALSE(playUntil(vehiclesMeet, 12)) << "round " << round;
        sendAway(round % 3);
        ASSERT_FALSE(playUntil(vehiclesMeet, 12)) << "round " << round;
    }
}
