/*
 * Sends ten cars through one lane from both ends and checks in each frame that no two of them on
 * the way come too close. Each car records its whole journey first; after that, advance() decides
 * frame by frame whether it moves on or waits.
 */
#include "engine/test/driver.h"
#include "selling/journey.h"
#include <gtest/gtest.h>

/// Ten cars at both ends of a lane, all ready at once.
TEST(Journeys, EverybodyGetsThroughANarrowLaneInTurn) {
    constexpr int frames = 240;
    constexpr float length = 40;
    TestGame game;
    struct Car {
        Journey journey;
        int driven = 0;
        bool back = false;
        float place() const { return (back ? frames - driven : driven) * length / frames; }
    };
    std::array<Car, 10> cars;
    for (size_t k = 0; k < cars.size(); ++k) {
        // Cars with an odd number start at the far end and drive against the others.
        cars[k].back = k % 2;
        for (int frame = 0; frame < frames; ++frame) {
            float share = float(frame) / frames;
            cars[k].journey.add({(cars[k].back ? 1 - share : share) * length, 0, 0}, {cars[k].back ? -1 : 1, 0, 0});
        }
    }
    int frame = 0;
    // Cars that wait at an end or have arrived share a place, so they are left out.
    auto onItsWay = [](const Car& car) { return car.driven > 0 && car.driven < frames; };
    for (; frame < 20 * frames && std::ranges::any_of(cars, [](auto& car) { return car.driven < frames; }); ++frame) {
        world().clocks.scale = frame % 7 == 0 ? 0 : 1;  // a pause stops all of them
        for (Car& car : cars)
            if (car.driven < frames) car.driven += car.journey.advance();
        for (Car& one : cars)
            for (Car& other : cars)
                ASSERT_TRUE(&one == &other || !onItsWay(one) || !onItsWay(other) ||
                            std::abs(one.place() - other.place()) > one.journey.size.x)
                    << "in frame " << frame;
    }
    // One by one, ten cars need 2400 moving frames; with every seventh frame paused that is 2800.
    // The limit of 3120 leaves a little for gaps.
    EXPECT_LT(frame, 13 * frames);
}
