/*
 * Runs rays, bodies and particles in small worlds and compares them with results worked out by
 * hand. The tests write their things as XML, let build make them, let game time pass and then read
 * places, names or speeds. Rays are asked without a frame in between, while bodies and particles
 * need the game to play.
 */
#include "engine/space/space.h"
#include "engine/test/driver.h"
#include "support/near.h"

namespace {
// Wraps the XML in one root node and returns that root, so a test can move everything at once or
// search below it.
Ref<Node> build(TestGame& game, const std::string& inside) {
    game.addFile("Things.xml", "<node>" + inside + "</node>");
    return createTemplate("Things");
}

std::string nameOf(const std::optional<Hit>& hit) { return hit ? hit->collider->node().name : "nothing"; }

// It is 1 thick with its middle at -0.5, so the floor's top lies at y = 0.
const std::string ground = R"(<BoxCollider name="Ground" size="20 1 20" at="0 -0.5 0"/>)";
}

TEST(Rays, MeetTheNearestColliderOfTheirLayersWhereItIsNow) {
    TestGame game;
    // The turn lays the box's length of 4 along z, from 3 to 7, in spite of the negative scale;
    // the ball has radius 1 and begins at z = 9.
    auto things = build(game, R"(<BoxCollider name="Box" at="0 0 5" angles="0 90 0" scale="-4 1 1" trigger="true"/>
        <SphereCollider name="Ball" at="0 0 10" scale="2" layer="14"/>
        <Shape name="Wall" form="quad" size="4 4 1" at="0 0 20" code="MeshCollider" layer="15"/>)");
    // The direction has length 2, yet distances count in world units: the ball is met at 9, not at
    // 4.5.
    const Ray ray{{0, 0, 0}, {0, 0, 2}};
    EXPECT_TRUE(near(castRay(ray)->point, {0, 0, 3}));
    EXPECT_TRUE(near(castRay(ray)->normal, {0, 0, -1}));
    EXPECT_NEAR(castRay(ray, 500, onlyLayer(14))->distance, 9, 1e-3);
    EXPECT_EQ(nameOf(castRay(ray, 500, onlyLayer(15))), "Wall");
    EXPECT_EQ(nameOf(castRay(ray, 2.9f)), "nothing");
    EXPECT_EQ(nameOf(castRay({{0, 0, 5}, {0, 0, 1}})), "Ball") << "not the box in which it starts";
    EXPECT_EQ(nameOf(castRay({{0, 0, 21}, {0, 0, 1}})), "nothing");

    // At x = 0.8 the box, half a unit wide to each side, is out of the ray's way, but the ball is
    // not. No frame runs, so colliders must follow their nodes at once.
    things->position.x = 0.8f;
    EXPECT_EQ(nameOf(castRay(ray)), "Ball");
    things->findNode("Ball")->hide();
    EXPECT_EQ(nameOf(castRay(ray)), "Wall");
}

TEST(Bodies, ANailFallsOnTheFloorAndLiesStill) {
    TestGame game;
    // The parent halves everything: the nail starts 1.5 above the floor and is 0.02 thick, so
    // lying flat its middle is at 0.01.
    auto nail = build(game, ground + R"(<node at="2 0 0" angles="0 70 0" scale="0.5">
        <Body name="Nail" code="BoxCollider" size="0.12 0.04 0.04" at="0 3 0" angles="10 0 30" mass="0.05" kinematic="true"/>
        </node>)")
                    ->findNode("Nail");
    game.play(1);
    EXPECT_EQ(nail->position.y, 3);
    nail->find<Body>()->kinematic = false;
    game.play(6);
    EXPECT_TRUE(near(worldPosition(nail), {2, 0.01f, 0}, 0.6f));
    EXPECT_NEAR(worldPosition(nail).y, 0.01, 0.005);
    mat4 resting = worldMatrix(nail);
    game.play(0.5);
    EXPECT_EQ(worldMatrix(nail), resting) << "or its part of the screen is drawn for ever";

    // The nail is at rest by now and has to notice that its support is gone.
    world().scene().findNode("Ground")->destroy();
    game.play(1);
    EXPECT_LT(worldPosition(nail).y, -3);
}

TEST(Bodies, PassThroughTriggersAndIgnoredLayersButNotThroughMeshes) {
    TestGame game;
    auto things = build(game, R"(<Body name="Ball" code="SphereCollider" at="0 8 0" ignores="3">
          <Body code="BoxCollider" kinematic="true"/></Body>
        <BoxCollider name="Gate" at="0 5 0" trigger="true"/><BoxCollider at="0 3 0" layer="3"/>
        <Shape name="Sheet" form="plane" size="9 1 9" at="1 0 0" code="MeshCollider"/>)");
    auto ball = things->findNode("Ball")->find<Collider>();
    std::string heard;
    ball->onTouch.add(ball.get(), [&](Ref<Collider> other) { heard += "+" + other->node().name; });
    ball->onPart.add(ball.get(), [&](Ref<Collider> other) { heard += "-" + other->node().name; });
    game.play(3);
    // The ball passes the gate, is silent about its own child and the layer 3 box, and lands on
    // the sheet. What follows the landing is left open.
    EXPECT_TRUE(heard.starts_with("+Gate-Gate+Sheet")) << heard;
    EXPECT_TRUE(near(ball->node().position, {0, 0.5f, 0}, 0.05f));
}

TEST(Bodies, FollowForcesAndCanBePutElsewhere) {
    TestGame game;
    // Force 4 on mass 2 adds 2 to the speed in a second, while the spin of 90 degrees turns
    // forward from +z to +x.
    auto body =
        build(game, R"(<Body code="BoxCollider" mass="2" gravity="0" spinDrag="0" spin="0 90 0"/>)")->findBelow<Body>();
    for (int frame = 0; frame < 60; ++frame) {
        body->addForce({4, 0, 0});
        game.frames();
    }
    EXPECT_TRUE(near(body->velocity, {2, 0, 0}));
    EXPECT_TRUE(near(forwardOf(&body->node()), {1, 0, 0}, 0.01f));
    // A position written from outside moves the body but leaves its speed, which carries it 2
    // further along x.
    body->node().position = {0, 0, 50};
    game.play(1);
    EXPECT_TRUE(near(body->node().position, {2, 0, 50}, 0.01f));
}

TEST(Particles, StayBehindInTheWorldAndLiveOnAfterTheStop) {
    TestGame game;
    auto jet = build(game, R"(<Particles rate="60" life="1" speed="2" angles="0 90 0" plays="false"/>)")
                   ->findBelow<Particles>();
    game.play(0.2);
    EXPECT_FALSE(jet->playing());
    // A copy of the generator: if both give the same next number at the end, the particles drew
    // nothing from the world's.
    Random luck = world().random;
    jet->play();
    game.play(0.5);
    jet->stop();
    jet->node().position.y = 100;
    EXPECT_NEAR(jet->specks().size(), 30, 1);
    // The first speck has flown 0.5 s at speed 2, and moving the jet up to 100 did not take it
    // along.
    EXPECT_TRUE(near(jet->specks()[0].position, {1, 0, 0}, 0.1f));
    game.play(0.9);
    EXPECT_TRUE(jet->playing());
    game.play(0.2);
    EXPECT_FALSE(jet->playing());
    EXPECT_EQ(luck.share(), world().random.share());
}

TEST(Particles, AShotCleansUpAfterItsLastChild) {
    TestGame game;
    auto shot =
        build(game, R"(<Particles burst="5" life="0.2" destroys="true"><Particles burst="1" life="1"/></Particles>)")
            ->findBelow<Particles>();
    // The shot's own specks ended at 0.2, but the child's live until 1, and the shot has to wait
    // for them.
    game.play(0.8);
    EXPECT_TRUE(shot);
    game.play(0.4);
    EXPECT_FALSE(shot);
}
