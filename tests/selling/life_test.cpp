#include "framework/paths/stroller.h"
#include "selling/passing_cars.h"
#include "support/yard_game.h"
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
    for (int look = 0; look < 480; ++look) {
        play(0.25);
        ASSERT_LE(std::ranges::count_if(Stroller::all(), &Stroller::walks), Stroller::mostWalking);
        for (Stroller* each : Stroller::all()) {
            if (each->walks()) walked.insert(each);
            for (auto& port : yard().gameCarPortBdTags) {
                vec3 fromPort = glm::abs(toLocal(&port->node(), worldPosition(&each->node())));
                ASSERT_TRUE(fromPort.x > 2.9f || fromPort.z > 1.7f) << "on port " << port->IndexId;
            }
        }
    }
    EXPECT_EQ(walked.size(), Stroller::all().size());
    EXPECT_GT(walked.size(), size_t(Stroller::mostWalking));
}

TEST_F(YardLife, APassingCarWaitsBehindWhatIsInItsLane) {
    openYard();
    ASSERT_TRUE(playUntil([] { return bool(road().passing); }));
    Ref<Node> car = road().passing, obstacle = createTemplate("Game2022WorkerCallCar", &yard().node());
    obstacle->position = {0, 0, car->position.z};
    play(10);
    ASSERT_EQ(road().passing, car);
    EXPECT_GT(car->position.x, 4);

    obstacle->position.z += 2.3f;  // at the kerb
    EXPECT_TRUE(playUntil([] { return !road().passing; }));
    EXPECT_LT(car->position.x, -40);
}

TEST_F(YardLife, APassingCarAndOneThatJoinsItNeverWaitForEachOther) {
    openYard();
    ASSERT_TRUE(playUntil([] { return bool(road().passing); }));
    Ref<Node> car = road().passing, joins = createTemplate("Game2022WorkerCallCar", &yard().node());
    vec3 lane = car->position;
    for (float aside : {0.5f, 2.3f, 4.3f})
        for (float ahead : {0.f, 3.9f, 4.1f, 8.f, 12.f}) {
            car->position = {20, lane.y, lane.z};
            joins->position = {20 - ahead, lane.y, lane.z + aside};
            EXPECT_TRUE(playUntil([&] { return !road().goesFirstAt(joins->position); }, 4)) << aside << ", " << ahead;
        }
}
