/*
 * Checks how a path is cleaned and measured when it is built and how it is then walked. Building
 * drops points that only lead past a corner and back; walking adds up distances, keeps within both
 * ends and sets the result on the ground.
 */
#include "engine/space/collider.h"
#include "engine/test/driver.h"
#include "framework/paths/path_data.h"
#include <gtest/gtest.h>

using Points = std::vector<vec3>;

TEST(Path, DropsOnlyDetours) {
    struct Case {
        Points given, kept;
        float length;
    };
    // In the first row the way overshoots to z = 12 and comes back to 10; without that point the
    // length is 10 + 5 = 15.
    const Case cases[] = {
        {{{0, 0, 0}, {0, 0, 10}, {5, 0, 12}, {5, 0, 10}}, {{0, 0, 0}, {0, 0, 10}, {5, 0, 10}}, 15},
        {{{0, 0, 0}, {10, 0, 0}, {12, 0, 5}, {10, 0, 5}}, {{0, 0, 0}, {10, 0, 0}, {10, 0, 5}}, 15},
        {{{0, 0, 0}, {0, 0, 10}, {5, 0, 10}, {5, 0, 20}}, {{0, 0, 0}, {0, 0, 10}, {5, 0, 10}, {5, 0, 20}}, 25},
        {{}, {}, 0},
    };
    for (auto& [given, kept, length] : cases) {
        GamePathData path(given);
        EXPECT_EQ(path.CurPathVecs, kept);
        EXPECT_FLOAT_EQ(path.PathLength, length);
    }
}

TEST(Path, IsWalkedBetweenItsEndsAndOnTheGround) {
    TestGame game;
    auto ground = world().scene().addChild("ground")->add<BoxCollider>();
    ground->layer = GamePathData::groundLayer;
    ground->size = {2, 2, 2};
    ground->centre = {0, 0, 8};

    GamePathData path({{0, 3, 0}, {0, 3, 0}, {0, 3, 8}});
    // The step back is cut off at the start and not remembered, so the next 4 lead to z = 4 and
    // not to 3.
    EXPECT_EQ(path.MoveBySpeed(-1), vec3(0, 3, 0)) << "a segment without length";
    EXPECT_EQ(path.MoveBySpeed(4), vec3(0, 3, 4));
    EXPECT_FALSE(path.IsArriveEnd());
    // The end at z = 8 lies above the box, whose top is at y = 1; the point comes down from 3 to
    // just above it.
    EXPECT_NEAR(path.MoveBySpeed(100).y, 1.04f, 0.001f);
    EXPECT_TRUE(path.IsArriveEnd());
}
