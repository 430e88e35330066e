/*
 * Compares eases, curves and running tweens with values worked out by hand. The first two tests
 * ask the functions directly; the others start tweens on one node, play part of their time and
 * look at the node midway and at the end. Midway is where a wrong start, clock or pace would show.
 */
#include "engine/test/driver.h"
#include <gtest/gtest.h>

namespace {
class Tweening : public testing::Test {
protected:
    TestGame game;
    // Has to stand below game, since members are built in the order of their declaration and this
    // one needs the scene.
    Ref<Node> node = game.world.scene().addChild("moved");
};

TEST(Eases, HaveTheirKnownValuesAndNoJumps) {
    // For example, quadOut at 0.5 is 1 - 0.5 * 0.5 = 0.75, and cubicInOut at 0.25 is 4 * 0.25
    // cubed = 0.0625.
    const std::tuple<const char*, float, float> known[] = {
        {"linear", 0.3f, 0.3f},        {"quadOut", 0.5f, 0.75f},       {"cubicInOut", 0.25f, 0.0625f},
        {"quintIn", 0.5f, 0.03125f},   {"expoOut", 0.1f, 0.5f},        {"circInOut", 0.3f, 0.1f},
        {"backOut", 0.5f, 1.0876975f}, {"bounceOut", 0.5f, 0.765625f}, {"shake", 0.75f, -1},
    };
    for (auto [name, share, value] : known) {
        Ease ease{};
        ASSERT_TRUE(fromText(name, ease)) << name;
        EXPECT_NEAR(eased(ease, share), value, 1e-5) << name;
    }
    // Small steps over the whole range find a gap where two pieces of an ease meet. The loop
    // counts on shake being the last of the enum.
    for (int ease = 0; ease <= int(Ease::shake); ++ease)
        for (int step = 0; step < 1000; ++step)
            ASSERT_NEAR(eased(Ease(ease), step / 1000.0f), eased(Ease(ease), (step + 1) / 1000.0f), 0.05) << ease;
}

TEST(Curves, PassThroughTheirKeysWithoutOvershooting) {
    Curve curve;
    ASSERT_TRUE(fromText("0 0|0.1 1|0.9 1|1 0.5", curve));
    EXPECT_EQ(curve.at(-3), 0);
    EXPECT_EQ(curve.at(0.1f), 1);
    EXPECT_EQ(curve.at(7), 0.5f);
    // Both middle keys have the value 1, and a smooth curve must not bulge above them.
    for (float place = 0; place < 1; place += 0.01f) EXPECT_LE(curve.at(place), 1.00001f);
    // Refused are keys out of order, two keys at one place, a key without a value and a key with
    // three numbers.
    for (const char* wrong : {"1 0|0 1", "0 0|0 1", "0 0|1", "0 0 0"}) EXPECT_FALSE(fromText(wrong, curve)) << wrong;

    Gradient gradient;
    ASSERT_TRUE(fromText("0 #FF0000|1 #0000FF00", gradient));
    // A quarter of the way red has lost a quarter, blue has gained one, and alpha has fallen from
    // 1 to 0.75.
    EXPECT_EQ(gradient.at(0.25f), vec4(0.75f, 0, 0.25f, 0.75f));
    EXPECT_FALSE(fromText("0 #FF00", gradient));
}

TEST_F(Tweening, APathIsWalkedAtAnEvenPace) {
    moveAlong(node, {{0, 0, 0}, {1, 0, 0}, {3, 0, 0}, {10, 0, 0}}, 1);
    game.play(0.5);
    // Half of the length of 10 is 5; with equal time for each of the three legs it would be at 2.
    EXPECT_NEAR(node->position.x, 5, 0.01);
    game.play(0.5);
    EXPECT_EQ(node->position, vec3(10, 0, 0));
}

TEST_F(Tweening, ADelayedTweenStartsWhereTheOneBeforeHasEnded) {
    moveXTo(node, 10, 1);
    moveXTo(node, 20, 1).delay(1);
    scaleTo(node, 3, 0).delay(1);
    game.play(0.5);
    EXPECT_EQ(node->scale, vec3(1));
    game.play(1);
    // Halfway from 10 to 20. Had the delayed tween noted its start when it was called, at 0, it
    // would be at 10 now.
    EXPECT_NEAR(node->position.x, 15, 0.01);
    EXPECT_EQ(node->scale, vec3(3));
}

TEST_F(Tweening, OnlyRealTimeTweensGoOnInAPause) {
    game.play(1);
    game.world.clocks.scale = 0;
    // This second puts real time ahead of the world's clock, so a tween that mixed the two would
    // not stand at 0.5 below.
    game.play(1);
    vec4 colour{0};
    moveXTo(node, 1, 1);
    tween(node, vec4(0), vec4(1), 1, Ease::linear, [&](vec4 now) { colour = now; }).realTime();
    game.play(0.5);
    EXPECT_EQ(node->position.x, 0);
    EXPECT_NEAR(colour.g, 0.5f, 0.001);
}

TEST_F(Tweening, ThereAndBackEndsAtHome) {
    int ends = 0;
    moveYTo(node, 4, 0.5f).times(2, true).then([&] { ++ends; });
    // The first pass ends at 0.5, so this is halfway through the way back.
    game.play(0.75);
    EXPECT_NEAR(node->position.y, 2, 0.01);
    game.play(1);
    EXPECT_EQ(node->position.y, 0);
    EXPECT_EQ(ends, 1);
}

TEST_F(Tweening, CancellingReachesChildrenOnlyWhenAsked) {
    Tween own = tweenDelay(node, 9), below = tweenDelay(node->addChild("a")->addChild("b"), 9);
    Tween beside = tweenDelay(game.world.scene().addChild("beside"), 9);
    cancelTweens(node);
    EXPECT_FALSE(own.running());
    EXPECT_TRUE(below.running());
    cancelTweensBelow(node);
    EXPECT_FALSE(below.running());
    EXPECT_TRUE(beside.running());
}

TEST_F(Tweening, AFaultyTweenIsToldOnceAndEnds) {
    // Calling through an empty Ref fails in the first step; a tween that stayed would fail again
    // in each later frame.
    tween(node, 0, 1, 1, Ease::linear, [](float) { Ref<Node>()->hide(); });
    game.play(1);
    EXPECT_EQ(game.faults(), 1);
    EXPECT_THROW(moveTo(Ref<Node>(), {}, 1), Gone);
}
}
