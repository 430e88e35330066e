/*
 * Looks for ways over a small navigation mesh and checks that they keep their distance from edges
 * and walls, run straight in the open, end exactly at the goal, and are empty where no ground
 * connects both ends. The mesh lies away from zero, so points are given relative to origin.
 */
#include "engine/space/walk.h"
#include "engine/test/driver.h"
#include <gtest/gtest.h>

namespace {
/// A road along x, a lane to a yard with a wall in it, and an island.
class Ways : public testing::Test {
protected:
    Ways() {
        game.addFile("Town.xml", R"(
            <NavigationMesh clearance="1" at="100 2 0">
              <WalkArea at="0 0 -15" size="60 6"/>
              <WalkArea at="0 0 -9" size="8 4" angles="0 90 0"/>
              <WalkArea at="0 0 2" size="20 16"/>
              <WalkArea at="0 0 0" size="10 1" blocked="true"/>
              <WalkArea at="25 0 8" size="5 5"/>
            </NavigationMesh>)");
        createTemplate("Town");
    }
    TestGame game;
    const vec3 origin{100, 2, 0};
};

TEST_F(Ways, LeadThroughTheLaneAndAroundTheWallToExactlyTheGoal) {
    vec3 from = origin + vec3(-24, 0, -15), to = origin + vec3(0.123f, 0, 5.3f);
    auto way = findWay(from, to);
    ASSERT_GE(way.size(), 4u);
    EXPECT_EQ(way.front(), from);
    EXPECT_EQ(way.back(), to);
    float length = 0;
    for (size_t i = 1; i < way.size(); ++i) {
        length += glm::distance(way[i - 1], way[i]);
        for (float share = 0; share < 1; share += 0.02f) {
            vec3 point = glm::mix(way[i - 1], way[i], share) - origin;
            EXPECT_NEAR(point.y, 0, 0.06);
            // Turned by 90 degrees the lane is 4 wide, which less the clearance of 1 leaves 1 on
            // either side. The wall reaches to 5, with clearance to 6. Both bounds allow half a
            // unit more.
            if (point.z > -12 && point.z < -6) EXPECT_LT(std::abs(point.x), 1.5f) << "in the lane";
            if (std::abs(point.z) < 0.5f) EXPECT_GT(std::abs(point.x), 5.5f) << "beside the wall";
        }
    }
    EXPECT_LT(length, 50);
}

TEST_F(Ways, AreStraightInTheOpenAndMayBeginOffTheGround) {
    EXPECT_EQ(findWay(origin + vec3(-20, 0, -15), origin + vec3(20, 0, -14)).size(), 2u);
    auto way = findWay(origin + vec3(-20, 0, -40), origin + vec3(20, 0, -15));
    ASSERT_EQ(way.size(), 3u);
    // The road's edge is at -15 - 3 = -18, and the clearance moves the way in to -17.
    EXPECT_NEAR(way[1].z, -17, 0.3);
}

TEST_F(Ways, ThereIsNoneToAnIslandOrWithoutGround) {
    EXPECT_TRUE(findWay(origin, origin + vec3(25, 0, 8)).empty());
    logs::Capture log;
    game.world.scene().addChild("Bare")->add<NavigationMesh>();
    EXPECT_TRUE(findWay(origin, origin + 1.0f).empty());
    EXPECT_TRUE(log.has("Bare"));
}
}
